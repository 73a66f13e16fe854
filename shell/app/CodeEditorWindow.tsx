/*
 * Shows the script editor, as a lazy panel, in an editor window; whoever renders it decides what
 * closing does.
 */
import { EditorWindow } from '../../ui/modal/EditorWindow';
import { LazyPanel } from '../../workbench/panel/LazyPanel';

export function CodeEditorWindow({ onClose }: { readonly onClose: () => void }) {
  return (
    <EditorWindow title="Code" label="Code editor" onClose={onClose}>
      <LazyPanel name="ScriptEditorPanel" title="Script editor" />
    </EditorWindow>
  );
}
