export { MissingEditor as BackdropInspector } from './MissingEditor';
