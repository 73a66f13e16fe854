export { NativeEngineView as default } from '../../engine/status/NativeEngineView';
