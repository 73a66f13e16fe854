export { PreviewWindowView as default } from '../../preview/window/PreviewWindowView';
