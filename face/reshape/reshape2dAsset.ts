import { asList, clampFinite, finiteOr, isObject } from '../../base/json';

/** A point or a vector in the canonical face's texture space. */
export interface ReshapeUv {
  readonly u: number;
  readonly v: number;
}

export const reshapeBrushes = ['bloat', 'shrink', 'drag'] as const;
export type ReshapeBrush = (typeof reshapeBrushes)[number];

export interface Reshape2dStroke {
  readonly brush: ReshapeBrush;
  readonly centre: ReshapeUv;
  /** In canonical face widths, 0.01 to 1. */
  readonly radius: number;
  /** 0 to 1; drags don't use it. */
  readonly strength: number;
  /** Where a drag pushes. */
  readonly dir?: ReshapeUv;
}

export interface Reshape2dFeature {
  readonly id: string;
  readonly name: string;
  /** 0 to 100. */
  readonly intensity: number;
  /** Applies every stroke a second time across the face's midline. */
  readonly symmetric: boolean;
  readonly strokes: readonly Reshape2dStroke[];
}

/** The face warp that an author brushed on, as the manifest holds it. */
export interface Reshape2dAsset {
  readonly version: 1;
  readonly enabled: boolean;
  readonly features: readonly Reshape2dFeature[];
}

export const reshape2dMetadataKey = 'faceReshape2d';

let madeIds = 0;

export function newReshapeFeatureId(): string {
  madeIds += 1;
  return `rsf_${Date.now().toString(36)}_${madeIds.toString(36)}`;
}

export function newReshapeFeature(name: string): Reshape2dFeature {
  return { id: newReshapeFeatureId(), name, intensity: 100, symmetric: true, strokes: [] };
}

export function emptyReshape2dAsset(): Reshape2dAsset {
  return { version: 1, enabled: true, features: [] };
}

export const mirrorReshapeCentre = ({ u, v }: ReshapeUv): ReshapeUv => ({ u: 1 - u, v });
export const mirrorReshapeDir = ({ u, v }: ReshapeUv): ReshapeUv => ({ u: -u, v });

/** Reads a manifest block of any shape: damaged parts are dropped or take their defaults. */
export function parseReshape2dAsset(value: unknown): Reshape2dAsset {
  if (!isObject(value)) return emptyReshape2dAsset();
  const features = asList(value.features).flatMap((entry) => parseFeature(entry) ?? []);
  return { version: 1, enabled: value.enabled !== false, features };
}

function parseFeature(value: unknown): Reshape2dFeature | undefined {
  if (!isObject(value)) return undefined;
  const strokes = asList(value.strokes).flatMap((entry) => parseReshapeStroke(entry) ?? []);
  if (strokes.length === 0) return undefined;
  const { id, name } = value;
  return {
    id: typeof id === 'string' ? id : newReshapeFeatureId(),
    name: typeof name === 'string' && name.trim() ? name : 'Feature',
    intensity: clampFinite(finiteOr(value.intensity, 100), 0, 100),
    symmetric: value.symmetric !== false,
    strokes,
  };
}

export function parseReshapeStroke(value: unknown): Reshape2dStroke | undefined {
  if (!isObject(value)) return undefined;
  const brush = reshapeBrushes.find((name) => name === value.brush);
  const centre = parseReshapeUv(value.centre);
  if (!brush || !centre) return undefined;
  const dir = brush === 'drag' ? parseReshapeUv(value.dir) : undefined;
  return {
    brush,
    centre,
    radius: clampFinite(finiteOr(value.radius, 0.12), 0.01, 1),
    strength: clampFinite(finiteOr(value.strength, 0.5), 0, 1),
    ...(dir && { dir }),
  };
}

export function parseReshapeUv(value: unknown): ReshapeUv | undefined {
  if (!isObject(value)) return undefined;
  const u = finiteOr(value.u, undefined);
  const v = finiteOr(value.v, undefined);
  return u === undefined || v === undefined ? undefined : { u, v };
}

/** True when the asset changes nothing. */
export function isReshape2dNeutral({ enabled, features }: Reshape2dAsset): boolean {
  return !enabled || features.every((it) => it.intensity === 0 || it.strokes.length === 0);
}
