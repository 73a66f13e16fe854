export { kindOf } from '../../inspector/editorKind';
export { InspectorPanel as default } from '../../inspector/InspectorPanel';
