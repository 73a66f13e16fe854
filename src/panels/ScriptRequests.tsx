export { useScriptEditorRequest } from '../../scripting/editor/scriptEditorRequest';
