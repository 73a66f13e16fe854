/*
 * Keeps generated grading shaders in step with the colour tables they sample, because a table's
 * size is written into the shader text. A table is brought into the runtime's form or measured,
 * the asset keys that lead to its file are collected, and the grades that sample one of these keys
 * are rebuilt with the new layout. The backdrop is handled first, since it can hold a grade in its
 * settings as well as in its pass. Shaders that aren't recognised as generated keep their text.
 */
import { asList, isObject, stringOr } from '../../base/json';
import {
  buildLutPassShader,
  isGeneratedLutPass,
  type LutPassOptions,
  lutPassDefaults,
  parseLutPassOptions,
} from '../../shader/colour/lutPassShader';
import { type PngLutAtlas, readCubeLutSize, readPngLutAtlas } from '../../shader/colour/lutSize';
import { normaliseCubeLut } from '../../shader/colour/normaliseCubeLut';
import type { ChainPass, FilterManifest, ManifestPointer, PassInput } from '../filterManifest';
import type { ProjectAsset, ProjectRecord } from '../projectRecord';
import { listAssetEntries } from './assetKeys';
import {
  type BackgroundSegmentationConfig,
  backdropShader,
  backgroundSegmentationPassId,
  gradedShader,
} from './backdrop';
import { ensureChain } from './defaultManifest';
import { joinPointer, mergeAtPointer, setAtPointer } from './pointer';
import { findProjectFile, projectPath, resolveAssetKey } from './projectFiles';

/**
 * Replaces the shader alone; the pass keeps its id, inputs and other members.
 */
export function rewriteLutPass(
  manifest: FilterManifest,
  pass: ManifestPointer,
  options: Partial<LutPassOptions>,
): FilterManifest {
  return mergeAtPointer(manifest, pass, { shader: buildLutPassShader(options).shader });
}

/** What a generated grade has to know of the colour table that it samples. */
type TableLayout = PngLutAtlas;

/**
 * Gives undefined if there is no data or no size can be read from it, and callers then leave the
 * grades alone. A name ending in ".png" is measured as an atlas, anything else as cube text.
 */
export function tableLayout({ name, data }: Pick<ProjectAsset, 'name' | 'data'>) {
  if (!data) return undefined;
  if (/\.png$/i.test(name)) return readPngLutAtlas(data) ?? undefined;
  const lutSize = readCubeLutSize(data);
  return lutSize === null ? undefined : cubeLayout(lutSize);
}

/** The runtime unfolds every ".cube" table into an atlas of one size. */
const cubeLayout = (lutSize: number): TableLayout => ({
  lutSize,
  atlasSize: lutPassDefaults.atlasSize,
});

/** Has the generated grades that sample a table follow it to its present size. */
export function resizeGradesOf(
  manifest: FilterManifest,
  assets: readonly ProjectAsset[],
  table: ProjectAsset,
): FilterManifest {
  const layout = table.type === 'lut' ? tableLayout(table) : undefined;
  return layout ? resizeGrades(manifest, keysOf(manifest, assets, table), layout) : manifest;
}

/**
 * Compares files by path because several entries may name the same one, and a grade may sample it
 * through any of those keys.
 */
function keysOf(
  manifest: FilterManifest,
  assets: readonly ProjectAsset[],
  table: ProjectAsset,
): ReadonlySet<string> {
  const path = projectPath(table);
  const keys = listAssetEntries(manifest).map(([key]) => key);
  return new Set(
    keys.filter((key) => {
      const file = findProjectFile(manifest, assets, key);
      return file && projectPath(file) === path;
    }),
  );
}

/** The asset with its colour table in the runtime's form; the very same asset when it already is. */
export function normaliseLutAsset(asset: ProjectAsset): ProjectAsset {
  return normalise(asset)?.asset ?? asset;
}

/** Brings every ".cube" file into the runtime's form and resizes the grades that sample it. */
export function normaliseProjectLuts(project: ProjectRecord): ProjectRecord {
  // Reassigned inside the loop, so that each table's changes build on those of the tables before
  // it.
  let { manifest } = project;
  const assets = project.assets.map((asset) => {
    const normalised = normalise(asset);
    if (!normalised) return asset;
    manifest = resizeGrades(
      manifest,
      keysOf(manifest, project.assets, asset),
      cubeLayout(normalised.size),
    );
    return normalised.asset;
  });
  // The manifest changes only together with an asset, so comparing the assets is enough. Returning
  // the same record lets a caller see that nothing was rewritten.
  const isUnchanged = assets.every((asset, index) => asset === project.assets[index]);
  return isUnchanged ? project : { ...project, manifest, assets };
}

