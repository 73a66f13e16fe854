export { MissingEditor as ModelObjectInspector } from './MissingEditor';
