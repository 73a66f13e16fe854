import { Button } from '../../ui/controls/Button';
import type { EditorProps } from '../inspectorContext';
import { InspectorBody } from '../pieces/InspectorBody';
import { InspectorHeader } from '../pieces/InspectorHeader';
import { NoteText } from '../pieces/NoteText';
import { RowIssues } from '../pieces/RowIssues';

/** The way into the full-window editor of face warps. */
export function Reshape2dInspector({ row }: EditorProps) {
  return (
    <InspectorBody>
      <InspectorHeader
        title={row.title}
        detail={row.subtitle}
        action={<Button disabled>Open editor</Button>}
      />
      <NoteText>The face reshape editor is not here yet.</NoteText>
      <RowIssues row={row} />
    </InspectorBody>
  );
}
