import type { ReactNode } from 'react';
import type { LayerStackRow } from '../../document/stack/layerStackRow';
import { InspectorBody } from '../pieces/InspectorBody';
import { InspectorHeader } from '../pieces/InspectorHeader';
import { NoteText } from '../pieces/NoteText';
import { RowIssues } from '../pieces/RowIssues';

const notes: ReadonlyMap<string, string> = new Map([
  ['meta:faceMask', 'Face mask — the tool rail’s Edit mask button opens the full editor.'],
  [
    'block:game',
    'Game — the script and its runtime settings are in the Code tab, under Everything.',
  ],
  [
    'camera',
    'Camera — the picture your filter sits on top of. Colour changes belong to a Colour layer, not this one.',
  ],
]);

const otherNote = 'Studio has no settings for this layer. It stays in the filter as it came.';

/** The row's id without the "#1" that a second row of the same id gets. */
export function rowIdWithoutCount({ id }: LayerStackRow): string {
  return id.replace(/#\d+$/, '');
}

interface ElsewhereNoteProps {
  readonly row: LayerStackRow;
  /** The few settings that the layer has here all the same. */
  readonly children?: ReactNode;
}

/** Says where a layer is edited that the Inspector can't edit. */
export function ElsewhereNote({ row, children }: ElsewhereNoteProps) {
  return (
    <InspectorBody>
      <InspectorHeader title={row.title} detail={row.subtitle} />
      <NoteText>{notes.get(rowIdWithoutCount(row)) ?? otherNote}</NoteText>
      <RowIssues row={row} />
      {children}
    </InspectorBody>
  );
}