function normalise(asset: ProjectAsset): { asset: ProjectAsset; size: number } | undefined {
  if (asset.type !== 'lut' || !/\.cube$/i.test(asset.name) || !asset.data) return undefined;
  const lut = normaliseCubeLut(asset.data);
  // Getting the same data object back means that the table already has the right form.
  if (!lut.ok || lut.data === asset.data) return undefined;
  const metadata = { ...asset.metadata, fileSize: lut.data.byteLength };
  return { asset: { ...asset, data: lut.data, metadata }, size: lut.size };
}

function resizeGrades(
  manifest: FilterManifest,
  keys: ReadonlySet<string>,
  layout: TableLayout,
): FilterManifest {
  // Walks the passes as they were but writes into the result so far. The indexes stay valid
  // because only shader texts are replaced and no pass is added or moved.
  return ensureChain(manifest).passes.reduce(
    (resized, pass, index) => {
      const input = lutInput(pass, keys);
      if (!input || !isGeneratedLutPass(pass)) return resized;
      // An empty uniform name falls back to the default as well, hence "||" and not "??".
      const samplerName = input.uniformName || lutPassDefaults.samplerName;
      // The layout comes last so that its sizes win over the parsed ones, while intensity and mask
      // carry over.
      const options = { ...parseLutPassOptions(pass, samplerName), ...layout };
      return rewriteLutPass(resized, joinPointer('/chain/passes', index), options);
    },
    resizeBackdropGrade(manifest, keys, layout),
  );
}

/**
 * Takes the first asset input that samples one of the keys; the optional access lets empty entries
 * pass.
 */
function lutInput(pass: ChainPass, keys: ReadonlySet<string>): PassInput | undefined {
  return (asList(pass?.inputs) as PassInput[]).find(
    (input) => input?.type === 'asset' && keys.has(input.source ?? ''),
  );
}

/** The backdrop may fold a grade into its own shader, whose text holds the table's size too. */
function resizeBackdropGrade(
  manifest: FilterManifest,
  keys: ReadonlySet<string>,
  layout: TableLayout,
): FilterManifest {
  const config = manifest.metadata?.backgroundSegmentation as
    | BackgroundSegmentationConfig
    | undefined;
  // The block may name the table by its path, such as assets/warm.cube, while the keys are those
  // of asset entries.
  const lutKey = resolveAssetKey(manifest, stringOr(config?.lutAsset));
  if (!isObject(config?.lutOptions) || lutKey === undefined || !keys.has(lutKey)) return manifest;
  // The block records the size of the table but not that of the atlas.
  const lutOptions = { ...config.lutOptions, lutSize: layout.lutSize };
  const resized = withResizedShader({ ...config, lutOptions }, config, layout);
  // Generated from the old settings, so it must be built from config and not from resized. A
  // backdrop pass whose text differs from it keeps that text, and only the block is updated.
  const before = backdropShader(config);
  const index = ensureChain(manifest).passes.findIndex(
    (pass) => pass?.id === backgroundSegmentationPassId && pass.shader === before,
  );
  const described = setAtPointer(manifest, '/metadata/backgroundSegmentation', resized);
  return index < 0
    ? described
    : setAtPointer(described, `/chain/passes/${index}/shader`, backdropShader(resized));
}

/** The text in the block stays what it was generated as: a grade alone, or with paint. */
function withResizedShader(
  resized: BackgroundSegmentationConfig,
  before: BackgroundSegmentationConfig,
  layout: TableLayout,
): BackgroundSegmentationConfig {
  const { customShader, lutSampler = lutPassDefaults.samplerName } = before;
  const pass = { shader: customShader };
  // A plain grade can be parsed, so its other options are read back from the text itself.
  if (isGeneratedLutPass(pass)) {
    const options = { ...parseLutPassOptions(pass, lutSampler), ...layout };
    return { ...resized, customShader: buildLutPassShader(options).shader };
  }
  // A grade with paint is recognised by generating it again from the old settings and comparing.
  // The check for undefined matters because gradedShader may give undefined too, and two missing
  // texts would then pass for a match.
  const isGraded = customShader !== undefined && customShader === gradedShader(before);
  return isGraded ? { ...resized, customShader: gradedShader(resized) } : resized;
}
