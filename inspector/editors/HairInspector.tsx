export { MissingEditor as HairInspector } from './MissingEditor';
