export { default } from '../../face/mask-editor/FaceMaskEditorHost';
