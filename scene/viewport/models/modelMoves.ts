import { asObject } from '../../../base/json';
import { compactScale, type ModelTransform } from '../../../document/manifest/modelEntries';
import { joinPointer, mergeAtPointer } from '../../../document/manifest/pointer';
import { editManifest } from '../../../document/store/editManifest';
import { useProjectStore } from '../../../document/store/projectStore';
import {
  type TransformHistoryEntry,
  useTransformHistoryStore,
} from '../../../document/store/transformHistoryStore';
import { useViewportStore } from '../viewportStore';
import { findManifestEntryForAsset, findManifestKeyForAsset, placementOf } from './shownModels';

type Part = keyof ModelTransform;

interface Move {
  readonly from: ModelTransform;
  readonly to: ModelTransform;
  readonly part: Part;
}

const partByDescription: Readonly<Record<string, Part>> = {
  'Move model': 'position',
  'Rotate model': 'rotation',
  'Scale model': 'scale',
};

/** Changes the filter, and notes the move as one step of the view's own history. */
export function moveModel(assetId: string, { from, to, part }: Move): void {
  useViewportStore.setState({ modelTransform: from, selectedModelAssetId: assetId });
  const { setModelPosition, setModelRotation, setModelScale } = useViewportStore.getState();
  if (part === 'position') setModelPosition(to.position);
  if (part === 'rotation') setModelRotation(to.rotation);
  if (part === 'scale') setModelScale(to.scale);
  writePlacement(assetId, to, part);
}

interface MoveState {
  readonly modelTransform: ModelTransform;
  readonly selectedModelAssetId: string;
}

/** Moves a model back to where it was before its latest move, or forth again. */
export function stepModelMove(step: 'undo' | 'redo'): void {
  const { past, future } = useTransformHistoryStore.getState();
  const entry = step === 'undo' ? past.at(-1) : future[0];
  if (!entry) return;
  const { modelTransform, selectedModelAssetId } = entry.state as MoveState;
  const part = partByDescription[entry.description];
  const current = currentPlacement(selectedModelAssetId);
  useViewportStore.getState()[step]();
  if (!current || !part) return;
  // The same entry leads the other way from here on.
  replaceEntry(entry, { modelTransform: current, selectedModelAssetId });
  writePlacement(selectedModelAssetId, { ...current, [part]: modelTransform[part] }, part);
}

function replaceEntry(entry: TransformHistoryEntry, state: MoveState): void {
  const swap = (entries: readonly TransformHistoryEntry[]) =>
    entries.map((other) => (other === entry ? { ...entry, state } : other));
  useTransformHistoryStore.setState(({ past, future }) => ({
    past: swap(past),
    future: swap(future),
  }));
}

function currentPlacement(assetId: string): ModelTransform | undefined {
  const { project } = useProjectStore.getState();
  const asset = project?.assets.find(({ id }) => id === assetId);
  if (!project || !asset) return undefined;
  return placementOf(
    asObject(findManifestEntryForAsset(project.manifest, asset, project.assets)),
    asset,
  );
}

function writePlacement(assetId: string, next: ModelTransform, part: Part): void {
  const { project: before, setAssetTransform } = useProjectStore.getState();
  const hasRecord = before?.assets.some(({ id, transform }) => id === assetId && transform);
  // The other parts may hold what is yet to be applied; a new record would get defaults for them.
  setAssetTransform(assetId, hasRecord ? { [part]: next[part] } : next);
  const { project } = useProjectStore.getState();
  const key = project && findManifestKeyForAsset(project.manifest, assetId, project.assets);
  if (!project || key === null) return;
  const stored = part === 'scale' ? compactScale(next.scale) : next[part];
  editManifest((manifest) =>
    mergeAtPointer(manifest, joinPointer('/assets', key), { [part]: stored }),
  );
}
