export { MissingEditor as HandSurfaceInspector } from './MissingEditor';
