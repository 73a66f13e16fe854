export { MissingEditor as ModelLayerInspector } from './MissingEditor';
