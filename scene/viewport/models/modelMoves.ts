import type { Vec3 } from '../../../base/json';
import {
  compactScale,
  countFrom,
  type ModelTransform,
} from '../../../document/manifest/modelEntries';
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

/**
 * Changes the filter in one step. Values typed in the classic editor wait in the project's record to be
 * applied: only what the drag changed is new. A usual place among them counts from elsewhere, and gives way.
 */
export function moveModel(assetId: string, { from, to, part }: Move): void {
  endUndoStep();
  useViewportStore.getState().setSelectedModelAssetId(assetId);
  const { project: before, setAssetTransform } = useProjectStore.getState();
  const asset = before?.assets.find(({ id }) => id === assetId);
  const pending = asset?.transform;
  const countsAnew =
    part === 'position' &&
    pending?.faceAnchor !== undefined &&
    countFrom(before!.manifest, asset!, pending.faceAnchor) !== before!.manifest;
  const dragged = to[part].map((value, axis) =>
    pending && !countsAnew && value === from[part][axis] ? pending[part][axis] : value,
  ) as unknown as Vec3;
  // A new record would get defaults for the other parts.
  const change = pending ? { [part]: dragged } : to;
  setAssetTransform(assetId, countsAnew ? { ...change, faceAnchor: undefined } : change);
  const { project } = useProjectStore.getState();
  const key = project && findManifestKeyForAsset(project.manifest, assetId, project.assets);
  if (!project || key === null) return;
  const stored = part === 'scale' ? compactScale(to.scale) : to[part];
  editManifest((manifest) =>
    mergeAtPointer(manifest, joinPointer('/assets', key), { [part]: stored }),
  );
}
