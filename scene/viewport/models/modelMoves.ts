import type { Vec3 } from '../../../base/json';
import { compactScale, type ModelTransform } from '../../../document/manifest/modelEntries';
import { joinPointer, mergeAtPointer } from '../../../document/manifest/pointer';
import { editManifest } from '../../../document/store/editManifest';
import { endUndoStep, useProjectStore } from '../../../document/store/projectStore';
import { useViewportStore } from '../viewportStore';
import { findManifestKeyForAsset } from './shownModels';

type Part = keyof ModelTransform;

interface Move {
  readonly from: ModelTransform;
  readonly to: ModelTransform;
  readonly part: Part;
}

/** Changes the filter in one step. */
export function moveModel(assetId: string, { from, to, part }: Move): void {
  endUndoStep();
  useViewportStore.setState({ modelTransform: from, selectedModelAssetId: assetId });
  const { setModelPosition, setModelRotation, setModelScale } = useViewportStore.getState();
  if (part === 'position') setModelPosition(to.position);
  if (part === 'rotation') setModelRotation(to.rotation);
  if (part === 'scale') setModelScale(to.scale);
  writePlacement(assetId, { from, to, part });
}

/** Values typed in the classic editor wait here to be applied: only what the drag changed is new. */
function writePlacement(assetId: string, { from, to, part }: Move): void {
  const { project: before, setAssetTransform } = useProjectStore.getState();
  const pending = before?.assets.find(({ id }) => id === assetId)?.transform;
  const dragged = to[part].map((value, axis) =>
    pending && value === from[part][axis] ? pending[part][axis] : value,
  ) as unknown as Vec3;
  // A new record would get defaults for the other parts.
  setAssetTransform(assetId, pending ? { [part]: dragged } : to);
  const { project } = useProjectStore.getState();
  const key = project && findManifestKeyForAsset(project.manifest, assetId, project.assets);
  if (!project || key === null) return;
  const stored = part === 'scale' ? compactScale(to.scale) : to[part];
  editManifest((manifest) =>
    mergeAtPointer(manifest, joinPointer('/assets', key), { [part]: stored }),
  );
}
