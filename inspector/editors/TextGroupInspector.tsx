export { MissingEditor as TextGroupInspector } from './MissingEditor';
