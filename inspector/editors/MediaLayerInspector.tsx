export { MissingEditor as MediaLayerInspector } from './MissingEditor';
