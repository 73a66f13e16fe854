export { useShaderEditorRequests } from '../../shader/draft/shaderEditorRequests';
