export { EnginePreviewPanel as default } from '../../engine/preview/EnginePreviewPanel';
