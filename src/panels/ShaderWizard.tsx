export { ShaderWizard as default } from '../../shader/wizard/ShaderWizard';
