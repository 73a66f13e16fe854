export { ShaderWorkspace as default } from '../../shader/workspace/views/ShaderWorkspace';
