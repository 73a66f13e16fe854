/*
 * Finds and changes the two vec2 uniforms that place an overlay. Reading and writing both go
 * through overlayPair, so they agree on which uniform counts.
 */
import { asList, asObject, vec2Or } from '../../base/json';
import type {
  ChainPass,
  FilterManifest,
  ManifestPointer,
  Vec2,
} from '../../document/filterManifest';
import { getAtPointer, joinPointer, mergeAtPointer } from '../../document/manifest/pointer';

/** The uniforms by which an overlay's shader places it, in fractions of the frame. */
export const placementUniforms = ['overlayCentre', 'overlaySize'] as const;
export type PlacementUniform = (typeof placementUniforms)[number];

/** Undefined when the pass declares no pair of that name. */
export function overlayPair(
  pass: Partial<ChainPass> | undefined,
  name: PlacementUniform,
): { readonly index: number; readonly pair: Vec2 } | undefined {
  // Mapping without filtering keeps the positions, so the index also fits the manifest's own list.
  const uniforms = asList(pass?.uniforms).map(asObject);
  const index = uniforms.findIndex((uniform) => uniform.name === name && uniform.type === 'vec2');
  // A failed search gives -1, which reads as undefined here and makes the whole result undefined.
  const uniform = uniforms[index];
  return uniform && { index, pair: vec2Or(uniform.default ?? uniform.value, [0.5, 0.5]) };
}

export function hasOverlayPlacement(pass: Partial<ChainPass> | undefined): boolean {
  return placementUniforms.every((name) => overlayPair(pass, name));
}

export function placeOverlay(
  manifest: FilterManifest,
  pass: ManifestPointer,
  name: PlacementUniform,
  axis: 0 | 1,
  value: number,
): FilterManifest {
  const found = overlayPair(asObject(getAtPointer(manifest, pass)), name);
  if (!found) return manifest;
  // Copies the pair and leaves the stored one alone: [0.12, 0.5] with axis 1 and 0.75 gives [0.12,
  // 0.75].
  const pair = found.pair.with(axis, value);
  const uniform = joinPointer(pass, 'uniforms', found.index);
  // Both fields are written, since overlayPair reads the default first and UniformControl the
  // value first.
  return mergeAtPointer(manifest, uniform, { default: pair, value: pair });
}
