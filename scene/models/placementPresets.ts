/*
 * Offers ready-made transforms for placing a model, all built by one helper that leaves them
 * unrotated and equally scaled on every axis.
 */
import type { Vec3 } from '../../base/json';
import type { ModelTransform } from '../../document/manifest/modelEntries';

export interface PlacementPreset extends ModelTransform {
  readonly name: string;
  readonly description: string;
}

/**
 * Spreads the one scale over three axes, so 0.3 becomes [0.3, 0.3, 0.3]. Each call makes its own
 * rotation and scale arrays, so no two presets share them.
 */
const preset = (
  name: string,
  description: string,
  position: Vec3,
  scale: number,
): PlacementPreset => ({
  name,
  description,
  position,
  rotation: [0, 0, 0],
  scale: [scale, scale, scale],
});

/** Usual places for a model, in centimetres from the head centre. Sizes count from its start size. */
export const modelPlacementPresets: readonly PlacementPreset[] = [
  preset('Glasses', 'Position at nose bridge level', [0, 2.5, 6], 1),
  preset('Hat/Helmet', 'Position above forehead', [0, 10, 0], 1),
  preset('Face Mask', 'Position in front of face', [0, 0, 8], 1),
  preset('Earrings', 'Position at ear level', [7.1, 2.6, 3.3], 0.5),
  preset('Nose Accessory', 'Position at nose tip', [0, -1.1, 7.5], 0.3),
  preset('Chin Accessory', 'Position at chin', [0, -9.4, 4.3], 0.5),
  preset('Reset', 'Reset to origin', [0, 0, 0], 1),
];
