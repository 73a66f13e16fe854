export { ScriptEditorPanel as default } from '../../scripting/editor/ScriptEditorPanel';
