import { useState } from 'react';
import { useScriptEditorRequest } from '../../scripting/editor/scriptEditorRequest';
import { EditorWindow } from '../../ui/modal/EditorWindow';
import { useRequests } from '../app/useRequests';
import { DockTarget } from './dock/DockPortal';

/** The floating layout has no place for the script editor, which gets a window instead. */
export function ScriptWindow() {
  const [isOpen, setOpen] = useState(false);
  useRequests(
    'script',
    useScriptEditorRequest,
    (requests) => requests.openRequest,
    () => setOpen(true),
  );
  if (!isOpen) return null;
  return (
    <EditorWindow title="Code" label="Code editor" onClose={() => setOpen(false)}>
      <DockTarget panelId="scriptEditor" />
    </EditorWindow>
  );
}
