/** The engine's fixed stages, the one drawn last first. */
export const stageGroups = [
  { id: 'over-everything', title: 'Over everything', note: 'after the 3D' },
  { id: 'faces-and-hands', title: 'On faces and hands', note: 'tracked content' },
  { id: 'camera-picture', title: 'On the camera picture', note: 'under everything you add' },
  { id: 'background', title: 'Behind the person', note: 'background stage' },
  { id: 'sound', title: 'Sound', note: 'no draw order' },
  { id: 'camera', title: 'Camera', note: 'always the bottom' },
] as const;

/**
 * The union of the ids above. It stays a set of exact strings only because of `as const`; without
 * that it would widen to `string` and a misspelt group would pass the type check.
 */
export type StageGroupId = (typeof stageGroups)[number]['id'];

export const layerStackFooter =
  'Layers reorder inside their own group. The engine draws these stages in a fixed order, so a backdrop can’t move above a face — those spots show as unavailable while you drag.';
