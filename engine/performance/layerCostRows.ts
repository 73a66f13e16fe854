/*
 * Turns the manifest and the collected facts into one list of cost rows, heaviest first. Shaders,
 * models and textures give a row each, whereas beauty and background are read from the manifest's
 * metadata and give at most one row apiece. Each builder sets its own weight, and the weights mix
 * units: bytes for textures, triangles for models, and fixed points for the rest. They serve for
 * ordering and are not a cost to show or add up.
 */
import { asObject, isObject, ownMember } from '../../base/json';
import { pluralize } from '../../base/pluralize';
import type { FilterManifest } from '../../document/filterManifest';
import { beautyManifestKeys } from '../../face/beauty/beautySettings';
import { formatCount, formatMegabytes } from './formatCounts';
import type { ModelFacts, PerformanceFacts, ShaderFacts, TextureFacts } from './performanceFacts';

export type CostKind = 'shader' | 'model' | 'texture' | 'beauty' | 'background';

/** What one authored piece of the filter costs. */
export interface CostRow {
  readonly id: string;
  readonly kind: CostKind;
  readonly label: string;
  readonly summary: string;
  readonly details: readonly string[];
  /** Only orders the rows. */
  readonly weight: number;
}

/** Heaviest first. */
export function layerCostRows(manifest: FilterManifest, facts: PerformanceFacts): CostRow[] {
  const rows = [
    ...facts.shaders.map(shaderRow),
    ...facts.models.map(modelRow),
    ...facts.textures.map(textureRow),
    ...beautyRow(manifest),
    ...backgroundRow(manifest),
  ];
  // The sort is stable, so rows of equal weight keep the order in which they were gathered above.
  return rows.toSorted((a, b) => b.weight - a.weight);
}

/**
 * A texture fetch weighs as much as 20 lines and a loop as much as 50. A pass of 40 lines with 2
 * fetches and 1 loop gets 40 + 40 + 50 = 130.
 */
function shaderRow(shader: ShaderFacts): CostRow {
  const { passId, lineCount, textureFetches, loopCount, after3D } = shader;
  return {
    id: `pass:${passId}`,
    kind: 'shader',
    label: passId,
    summary: `Shader pass · ${lineCount} lines`,
    details: [
      `${lineCount} lines`,
      pluralize(textureFetches, 'texture fetch', 'texture fetches'),
      ...(loopCount > 0 ? [pluralize(loopCount, 'loop')] : []),
      ...(after3D ? ['runs after 3D'] : []),
    ],
    weight: lineCount + 20 * textureFetches + 50 * loopCount,
  };
}

function modelRow(model: ModelFacts): CostRow {
  // Counts of zero are filtered out below, so a model without animations doesn't mention them.
  const parts = [
    [model.materialCount, 'material'],
    [model.morphCount, 'morph'],
    [model.animationCount, 'animation'],
  ] as const;
  return {
    id: `model:${model.assetId}`,
    kind: 'model',
    label: model.name,
    summary: `${formatCount(model.triangleCount)} triangles`,
    details: [
      `${formatCount(model.vertexCount)} vertices`,
      ...parts.filter(([count]) => count > 0).map(([count, part]) => pluralize(count, part)),
    ],
    weight: model.triangleCount,
  };
}

function textureRow({
  assetId,
  name,
  width,
  height,
  packedBytes,
  decodedBytes,
}: TextureFacts): CostRow {
  // A texture of unknown size has no decoded size either, so it weighs 0 and sinks towards the end
  // of the list.
  const size = width && height ? `${width}×${height}` : 'size unknown';
  return {
    id: `tex:${assetId}`,
    kind: 'texture',
    label: name,
    summary:
      decodedBytes === undefined ? size : `${size} · ${formatMegabytes(decodedBytes)} in memory`,
    details: [`packed ${formatMegabytes(packedBytes)}`],
    weight: decodedBytes ?? 0,
  };
}

/**
 * Lists the beauty settings that are in effect: a number other than 0, or an object with at least
 * one member. A setting of 0.4 counts, while 0, an empty object, null, a boolean or a string does
 * not.
 */
export function activeBeautyKeys(manifest: FilterManifest): string[] {
  const { beauty } = asObject(manifest.metadata);
  return beautyManifestKeys.filter((key) => {
    const value = ownMember(beauty, key);
    if (typeof value === 'number') return value !== 0;
    return typeof value === 'object' && value !== null && Object.keys(value).length > 0;
  });
}

/**
 * Returns a list so that the caller can spread it, empty when no stage is active. The weight grows
 * by 2,000 per stage, so three stages weigh 6,000.
 */
function beautyRow(manifest: FilterManifest): CostRow[] {
  const keys = activeBeautyKeys(manifest);
  if (keys.length === 0) return [];
  return [
    {
      id: 'beauty',
      kind: 'beauty',
      label: 'Beauty',
      summary: `${pluralize(keys.length, 'stage')} enabled`,
      details: [
        keys.join(', '),
        'each stage adds a render pass; per-stage GPU time is not measured',
      ],
      weight: keys.length * 2000,
    },
  ];
}

/** Older filters hold a `background` block, the editor writes `backgroundSegmentation`. */
function backgroundRow(manifest: FilterManifest): CostRow[] {
  const { background, backgroundSegmentation: segmentation } = asObject(manifest.metadata);
  const isOn = isObject(segmentation) && segmentation.enabled === true;
  // A `background` block wins when both exist and counts by being there, whereas the segmentation
  // block must also have enabled set to exactly true.
  const block = isObject(background) ? background : isOn ? segmentation : undefined;
  if (!block) return [];
  return [
    {
      id: 'background',
      kind: 'background',
      label: 'Background',
      summary: `Segmentation · ${block.type || block.mode || 'custom'}`,
      details: ['runs person segmentation each frame, then a full-frame composite'],
      weight: 3000,
    },
  ];
}
