/*
 * Translates a row of the layer stack into the selection that the rest of the workbench works
 * with. The kind depends first on whether the row is a text group or the face mask, and only then
 * on its layer kind.
 */
import { ownMember } from '../base/json';
import type { FilterManifest } from '../document/filterManifest';
import { isHandAnchored } from '../document/manifest/anchors';
import { layerBlocks } from '../document/manifest/layerBlocks';
import { type LayerKind, type LayerStackRow, textGroupOf } from '../document/stack/layerStackRow';
import type { SelectionKind, ShellSelection } from '../workbench/shellUi';

/**
 * Being a full record, it makes the type check fail when a layer kind is added without a decision
 * here. Undefined means that the row has no selection kind of its own.
 */
const selectionKinds: Readonly<Record<LayerKind, SelectionKind | undefined>> = {
  camera: 'camera',
  background: 'backdrop',
  colour: 'lut',
  overlay: 'video',
  text: 'text',
  model: 'object',
  face: undefined,
  beauty: 'beauty',
  audio: 'audio',
  game: 'game',
  reshape2d: undefined,
};

function selectionKind(row: LayerStackRow): SelectionKind | undefined {
  if (textGroupOf(row) !== undefined) return 'text-group';
  // Hair and hands lie among the face's layers too, but can't be painted on.
  return row.source.path === layerBlocks.faceMask.pointer ? 'face-mask' : selectionKinds[row.kind];
}

/** The row as the stage, the tools and the Inspector know it. */
export function toShellSelection(row: LayerStackRow, manifest: FilterManifest): ShellSelection {
  const { id, title, kind, source } = row;
  // Only matters for models: the entry tells a hand from a face anchor.
  const entry = ownMember(manifest.assets, source.ref ?? '');
  return {
    id,
    name: title,
    kind: selectionKind(row),
    anchor: kind !== 'model' ? 'none' : isHandAnchored(entry) ? 'hand' : 'face',
    technicalName: source.ref ?? '',
  };
}
