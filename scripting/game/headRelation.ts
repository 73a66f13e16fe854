import { asObject, type JsonObject } from '../../base/json';

/** How a model of the game's world stands to the tracked head. */
export type HeadRelation = 'independent' | 'drive' | 'reference';

export function headRelationOf(anchor: unknown): HeadRelation {
  const { enabled, mode } = asObject(anchor);
  if (enabled !== true) return 'independent';
  return mode === 'reference' ? 'reference' : 'drive';
}

const startingFields = {
  drive: { followRotation: true, rotationGain: [1, 1, 1] },
  reference: { point: [0, 0, 0] },
} as const;

/** The anchor for a new relation; settings of the other one stay for a change of mind. */
export function anchorFor(relation: HeadRelation, anchor: unknown): JsonObject | null {
  if (relation === 'independent') return null;
  return { ...startingFields[relation], ...asObject(anchor), enabled: true, mode: relation };
}
