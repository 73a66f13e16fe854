export { FilesPanel as default } from '../../import/files/FilesPanel';
