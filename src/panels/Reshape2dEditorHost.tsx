export { default } from '../../face/reshape/editor/Reshape2dEditorHost';
