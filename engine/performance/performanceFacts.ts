/*
 * Measures what a filter holds without running it. The package report supplies the sizes after
 * packing, matched to assets by id; textures and models then prefer the figures noted in their
 * metadata and read the file's bytes when those are missing. Shader facts are counts of patterns
 * in the source text. The totals are derived from the same lists that are returned, so they agree
 * with the single entries.
 */
import { sniffImageSize } from '../../base/imageSize';
import { asList, asObject, finiteOr, isObject, stringOr } from '../../base/json';
import type { ChainPass, FilterManifest } from '../../document/filterManifest';
import { findReferencedFile } from '../../document/manifest/projectFiles';
import { formatBytes } from '../../document/packageSize/formatBytes';
import {
  buildPackageSizeReport,
  type PackageFileRow,
} from '../../document/packageSize/packageSizeReport';
import type { ProjectAsset, ProjectAssetType } from '../../document/projectRecord';
import { inspectGlbModel } from '../../gltf/inspectGlbModel';

export interface TextureFacts {
  readonly assetId: string;
  readonly name: string;
  /** In pixels; absent when the file doesn't tell. */
  readonly width?: number;
  readonly height?: number;
  /**
   * Taken from the package report, else from the length of the asset's own data, else 0.
   */
  readonly packedBytes: number;
  /** In the device's memory, with every frame of a sequence. */
  readonly decodedBytes?: number;
}

export interface ModelFacts {
  readonly assetId: string;
  readonly name: string;
  readonly packedBytes: number;
  readonly vertexCount: number;
  readonly triangleCount: number;
  readonly meshCount: number;
  readonly primitiveCount: number;
  readonly materialCount: number;
  readonly morphCount: number;
  readonly animationCount: number;
  /** The importer had noted no counts, so the file was read again. */
  readonly reparsed: boolean;
}

export interface ShaderFacts {
  readonly passId: string;
  readonly lineCount: number;
  readonly textureFetches: number;
  readonly loopCount: number;
  readonly after3D: boolean;
}

/** What a filter asks of a device, as far as the project tells. */
export interface PerformanceFacts {
  readonly packageBytes: number;
  readonly packageSize: string;
  readonly entryCount: number;
  readonly textures: readonly TextureFacts[];
  readonly textureCount: number;
  /**
   * The longest side of any texture, width or height, and 0 when no size is known.
   */
  readonly maxTextureEdge: number;
  /**
   * Textures of unknown size add nothing, so the true figure may be higher.
   */
  readonly textureDecodedBytes: number;
  readonly models: readonly ModelFacts[];
  readonly modelCount: number;
  readonly totalTriangles: number;
  readonly totalVertices: number;
  readonly shaders: readonly ShaderFacts[];
  readonly passCount: number;
  readonly layerCount: number;
}

/**
 * Decides which assets count as textures. A sequence is one texture in the count, however many
 * frames it has.
 */
export const textureAssetTypes: ReadonlySet<ProjectAssetType> = new Set([
  'image',
  'texture',
  'lut',
  'sequence',
]);

/**
 * Decoded size ignores the file's compression: a 1024 × 1024 image counts as 4,194,304 bytes,
 * shown as 4.0 MB.
 */
const bytesPerPixel = 4;

/** Measured on a real package, so keep the result while the filter stays the same. */
export function collectPerformanceFacts(
  manifest: FilterManifest,
  assets: readonly ProjectAsset[],
): PerformanceFacts {
  const report = buildPackageSizeReport(manifest, assets);
  // Keyed by asset id for the lookups below. An asset without a row gets undefined, and the
  // collectors then fall back to other sources.
  const rows = new Map(report.files.map((row) => [row.assetId, row]));
  const textures = assets
    .filter(({ type }) => textureAssetTypes.has(type))
    .map((asset) => collectTextureFacts(asset, rows.get(asset.id)));
  const models = assets
    .filter(({ type }) => type === 'model')
    .map((asset) => collectModelFacts(asset, rows.get(asset.id)));
  // Entries that aren't objects are dropped, so passCount leaves them out too. The cast checks no
  // fields, which is why id and after3D are tested again below.
  const passes = asList(manifest.chain?.passes).filter(isObject) as unknown as ChainPass[];
  return {
    packageBytes: report.totalBytes,
    packageSize: formatBytes(report.totalBytes),
    entryCount: report.entryCount,
    textures,
    textureCount: textures.length,
    maxTextureEdge: textures.reduce(
      (edge, { width = 0, height = 0 }) => Math.max(edge, width, height),
      0,
    ),
    textureDecodedBytes: sum(textures.map(({ decodedBytes = 0 }) => decodedBytes)),
    models,
    modelCount: models.length,
    totalTriangles: sum(models.map(({ triangleCount }) => triangleCount)),
    totalVertices: sum(models.map(({ vertexCount }) => vertexCount)),
    shaders: passes.map((pass) => ({
      passId: stringOr(pass.id),
      ...shaderSourceStats(passShaderSource(pass, assets)),
      after3D: pass.after3D === true,
    })),
    passCount: passes.length,
    layerCount: asList(manifest.layers).length,
  };
}

