export { MissingEditor as TextLayerInspector } from './MissingEditor';
