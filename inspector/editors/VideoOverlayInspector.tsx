export { MissingEditor as VideoOverlayInspector } from './MissingEditor';
