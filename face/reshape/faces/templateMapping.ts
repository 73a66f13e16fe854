import type { Vec2 } from '../../../document/filterManifest';

/** Where the template face has a point of the canonical face, as fractions of the picture. */
export const templateUvToImage = ([u, v]: Vec2): Vec2 => [
  0.5 + 0.97 * (u - 0.5),
  0.915 * v + 0.007,
];

export const templateImageToUv = ([x, y]: Vec2): Vec2 => [
  0.5 + (x - 0.5) / 0.97,
  (y - 0.007) / 0.915,
];
