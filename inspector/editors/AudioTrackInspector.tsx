export { MissingEditor as AudioTrackInspector } from './MissingEditor';
