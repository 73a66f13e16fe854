/*
 * A launch panel for face warping: it shows the row's title, a note and its issues, and its header
 * button calls openReshapeEditor. The row is not passed to that call, and no warp data is read or
 * kept here.
 */
import { openReshapeEditor } from '../../face/reshape/reshapeSession';
import { Button } from '../../ui/controls/Button';
import type { EditorProps } from '../inspectorContext';
import { InspectorBody } from '../pieces/InspectorBody';
import { InspectorHeader } from '../pieces/InspectorHeader';
import { NoteText } from '../pieces/NoteText';
import { RowIssues } from '../pieces/RowIssues';

/** The way into the full-window editor of face warps. */
export function Reshape2dInspector({ row }: Pick<EditorProps, 'row'>) {
  return (
    <InspectorBody>
      <InspectorHeader
        title={row.title}
        detail={row.subtitle}
        action={<Button onClick={openReshapeEditor}>Open editor</Button>}
      />
      <NoteText>
        Brush-based face warping, authored in a full-window editor. Opens over the app; your strokes
        are saved back to this layer when you close it.
      </NoteText>
      <RowIssues row={row} />
    </InspectorBody>
  );
}