function collectTextureFacts(asset: ProjectAsset, row: PackageFileRow | undefined): TextureFacts {
  const { id, name, type, data, frameCount = 1 } = asset;
  // A noted size wins, and the file's header is read only without one. If neither tells, both
  // sides stay undefined.
  const { width, height } = noteSize(asset) ?? (data && sniffImageSize(data)) ?? {};
  // Only sequences multiply by their frames, and at least one frame is assumed. For 512 × 512 with
  // 30 frames the decoded size is 512 × 512 × 4 × 30 = 31,457,280 bytes.
  const frames = type === 'sequence' ? Math.max(1, frameCount) : 1;
  return {
    assetId: id,
    name,
    width,
    height,
    packedBytes: row?.packedBytes ?? data?.byteLength ?? 0,
    decodedBytes: width && height ? width * height * bytesPerPixel * frames : undefined,
  };
}

/**
 * Both sides must be finite numbers. Number.isFinite converts nothing, so a size noted as text is
 * ignored, as is a width without a height.
 */
function noteSize({ metadata }: ProjectAsset) {
  const { width, height } = metadata ?? {};
  return Number.isFinite(width) && Number.isFinite(height) ? { width, height } : undefined;
}

export function collectModelFacts(
  { id, name, data, metadata }: ProjectAsset,
  row: PackageFileRow | undefined,
): ModelFacts {
  const noted = asObject(metadata);
  const { triangleCount, vertexCount } = noted;
  // Both counts must be noted to spare the parsing of the file; with just one of them, the file is
  // read and the noted one ignored.
  if (typeof triangleCount === 'number' && typeof vertexCount === 'number') {
    return {
      assetId: id,
      name,
      packedBytes: row?.packedBytes ?? finiteOr(noted.fileSize, 0),
      vertexCount,
      triangleCount,
      meshCount: 0,
      primitiveCount: finiteOr(noted.primitiveCount, 0),
      materialCount: finiteOr(noted.materialCount, 0),
      morphCount: 0,
      animationCount: finiteOr(noted.animationCount, 0),
      reparsed: false,
    };
  }
  // An asset without data is handed over as an empty array.
  const model = inspectGlbModel(data ?? new Uint8Array());
  return {
    assetId: id,
    name,
    packedBytes: row?.packedBytes ?? data?.byteLength ?? 0,
    vertexCount: model.vertexCount,
    triangleCount: model.triangleCount,
    meshCount: model.meshCount,
    primitiveCount: model.primitiveCount,
    materialCount: model.materialCount,
    morphCount: model.morphCount,
    animationCount: model.animationCount,
    reparsed: true,
  };
}

export function passShaderSource(
  { shader, shaderFile }: ChainPass,
  assets: readonly ProjectAsset[],
): string {
  // Source written in the manifest wins over a referenced file unless it is blank. When neither
  // gives any text the result is empty, and all counts of the pass are 0.
  if (typeof shader === 'string' && shader.trim()) return shader;
  const file = findReferencedFile(assets, stringOr(shaderFile), 'shader');
  return file?.data ? new TextDecoder().decode(file.data) : '';
}

/**
 * Counts text and doesn't parse it, so matches inside comments count as well, and a fetch inside a
 * loop counts once however often the loop runs. Lines holding nothing but white space are left
 * out. The bracket must follow the name directly or after white space, so texture2D (a, b) matches
 * and textureLod(a) does not.
 */
export function shaderSourceStats(source: string) {
  const count = (pattern: RegExp) => source.match(pattern)?.length ?? 0;
  return {
    lineCount: count(/^.*\S.*$/gm),
    textureFetches: count(/\btexture2?D?\s*\(/g),
    loopCount: count(/\b(?:for|while)\s*\(/g),
  };
}

const sum = (values: readonly number[]) => values.reduce((total, value) => total + value, 0);
