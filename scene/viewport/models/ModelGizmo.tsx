import type { Object3D } from 'three';
import { compactScale, type ModelTransform } from '../../../document/manifest/modelEntries';
import { joinPointer, mergeAtPointer } from '../../../document/manifest/pointer';
import { useProjectStore } from '../../../document/store/projectStore';
import type { AnchorOffsets } from '../../geometry/faceAnchor';
import { useTransformHandles } from '../useTransformHandles';
import { type GizmoMode, useViewportStore } from '../viewportStore';
import { placeModel, readPlacement } from './placement';
import { findManifestKeyForAsset } from './shownModels';

interface ModelGizmoProps {
  readonly model: Object3D;
  readonly assetId: string;
  readonly placement: ModelTransform;
  readonly offsets: AnchorOffsets;
}

const draggedParts: Readonly<Record<GizmoMode, keyof ModelTransform>> = {
  translate: 'position',
  rotate: 'rotation',
  scale: 'scale',
};

/** Handles that move, turn and resize the selected model. The filter changes when they are let go. */
export function ModelGizmo({ model, assetId, placement, offsets }: ModelGizmoProps) {
  const isEnabled = useViewportStore((view) => view.gizmoEnabled);
  const mode = useViewportStore((view) => view.gizmoMode);
  const onDragged = () => {
    const part = draggedParts[mode];
    const next = { ...placement, [part]: readPlacement(model, offsets)[part] };
    // By hand, for when rounding leads back to the old values, which would change nothing.
    placeModel(model, next, offsets);
    const isChanged = next[part].some((value, axis) => value !== placement[part][axis]);
    if (isChanged) writePlacement(assetId, next, part);
  };
  useTransformHandles(isEnabled ? model : null, mode, { onDragged });
  return null;
}

function writePlacement(assetId: string, next: ModelTransform, part: keyof ModelTransform): void {
  const { setModelPosition, setModelRotation, setModelScale } = useViewportStore.getState();
  setModelPosition(next.position);
  setModelRotation(next.rotation);
  setModelScale(next.scale);

  const { setAssetTransform, updateManifest } = useProjectStore.getState();
  setAssetTransform(assetId, { [part]: next[part] });
  const { project } = useProjectStore.getState();
  const key = project && findManifestKeyForAsset(project.manifest, assetId, project.assets);
  if (!project || key === null) return;
  const stored = part === 'scale' ? compactScale(next.scale) : next[part];
  updateManifest(mergeAtPointer(project.manifest, joinPointer('/assets', key), { [part]: stored }));
}
