import { asObject, ownMember, stringOr } from '../../base/json';
import { fileBaseName, fileStem, normaliseFilePath, withoutAssetsFolder } from '../../base/paths';
import type { FilterManifest } from '../filterManifest';
import { assetKindForFileName } from '../package/assetKind';
import type { ProjectAsset, ProjectAssetType } from '../projectRecord';
import { type AssetEntries, listAssetEntries } from './assetKeys';

/** A project asset, or a file name or path. */
export type AssetReference = string | ProjectAsset;

/** A project asset, or a file that is known by its path alone. */
type ProjectFile = ProjectAsset | { readonly path: string };

/**
 * The project's file behind a key of the manifest's assets. A clip of an opened package is put
 * together from the pictures in the folder that its entry names.
 */
export function findProjectFile(
  manifest: Pick<FilterManifest, 'assets'>,
  assets: readonly ProjectAsset[],
  assetKey: string,
): ProjectAsset | undefined {
  if (assetKey === '') return undefined;
  const { byKey, all, unkeyed } = indexOf(assets);
  const keyed = byKey.get(assetKey);
  if (keyed) return keyed;
  const entry = asObject(ownMember(manifest.assets, assetKey));
  const path = stringOr(entry.file) || stringOr(entry.folder) || assetKey;
  return (
    unkeyed.atPath(path) ??
    all.atPath(path) ??
    findPackagedSequence(assetKey, entry, assets) ??
    unkeyed.find(path) ??
    // Another entry's file, as the engine finds it too.
    all.named(path)
  );
}

/** The key of a file's entry in the manifest's assets. What the filter doesn't declare has none. */
export function findAssetEntryKey(
  entries: AssetEntries | undefined,
  { manifestKey }: ProjectAsset,
): string | undefined {
  return manifestKey !== undefined && ownMember(entries, manifestKey) !== undefined
    ? manifestKey
    : undefined;
}

/** The file at the very path that knows no entry yet. */
export const findUnkeyedFile = (assets: readonly ProjectAsset[], path: string) =>
  indexOf(assets).unkeyed.atPath(path);

/** The file that a path or name in the manifest means, such as a pass's `shaderFile`. */
export function findReferencedFile<File extends ProjectFile>(
  files: readonly File[],
  reference: string,
  kind?: ProjectAssetType,
): File | undefined {
  const { all } = indexOf(files);
  return all.find(reference, kind) ?? all.findInAnyCase(reference, kind);
}

/** The entry whose file or folder the path means. */
export function findEntryKeyByFileName(
  entries: AssetEntries | undefined,
  path: string,
): string | undefined {
  return path === '' ? undefined : entryLookup(asObject(entries) as AssetEntries).find(path)?.key;
}

interface EntryFile {
  readonly key: string;
  readonly path: string;
}

/** Entries are replaced, never changed, and each of a filter's many files asks for its own. */
const entryLookups = new WeakMap<AssetEntries, FileLookup<EntryFile>>();

function entryLookup(entries: AssetEntries): FileLookup<EntryFile> {
  const known = entryLookups.get(entries);
  if (known) return known;
  const files = listAssetEntries({ assets: entries }).flatMap(([key, { file, folder }]) =>
    [file, folder].flatMap((place) => (stringOr(place) ? [{ key, path: place as string }] : [])),
  );
  const lookup = new FileLookup(files);
  entryLookups.set(entries, lookup);
  return lookup;
}

export function entryKeyForReference(
  entries: AssetEntries | undefined,
  reference: AssetReference,
): string | undefined {
  return typeof reference === 'string'
    ? resolveAssetKey({ assets: entries }, reference)
    : findAssetEntryKey(entries, reference);
}

/** The asset key that a reference means: a key, a file or a sequence's folder. */
export function resolveAssetKey(
  { assets }: Pick<FilterManifest, 'assets'>,
  reference: string,
): string | undefined {
  return ownMember(assets, reference) === undefined
    ? findEntryKeyByFileName(assets, reference)
    : reference;
}

/** The clip that a reference means: a picture whose key is the clip's folder must not hide it. */
export function resolveSequenceKey(
  { assets }: Pick<FilterManifest, 'assets'>,
  reference: string,
): string | undefined {
  if (reference === '') return undefined;
  const clips = listAssetEntries({ assets }).filter(([, { type }]) => type === 'sequence');
  return resolveAssetKey({ assets: Object.fromEntries(clips) }, reference);
}

/** Whether two paths lead to the same place in the package. */
export function isSamePath(one: string, other: string): boolean {
  return placeOf(one) === placeOf(other);
}

/** Whether the path leads to the very place of the file. */
export function liesAt(file: ProjectFile, path: string): boolean {
  return projectPath(file) === placeOf(path);
}

/** Where a file lies, without "assets/". */
export function projectPath(file: ProjectFile): string {
  return placeOf('path' in file ? file.path : file.originalPath || file.name);
}

/** From the closest match to the loosest, so that logo.png never stands in for logo.glb. */
class FileLookup<File extends ProjectFile> {
  readonly #byPath = new Map<string, File>();
  readonly #byName = new Map<string, File>();
  readonly #byStem = new Map<string, File>();
  readonly #byLowerName = new Map<string, File>();

