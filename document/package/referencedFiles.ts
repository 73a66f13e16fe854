import { asList, asObject, stringOr } from '../../base/json';
import { withoutAssetsFolder } from '../../base/paths';
import type { FilterManifest } from '../filterManifest';
import { listAssetEntries } from '../manifest/assetKeys';
import { isGame } from '../manifest/gameType';
import { layerBlockList } from '../manifest/layerBlocks';
import { getAtPointer } from '../manifest/pointer';
import { gameScriptPath } from '../rules/gameScript';
import { foldersOf } from './packagePath';

const shaderFileName = /^.*\.(frag|vert|glsl|fsh|vsh)$/i;

/** A file that the manifest names, and what for. */
export interface FileReference {
  readonly ref: string;
  readonly label: string;
  /** The reference names a folder of frames. */
  readonly folder?: boolean;
}

/** Files that the manifest names outside its `assets`. */
export function manifestReferencedFiles(manifest: FilterManifest): Set<string> {
  return new Set(namedFiles(manifest).map(({ ref }) => ref));
}

/** The same, each with what it is for. */
export function namedFiles(manifest: FilterManifest): FileReference[] {
  return [...namedValues(manifest)].flatMap(([ref, label]) =>
    stringOr(ref).trim() === '' ? [] : [{ ref: ref as string, label }],
  );
}

function* namedValues(manifest: FilterManifest): Generator<[ref: unknown, label: string]> {
  const { game, reflection, chain, shaders, preview, layers, parameters } = manifest;
  if (game || isGame(manifest)) yield [gameScriptPath(manifest), 'Game script'];
  yield [asObject(reflection).environmentDiffuseFile, 'The manifest'];
  yield [asObject(reflection).environmentSpecularFile, 'The manifest'];
  for (const pass of asList(asObject(chain).passes).map(asObject)) {
    yield [pass.shaderFile, `Pass "${stringOr(pass.id)}" · fragment`];
    yield [pass.vertexShaderFile, `Pass "${stringOr(pass.id)}" · vertex`];
  }
  for (const stage of ['vertex', 'fragment', 'fragment300']) {
    // These members hold either a file name or the whole shader text.
    const text = stringOr(asObject(shaders)[stage]);
    if (shaderFileName.test(text)) yield [text, `Shader · ${stage}`];
  }
  yield [preview, 'Store preview'];
  for (const { pointer, files } of layerBlockList) {
    const block = asObject(getAtPointer(manifest, pointer));
    for (const [member, label] of Object.entries(files)) yield [block[member], label];
  }
  for (const layer of asList(layers).map(asObject)) {
    yield [layer.texture, `Layer "${stringOr(layer.id)}"`];
  }
  for (const parameter of asList(parameters).map(asObject)) {
    yield [parameter.texture, 'Legacy parameter · texture'];
    yield [parameter.file, 'Legacy parameter · file'];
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
