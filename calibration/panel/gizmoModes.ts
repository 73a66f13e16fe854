/*
 * Offers the three gizmo modes as choices labelled with their own names.
 */
import type { GizmoMode } from '../../scene/viewport/viewportStore';

export const gizmoModes = (['translate', 'rotate', 'scale'] satisfies GizmoMode[]).map((value) => ({
  value,
  label: value,
}));
