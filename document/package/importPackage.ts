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
  const assets = [...contents.assets].map(([path, bytes], i) =>
    importedAsset(contents.manifest, `asset_${i}`, path, bytes),
  );
  return { assets, ...declareFiles(contents.manifest, assets) };
}

function importedAsset(
  manifest: FilterManifest,
  id: string,
  path: string,
  data: Uint8Array,
): ProjectAsset {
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
    ...(type === 'model' && modelMembers(manifest, path, data)),
  };
}

function modelMembers(
  manifest: FilterManifest,
  path: string,
  data: Uint8Array,
): Partial<ProjectAsset> {
  const extension = fileExtension(path);
  return {
    transform: readModelTransform(manifest, path),
    animationConfig: readModelAnimation(manifest, path) as AssetAnimationConfig | undefined,
    springBoneConfig: readSpringBones(manifest, path),
    rigBones: readRigBones(data, extension),
    springChainsDetected: listSpringChains(data, extension),
  };
}

function declareFiles(original: FilterManifest, assets: readonly ProjectAsset[]) {
  const referenced = manifestReferencedFiles(original);
  const folders = sequenceFolderPrefixes(original);
  const declaredNames = new Set(
    listAssetEntries(original).map(([, { file }]) => fileBaseName(stringOr(file))),
  );
  const undeclared = assets.filter(({ type, name, originalPath = '' }) => {
    if (isReferenceOnlyKind(type) || declaredNames.has(name)) return false;
    if (isReferencedPath(referenced, originalPath) || isInFolders(folders, originalPath)) {
      return false;
    }
    declaredNames.add(name);
    return true;
  });
  return {
    manifest: addManifestAssetEntries(original, undeclared),
    injected: undeclared.map(({ name }) => name),
  };
}
