/*
 * Collects the files of one catalogue entry as bytes, keyed by their path within the package. The
 * bundler's tables map each shipped path to a function that gives its URL, so nothing is fetched
 * until a package is asked for.
 */
import { isObject } from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import { readBundledBytes } from './readBundledBytes';
import type { TemplateEntry } from './templateCatalogue';

/** What the package import takes. */
export interface TemplatePackage {
  readonly manifest: FilterManifest;
  /** Path within the package to bytes. */
  readonly assets: ReadonlyMap<string, Uint8Array>;
}

type FileLoaders = Readonly<Record<string, () => Promise<string>>>;

export const templateFiles: FileLoaders = import.meta.glob<string>(
  '/templates/*/{assets,scripts,shaders}/**',
  { import: 'default', query: '?url' },
);
export const fixtureFiles: FileLoaders = import.meta.glob<string>(
  '/scripts/fixtures/*/{assets,scripts,shaders}/**',
  { import: 'default', query: '?url' },
);

/** Reads all files of a built-in package. The manifest is the caller's own to change. */
export async function loadTemplateFiles(entry: TemplateEntry): Promise<TemplatePackage> {
  const { id, path, source, manifest } = entry;
  if (!isObject(manifest)) throw new Error(`${id} has no manifest in this build`);
  // The closing slash keeps a folder such as cat from matching the files of cat_ears.
  const prefix = `/${path}/`;
  const files = source === 'template' ? templateFiles : fixtureFiles;
  const keys = Object.keys(files).filter((key) => key.startsWith(prefix));
  // A package without files is fine as long as its manifest lists no assets.
  if (keys.length === 0 && Object.keys(manifest.assets ?? {}).length > 0) {
    throw new Error(`no files were bundled for ${path}`);
  }
  // Results keep the order of the keys, which pairs them up below; one failed read fails the whole
  // package.
  const contents = await Promise.all(
    keys.map(async (key) => readBundledBytes(await files[key]!())),
  );
  return {
    manifest: structuredClone(manifest),
    assets: new Map(contents.map((bytes, i) => [keys[i]!.slice(prefix.length), bytes])),
  };
}
