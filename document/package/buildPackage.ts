/*
 * Turns an open project into what a package holds: a manifest prepared for export, a map from path
 * to bytes, and the names of assets that had nothing to ship. The manifest is prepared first and
 * the map filled next, because expanding the shader headers needs both and may change both. A
 * manifest whose metadata is not an object stops the build with an error.
 */
import { asObject, isObject } from '../../base/json';
import type { FilterManifest } from '../filterManifest';
import { prepareFaceMaskForExport } from '../manifest/faceMaskExport';
import type { PackageContents } from '../packageContents';
import type { ProjectAsset } from '../projectRecord';
import { addBackgroundSequencePass } from './backgroundSequencePass';
import { stampBeautyEffectVersion } from './beautyEffectVersion';
import { expandGeneratedHeaders } from './generatedHeaders';
import { frameFileName, packageAssetPath, sequenceFolderPath } from './packagePath';

/** What the open project ships: every road out of the editor starts here. */
export function buildKelvraPackage(
  manifest: FilterManifest,
  projectAssets: readonly ProjectAsset[],
): PackageContents {
  const exported = exportCopy(manifest);
  const assets = new Map<string, Uint8Array>();
  const dropped: string[] = [];
  for (const asset of projectAssets) {
    const files = packageFiles(asset);
    if (files.length === 0) dropped.push(asset.name);
    // An asset whose path is already taken replaces those bytes but keeps the earlier place in the
    // order.
    for (const [path, bytes] of files) assets.set(path, bytes);
  }
  expandGeneratedHeaders(exported, assets);
  return { manifest: exported, assets, dropped };
}

function exportCopy(manifest: FilterManifest): FilterManifest {
  if (!isObject(manifest.metadata)) throw new Error('The filter\'s manifest has no "metadata".');
  const backdrop = asObject(manifest.metadata.backgroundSegmentation);
  const playsSequence = backdrop.enabled && backdrop.mode === 'replaceSequence';
  const exported = prepareFaceMaskForExport(
    playsSequence ? addBackgroundSequencePass(manifest, backdrop) : manifest,
  );
  delete (exported.metadata as { studioTypeAuto?: boolean }).studioTypeAuto;
  stampBeautyEffectVersion(exported);
  return exported;
}

/**
 * Frame numbers start at 1 and follow the array. An empty frame list gives no files, which puts
 * the asset's name among the dropped ones.
 */
function packageFiles(asset: ProjectAsset): [path: string, bytes: Uint8Array][] {
  if (asset.type === 'sequence' && asset.frames) {
    const folder = sequenceFolderPath(asset);
    return asset.frames.map((frame, i) => [`${folder}/${frameFileName(i + 1)}`, frame]);
  }
  return asset.data ? [[packageAssetPath(asset), asset.data]] : [];
}
