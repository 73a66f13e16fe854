export { MissingEditor as ShaderPassInspector } from './MissingEditor';
