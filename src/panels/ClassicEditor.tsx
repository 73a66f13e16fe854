export { ClassicEditor as default } from '../../shell/classic/ClassicEditor';
