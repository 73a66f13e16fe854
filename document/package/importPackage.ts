/*
 * Turns the files of a package into project assets, and adds manifest entries for usable files
 * that nothing names. A first step links paths to the manifest entries that load them, so that
 * models take their transform, animation and spring settings from the right entry. A second step
 * decides which files need a new entry and adds them all at once. Every file becomes an asset,
 * even one that gets no entry.
 */
import { stringOr } from '../../base/json';
import { fileBaseName } from '../../base/paths';
import { readRigBones } from '../../gltf/skinJoints';
import { listSpringChains } from '../../gltf/springChains';
import type { FilterManifest } from '../filterManifest';
import { addManifestAssetEntries } from '../manifest/assetEntries';
import { listAssetEntries } from '../manifest/assetKeys';
import { readModelAnimation, readModelTransform } from '../manifest/modelEntries';
import { readSpringBones } from '../manifest/springBones';
import type { PackageContents } from '../packageContents';
import type { AssetAnimationConfig, ProjectAsset } from '../projectRecord';
import { indexPackageFiles, locatePackageFile } from '../rules/packageFiles';
import { assetKindForFileName, fileExtension, isReferenceOnlyKind } from './assetKind';
import {
  isInFolders,
  isReferencedPath,
  manifestReferencedFiles,
  sequenceFolderPrefixes,
} from './referencedFiles';

export interface ImportedPackage {
  /** One for each file, in the package's order. */
  readonly assets: readonly ProjectAsset[];
  readonly manifest: FilterManifest;
  /** Names of the files that nothing in the package declared. */
  readonly injected: readonly string[];
}

/** Turns a decoded package or a template into project assets and a manifest that declares them. */
export function importKelvraPackage(contents: PackageContents): ImportedPackage {
  const keys = entryKeysByPath(contents);
  const assets = [...contents.assets].map(([path, bytes], i) =>
    importedAsset(contents.manifest, keys.get(path), `asset_${i}`, path, bytes),
  );
  return { assets, ...declareFiles(contents.manifest, assets) };
}

/** Only the entry that the engine reads with a file places it: head.vrm is not head.glb. */
function entryKeysByPath({ manifest, assets }: PackageContents): Map<string, string> {
  const files = indexPackageFiles(assets.keys());
  const keys = new Map<string, string>();
  for (const [key, { file }] of listAssetEntries(manifest)) {
    const path = locatePackageFile(files, stringOr(file));
    // When two entries name the same file, the first one gives the model its settings.
    if (path !== undefined && !keys.has(path)) keys.set(path, key);
  }
  return keys;
}

function importedAsset(
  manifest: FilterManifest,
  key: string | undefined,
  id: string,
  path: string,
  data: Uint8Array,
): ProjectAsset {
  // Without a slash lastIndexOf gives -1, so the slice starts at 0 and takes the whole path. A
  // path that ends in a slash leaves nothing, hence the fallback.
  const name = path.slice(path.lastIndexOf('/') + 1) || 'asset';
  const type = assetKindForFileName(name);
  return {
    id,
    type,
    name,
    originalPath: path,
    data,
    metadata: { fileSize: data.length },
    visible: true,
    ...(type === 'model' && modelMembers(manifest, key, path, data)),
  };
}

function modelMembers(
  manifest: FilterManifest,
  key: string | undefined,
  path: string,
  data: Uint8Array,
): Partial<ProjectAsset> {
  const extension = fileExtension(path);
  // Settings need a manifest entry; bones and spring chains are read from the file itself, so a
  // model that no entry names is still examined for them.
  return {
    ...(key !== undefined && {
      transform: readModelTransform(manifest, key),
      animationConfig: readModelAnimation(manifest, key) as AssetAnimationConfig | undefined,
      springBoneConfig: readSpringBones(manifest, key),
    }),
    rigBones: readRigBones(data, extension),
    springChainsDetected: listSpringChains(data, extension),
  };
}

function declareFiles(original: FilterManifest, assets: readonly ProjectAsset[]) {
  const referenced = manifestReferencedFiles(original);
  const folders = sequenceFolderPrefixes(original);
  // Compared by file name without the folder, so an entry for assets/logo.png also covers
  // other/logo.png.
  const declaredNames = new Set(
    listAssetEntries(original).map(([, { file }]) => fileBaseName(stringOr(file))),
  );
  const undeclared = assets.filter(({ type, name, originalPath = '' }) => {
    // What is of no kind that the engine reads, such as a licence, is only carried along.
    if (type === 'image' || isReferenceOnlyKind(type) || declaredNames.has(name)) return false;
    if (isReferencedPath(referenced, originalPath) || isInFolders(folders, originalPath)) {
      return false;
    }
    // The set grows while the filter runs, which makes the order of the assets matter: of two
    // undeclared files with the same name only the first gets an entry.
    declaredNames.add(name);
    return true;
  });
  return {
    manifest: addManifestAssetEntries(original, undeclared),
    injected: undeclared.map(({ name }) => name),
  };
}
