/*
 * Lists the places where a manifest names a file, each with a label for display, and judges how
 * well such a reference fits a path in the package. The generator yields raw values, present or
 * not, and `manifestFileReferences` drops the blank ones and those that are no strings, so a yield
 * needs no check of its own. The folder flag has to be handed on to `matchPackagePath`, which
 * compares folders by prefix instead of by name.
 */
import { asList, asObject, stringOr } from '../../../base/json';
import { fileBaseName, withoutAssetsFolder } from '../../../base/paths';
import type { FilterManifest } from '../../filterManifest';
import { listAssetEntries } from '../../manifest/assetKeys';
import { manifestReferencedFiles } from '../../package/referencedFiles';

/** A file that the manifest names, and what for. */
export interface FileReference {
  readonly ref: string;
  readonly label: string;
  /** The reference names a folder of frames. */
  readonly folder?: boolean;
}

export function manifestFileReferences(manifest: FilterManifest): FileReference[] {
  // Trimming only decides whether a reference is blank; the text itself is passed on as the
  // manifest has it.
  return [...references(manifest)].flatMap(([ref, label, folder]) =>
    stringOr(ref).trim() === '' ? [] : [{ ref: ref as string, label, ...(folder && { folder }) }],
  );
}

/**
 * The order of the yields is the order of the final list. A file named in two places comes out
 * twice, once under each label.
 */
function* references(
  manifest: FilterManifest,
): Generator<[ref: unknown, label: string, folder?: boolean]> {
  const entries = listAssetEntries(manifest);
  // Entries are walked once for `file` and once for `folder`; whichever an entry lacks is dropped
  // later as blank.
  for (const [key, { file, type }] of entries) yield [file, `${key} · ${stringOr(type)}`];
  for (const [key, { folder }] of entries) yield [folder, `${key} · sequence`, true];
  yield [asObject(manifest.game).script, 'Game script'];
  for (const pass of asList(asObject(manifest.chain).passes).map(asObject)) {
    yield [pass.shaderFile, `Pass "${stringOr(pass.id)}" · fragment`];
    yield [pass.vertexShaderFile, `Pass "${stringOr(pass.id)}" · vertex`];
  }
  // A shader block holds file names or whole shaders; only the former count as referenced.
  const named = manifestReferencedFiles(manifest);
  const shaders = asObject(manifest.shaders);
  for (const stage of ['vertex', 'fragment', 'fragment300']) {
    if (named.has(stringOr(shaders[stage]))) yield [shaders[stage], `Shader · ${stage}`];
  }
  yield [manifest.preview, 'Store preview'];
  const { faceMask, handSurface, backgroundSegmentation, liveFacePatches } = asObject(
    manifest.metadata,
  );
  yield [asObject(faceMask).textureFile, 'Face mask · texture'];
  yield [asObject(faceMask).fragmentShaderFile, 'Face mask · shader'];
  yield [asObject(handSurface).textureFile, 'Hand surface · texture'];
  yield [asObject(backgroundSegmentation).backgroundImage, 'Background · image'];
  yield [asObject(backgroundSegmentation).lutAsset, 'Background · LUT'];
  yield [asObject(liveFacePatches).modelAsset, 'Live face patches · model'];
  yield [asObject(liveFacePatches).colorLutAsset, 'Live face patches · LUT'];
  yield [asObject(manifest.lut).texture, 'Legacy LUT'];
  for (const layer of asList(manifest.layers).map(asObject)) {
    yield [layer.texture, `Layer "${stringOr(layer.id)}"`];
  }
  const parameters = asList(manifest.parameters).map(asObject);
  for (const { texture } of parameters) yield [texture, 'Legacy parameter · texture'];
  for (const { file } of parameters) yield [file, 'Legacy parameter · file'];
}

/** A weak match agrees in the file name alone: the engine then searches the package for it. */
export function matchPackagePath(
  reference: string,
  path: string,
  isFolder = false,
): 'exact' | 'weak' | undefined {
  // Trailing slashes go first and one is added back for the comparison, so `frames/` covers
  // `assets/frames/01.png` but not `assets/frames2/01.png`.
  if (isFolder) {
    const folder = withoutAssetsFolder(reference).replace(/\/+$/, '');
    // As a prefix, `assets` would claim whatever lies in that folder.
    if (folder === '' || folder === 'assets') return undefined;
    const isInside = path.startsWith(`assets/${folder}/`) || path.startsWith(`${folder}/`);
    return isInside ? 'exact' : undefined;
  }
  // `glow.png` is exact for `glow.png` and `assets/glow.png`, but weak for `assets/fx/glow.png`.
  if (reference === path || `assets/${reference}` === path) return 'exact';
  const name = fileBaseName(reference);
  return name !== '' && name === fileBaseName(path) ? 'weak' : undefined;
}
