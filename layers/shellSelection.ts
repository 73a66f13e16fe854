import { ownMember } from '../base/json';
import type { FilterManifest } from '../document/filterManifest';
import { type LayerKind, type LayerStackRow, textGroupOf } from '../document/stack/layerStackRow';
import type { SelectionKind, ShellSelection } from '../workbench/shellUi';

const selectionKinds: Readonly<Record<LayerKind, SelectionKind | undefined>> = {
  camera: 'camera',
  background: 'backdrop',
  colour: 'lut',
  overlay: 'video',
  text: 'text',
  model: 'object',
  face: 'face-mask',
  beauty: 'beauty',
  audio: 'audio',
  game: 'game',
  reshape2d: undefined,
};

/** The row as the stage, the tools and the Inspector know it. */
export function toShellSelection(row: LayerStackRow, manifest: FilterManifest): ShellSelection {
  const { id, title, kind, source } = row;
  const entry = ownMember(manifest.assets, source.ref ?? '');
  return {
    id,
    name: title,
    kind: textGroupOf(row) === undefined ? selectionKinds[kind] : 'text-group',
    anchor: kind !== 'model' ? 'none' : ownMember(entry, 'handAnchor') ? 'hand' : 'face',
    technicalName: source.ref ?? '',
  };
}
