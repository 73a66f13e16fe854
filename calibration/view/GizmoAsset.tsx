import { useEffect } from 'react';
import type { Group } from 'three';
import { disposeModel } from '../../scene/rig/loadModel';
import { useTransformHandles } from '../../scene/viewport/useTransformHandles';
import type { GizmoMode } from '../../scene/viewport/viewportStore';

interface GizmoAssetProps {
  readonly group: Group;
  readonly mode: GizmoMode;
  /** With every step of a drag. */
  readonly onChange: () => void;
}

/** The loaded asset, with handles that move, turn and resize it. */
export function GizmoAsset({ group, mode, onChange }: GizmoAssetProps) {
  useTransformHandles(group, mode, { onDrag: onChange });
  // In this component, because the view must not draw the model again once its memory is freed.
  useEffect(() => () => disposeModel(group), [group]);
  return <primitive object={group} />;
}
