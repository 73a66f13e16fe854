import type { Object3D } from 'three';
import type { ModelTransform } from '../../../document/manifest/modelEntries';
import type { AnchorOffsets } from '../../geometry/faceAnchor';
import { placeModel, readPlacement } from '../../rig/placement';
import { useTransformHandles } from '../useTransformHandles';
import { type GizmoMode, useViewportStore } from '../viewportStore';
import { moveModel } from './modelMoves';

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
    if (isChanged) moveModel(assetId, { from: placement, to: next, part });
  };
  useTransformHandles(isEnabled ? model : null, mode, { onDragged });
  return null;
}