  constructor(files: readonly File[]) {
    // A file that was imported again takes the place of the older one, as in the package.
    const newest = new Map(files.map((file) => [projectPath(file), file]));
    for (const [path, file] of newest) {
      const stem = fileStem(path);
      addFirst(this.#byPath, path, file);
      addFirst(this.#byName, fileBaseName(path), file);
      addFirst(this.#byLowerName, fileBaseName(path).toLowerCase(), file);
      addFirst(this.#byStem, stem, file);
      addFirst(this.#byStem, `${kindOf(file)}:${stem}`, file);
    }
  }

  atPath(path: string): File | undefined {
    return this.#byPath.get(placeOf(path));
  }

  named(path: string): File | undefined {
    return this.#byName.get(fileBaseName(placeOf(path)));
  }

  find(reference: string, kind?: ProjectAssetType): File | undefined {
    const path = placeOf(reference);
    if (path === '') return undefined;
    const named = kindOfPath(path);
    const wanted = kind ? groupOf(kind) : named;
    const ifWanted = (file: File | undefined) =>
      file && (!kind || isOfKind(file, kind)) ? file : undefined;
    const stem = fileStem(path);
    return (
      ifWanted(this.#byPath.get(path)) ??
      ifWanted(this.#byName.get(fileBaseName(path))) ??
      (named && named !== wanted
        ? undefined
        : this.#byStem.get(wanted ? `${wanted}:${stem}` : stem))
    );
  }

  /** Files from other systems may come in with capitals that the reference lacks. */
  findInAnyCase(reference: string, kind?: ProjectAssetType): File | undefined {
    const name = fileBaseName(placeOf(reference)).toLowerCase();
    const file = this.#byLowerName.get(name);
    return file && (!kind || isOfKind(file, kind)) ? file : undefined;
  }
}

interface FileIndex<File extends ProjectFile> {
  readonly byKey: ReadonlyMap<string, File>;
  readonly all: FileLookup<File>;
  readonly unkeyed: FileLookup<File>;
  /** The bytes of the pictures in each folder, in the order of their names. */
  readonly picturesByFolder: ReadonlyMap<string, readonly Uint8Array[]>;
}

/** Lists of files are replaced, never changed, so an index holds for as long as its list. */
const indexes = new WeakMap<readonly ProjectFile[], FileIndex<ProjectFile>>();

function indexOf<File extends ProjectFile>(files: readonly File[]): FileIndex<File> {
  const known = indexes.get(files) as FileIndex<File> | undefined;
  if (known) return known;
  const byKey = new Map<string, File>();
  const keyOf = (file: File) => ('manifestKey' in file && file.manifestKey) || undefined;
  for (const file of files) {
    const key = keyOf(file);
    if (key) byKey.set(key, file);
  }
  const index = {
    byKey,
    all: new FileLookup(files),
    unkeyed: new FileLookup(files.filter((file) => !keyOf(file))),
    picturesByFolder: groupPictures(files),
  };
  indexes.set(files, index as unknown as FileIndex<ProjectFile>);
  return index;
}

function findPackagedSequence(
  manifestKey: string,
  entry: Readonly<Record<string, unknown>>,
  assets: readonly ProjectAsset[],
): ProjectAsset | undefined {
  const folder = placeOf(stringOr(entry.folder));
  const frames = folder ? indexOf(assets).picturesByFolder.get(folder) : undefined;
  if (!frames) return undefined;
  const { fps, loop } = entry as Pick<ProjectAsset, 'fps' | 'loop'>;
  return {
    id: `${folder}/`,
    type: 'sequence',
    name: folder,
    manifestKey,
    frames,
    fps,
    loop,
    metadata: {},
  };
}

function groupPictures(files: readonly ProjectFile[]): FileIndex<ProjectFile>['picturesByFolder'] {
  const pictures = files
    .flatMap((file) => {
      const path = projectPath(file);
      return 'data' in file && file.data && path.endsWith('.png') ? { path, data: file.data } : [];
    })
    .sort((one, other) => (one.path < other.path ? -1 : 1));
  const folders = new Map<string, Uint8Array[]>();
  for (const { path, data } of pictures) {
    const folder = path.slice(0, Math.max(0, path.lastIndexOf('/')));
    const others = folders.get(folder);
    if (others) others.push(data);
    else folders.set(folder, [data]);
  }
  return folders;
}

function placeOf(path: string): string {
  return (
    withoutAssetsFolder(normaliseFilePath(path))
      .replace(/\/+$/, '')
      // Clips carry their length in their name.
      .replace(/ \(\d+ frames\)$/, '')
  );
}

function kindOf(file: ProjectFile): string | undefined {
  const kind = kindOfPath(projectPath(file));
  return kind ?? ('type' in file ? groupOf(file.type) : undefined);
}

/** Some colour tables are pictures, so that either the name or the type may tell. */
function isOfKind(file: ProjectFile, kind: ProjectAssetType): boolean {
  return kindOf(file) === groupOf(kind) || ('type' in file && file.type === kind);
}

/** What the extension tells; a name without one may mean a file of any kind. */
function kindOfPath(path: string): string | undefined {
  return /\.\w+$/.test(path) ? groupOf(assetKindForFileName(path)) : undefined;
}

/** A clip, a texture and a plain image can stand for each other. */
function groupOf(kind: ProjectAssetType): string {
  return kind === 'texture' || kind === 'sequence' ? 'image' : kind;
}

function addFirst<Value>(map: Map<string, Value>, key: string, value: Value): void {
  if (!map.has(key)) map.set(key, value);
}
