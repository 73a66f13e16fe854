import type { LayerStackRow } from '../../document/stack/layerStackRow';
import { NoteText } from './NoteText';

/** What is wrong with the layer, in one line; nothing when all is well. */
export function RowIssues({ row }: { readonly row: LayerStackRow }) {
  if (row.issues.length === 0) return null;
  return <NoteText>{row.issues.map(({ message }) => message).join(' · ')}</NoteText>;
}
