import {
  asObject,
  booleanOr,
  finiteOr,
  type JsonObject,
  stringOr,
  type Vec3,
  vec3Or,
} from '../base/json';
import type { FaceMaskBlock, FilterManifest } from '../document/filterManifest';
import { findEntry } from '../document/manifest/assetEntries';
import { findArtwork } from '../document/manifest/faceMask';
import type { ProjectAsset, ProjectRecord } from '../document/projectRecord';
import type { FaceUvMode } from './geometry/faceGeometries';
import { faceBounds } from './geometry/faceLandmarks';

/** The picture or clip that the face mask shows. */
export function findFaceMaskAsset(
  faceMask: FaceMaskBlock | undefined,
  manifest: Pick<FilterManifest, 'assets'>,
  assets: ProjectRecord['assets'],
): ProjectAsset | undefined {
  const file = stringOr(faceMask?.textureFile);
  const asset = faceMask?.enabled === true ? findArtwork({ manifest, assets }, file) : undefined;
  return asset && asPlayed(asset, manifest);
}

/** A file says how the clip was imported, its entry how the filter plays it. */
function asPlayed(asset: ProjectAsset, manifest: Pick<FilterManifest, 'assets'>): ProjectAsset {
  if (asset.type !== 'sequence') return asset;
  const { fps, loop } = asObject(findEntry(manifest, asset)?.entry);
  return { ...asset, fps: finiteOr(fps, asset.fps), loop: booleanOr(loop, asset.loop) };
}

/** The mask's own shader, when it is to be drawn with one. */
export function customMaskShader({
  shaderMode,
  fragmentShader,
}: FaceMaskBlock): string | undefined {
  const source = stringOr(fragmentShader);
  return shaderMode === 'shader' && source.trim() !== '' ? source : undefined;
}

export type MaskSurface = 'dynamic' | 'static' | 'ovalCurved';

export function maskSurfaceMode({ surfaceMode, useDynamicMesh }: JsonObject): MaskSurface {
  if (surfaceMode === 'ovalCurved' || surfaceMode === 'static' || surfaceMode === 'dynamic') {
    return surfaceMode;
  }
  return useDynamicMesh === false ? 'static' : 'dynamic';
}

export function maskUvMode({ uvMode, useCanonicalUVs }: JsonObject): FaceUvMode {
  if (uvMode === 'canonical' || uvMode === 'generated') return uvMode;
  return useCanonicalUVs === true ? 'canonical' : 'generated';
}

const clampUv = (value: number) => Math.min(Math.max(value, -2), 3);

/** Writes where each vertex finds its place in the artwork, from the surface's untouched coordinates. */
export function placeMaskArtwork(
  base: ArrayLike<number>,
  placed: Float32Array,
  { position, rotation, scale, flipUvY }: JsonObject,
): void {
  const size = Math.max(finiteOr(scale, 1), 0.01);
  const noTurn: Vec3 = [0, 0, 0];
  const angle = (vec3Or(rotation, noTurn)[2] * Math.PI) / 180;
  const [x, y] = vec3Or(position, noTurn);
  const [shiftU, shiftV] = [x / faceBounds.width + 0.5, y / faceBounds.height + 0.5];
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
  for (let i = 0; i < base.length; i += 2) {
    const [a, b] = [(base[i]! - 0.5) / size, (base[i + 1]! - 0.5) / size];
    placed[i] = clampUv(a * cos - b * sin + shiftU);
    const v = clampUv(a * sin + b * cos + shiftV);
    // The face is measured upwards, pictures are stored from the top.
    placed[i + 1] = flipUvY === false ? v : 1 - v;
  }
}

export interface SequenceStep {
  readonly frame: number;
  /** In milliseconds; lies before now by what is left over of the last frame's time. */
  readonly steppedAt: number;
}

/** Goes on by the frames whose time has passed. */
export function stepSequence(
  { frame, steppedAt }: SequenceStep,
  now: number,
  {
    count,
    rate,
    loops,
  }: { readonly count: number; readonly rate: number; readonly loops: boolean },
): SequenceStep {
  const frameTime = 1000 / rate;
  const elapsed = now - steppedAt;
  if (elapsed < frameTime) return { frame, steppedAt };
  const next = frame + Math.floor(elapsed / frameTime);
  return {
    frame: loops ? next % count : Math.min(next, count - 1),
    steppedAt: now - (elapsed % frameTime),
  };
}
