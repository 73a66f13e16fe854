import type { Group } from 'three';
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
  return <primitive object={group} />;
}
