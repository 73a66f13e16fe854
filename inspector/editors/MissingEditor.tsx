/*
 * A panel built from the row alone: its title and subtitle, a fixed note and the row's issues. It
 * takes no ctx, so it has no edit function to hand to its pieces.
 */
import type { EditorProps } from '../inspectorContext';
import { InspectorBody } from '../pieces/InspectorBody';
import { InspectorHeader } from '../pieces/InspectorHeader';
import { NoteText } from '../pieces/NoteText';
import { RowIssues } from '../pieces/RowIssues';

/** Stands in for an editor that nobody has written. */
export function MissingEditor({ row }: Pick<EditorProps, 'row'>) {
  return (
    <InspectorBody>
      <InspectorHeader title={row.title} detail={row.subtitle} />
      <NoteText>The settings of this kind of layer can’t be edited here yet.</NoteText>
      <RowIssues row={row} />
    </InspectorBody>
  );
}
