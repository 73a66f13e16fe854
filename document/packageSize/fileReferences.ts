import { type JsonObject, stringOr, textsIn } from '../../base/json';
import { fileBaseName, withoutAssetsFolder } from '../../base/paths';
import type { FilterManifest } from '../filterManifest';
import { listAssetEntries } from '../manifest/assetKeys';
import { isGame } from '../manifest/gameType';
import { layerBlocks } from '../manifest/layerBlocks';
import { mergeAtPointer } from '../manifest/pointer';
import { findEntryKeyByFileName } from '../manifest/projectFiles';
import { type FileReference, namedFiles } from '../package/referencedFiles';

/** Every file and folder of frames that the filter has a use for. */
export function manifestFileReferences(whole: FilterManifest): FileReference[] {
  const manifest = withoutIdleBackdrops(whole);
  const named = namesIn(manifest);
  const entries = listAssetEntries(manifest).filter(
    ([key, entry]) => !isPicture(entry) || namesOf(key, entry).some((name) => named.has(name)),
  );
  const references = [
    ...entries.map(([key, { file, type }]) => ({
      ref: stringOr(file),
      label: `${key} · ${stringOr(type)}`,
    })),
    ...entries.map(([key, { folder }]) => ({
      ref: stringOr(folder),
      label: `${key} · sequence`,
      folder: true,
    })),
  ].filter(({ ref }) => ref.trim() !== '');
  return [...references, ...namedFiles(manifest)];
}

/** The backdrop remembers a file for each of its modes, and shows at most one. */
function withoutIdleBackdrops(manifest: FilterManifest): FilterManifest {
  const mode = manifest.metadata?.backgroundSegmentation?.mode;
  if (mode === undefined) return manifest;
  return mergeAtPointer(manifest, layerBlocks.backgroundSegmentation.pointer, {
    ...(mode !== 'replace' && mode !== 'custom' && { backgroundImage: undefined }),
    ...(mode !== 'replaceSequence' && { backgroundSequence: undefined }),
  });
}

/** Models and sounds are there by themselves; a picture only where something names it. */
const isPicture = ({ type }: JsonObject) =>
  type === 'image' || type === 'texture' || type === 'sequence';

function namesOf(key: string, { file, folder }: JsonObject): string[] {
  const place = withoutAssetsFolder(stringOr(file) || stringOr(folder)).replace(/\/+$/, '');
  return [key, place, fileBaseName(place), `assets/${place}`, `assets/${place}/`];
}

/** All that could name a picture, be it as loosely as "sky". The script of a game names what it likes. */
function namesIn(manifest: FilterManifest): ReadonlySet<string | undefined> {
  const entries = listAssetEntries(manifest);
  if (isGame(manifest)) return new Set(entries.map(([key]) => key));
  const others = { ...manifest, assets: entries.map(([, entry]) => !isPicture(entry) && entry) };
  const texts = textsIn(others);
  return new Set([...texts, ...texts.map((text) => findEntryKeyByFileName(manifest.assets, text))]);
}

/** A weak match agrees in the file name alone: the engine then searches the package for it. */
export function matchPackagePath(
  reference: string,
  path: string,
  isFolder = false,
): 'exact' | 'weak' | undefined {
  if (isFolder) {
    const folder = withoutAssetsFolder(reference).replace(/\/+$/, '');
    if (folder === '' || folder === 'assets') return undefined;
    const isInside = path.startsWith(`assets/${folder}/`) || path.startsWith(`${folder}/`);
    return isInside ? 'exact' : undefined;
  }
  if (reference === path || `assets/${reference}` === path) return 'exact';
  const name = fileBaseName(reference);
  return name !== '' && name === fileBaseName(path) ? 'weak' : undefined;
}
