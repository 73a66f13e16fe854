import { asList, asObject, stringOr } from '../../base/json';
import { withoutAssetsFolder } from '../../base/paths';
import type { FilterManifest } from '../filterManifest';
import { listAssetEntries } from '../manifest/assetKeys';
import { foldersOf } from './packagePath';

const shaderFileName = /^.*\.(frag|vert|glsl|fsh|vsh)$/i;

/** Files that the manifest names outside its `assets`. */
export function manifestReferencedFiles(manifest: FilterManifest): Set<string> {
  return new Set([...namedValues(manifest)].filter(isNotBlank));
}

function isNotBlank(value: unknown): value is string {
  return stringOr(value).trim() !== '';
}

function* namedValues(manifest: FilterManifest): Generator<unknown> {
  const metadata = asObject(manifest.metadata);
  const reflection = asObject(manifest.reflection);
  yield asObject(manifest.game).script;
  yield reflection.environmentDiffuseFile;
  yield reflection.environmentSpecularFile;
  for (const pass of asList(asObject(manifest.chain).passes).map(asObject)) {
    yield pass.shaderFile;
    yield pass.vertexShaderFile;
  }
  // These members hold either a file name or the whole shader text.
  const { vertex, fragment, fragment300 } = asObject(manifest.shaders);
  yield* [vertex, fragment, fragment300].filter((text) => shaderFileName.test(stringOr(text)));
  yield manifest.preview;
  yield asObject(metadata.faceMask).textureFile;
  yield asObject(metadata.faceMask).fragmentShaderFile;
  yield asObject(metadata.handSurface).textureFile;
  yield asObject(metadata.backgroundSegmentation).backgroundImage;
  yield asObject(metadata.backgroundSegmentation).lutAsset;
  yield asObject(metadata.liveFacePatches).modelAsset;
  yield asObject(metadata.liveFacePatches).colorLutAsset;
  yield asObject(manifest.lut).texture;
  for (const layer of asList(manifest.layers)) yield asObject(layer).texture;
  for (const parameter of asList(manifest.parameters).map(asObject)) {
    yield parameter.texture;
    yield parameter.file;
  }
}

/** Whether the set names the path, with or without its "assets/". */
export function isReferencedPath(referenced: ReadonlySet<string>, path: string): boolean {
  return (
    referenced.has(path) ||
    referenced.has(`assets/${path}`) ||
    referenced.has(withoutAssetsFolder(path))
  );
}

/** Starts of the paths that belong to a declared sequence, each in both spellings. */
export function sequenceFolderPrefixes(manifest: FilterManifest): Set<string> {
  const prefixes = new Set<string>();
  for (const [, entry] of listAssetEntries(manifest)) {
    const folder = withoutAssetsFolder(stringOr(entry.folder)).replace(/\/+$/, '');
    if (folder === '' || folder === 'assets') continue;
    prefixes.add(`assets/${folder}/`).add(`${folder}/`);
  }
  return prefixes;
}

export function isInFolders(prefixes: ReadonlySet<string>, path: string): boolean {
  for (const folder of foldersOf(path)) if (prefixes.has(folder)) return true;
  return false;
}
