import { asList, asObject, isObject, type JsonObject, nonEmptyStringOr } from '../../base/json';
import type { ExportIssue } from '../exportIssue';
import type { FilterManifest } from '../filterManifest';
import { listAssetEntries } from '../manifest/assetKeys';
import { indexPackageFiles, type PackageFiles } from './packageFiles';

/** What the export rules look at: a built manifest and the files that ship with it. */
export interface ExportSubject {
  readonly manifest: FilterManifest;
  readonly metadata: JsonObject;
  readonly assets: JsonObject;
  readonly assetEntries: readonly (readonly [key: string, entry: JsonObject])[];
  /** Names of the shaders that the manifest carries in its own text. */
  readonly inlineShaders: ReadonlySet<string>;
  readonly files: PackageFiles;
  readonly reportFragileResolution: boolean;
}

export type ExportRule = (subject: ExportSubject) => Iterable<ExportIssue>;

export function exportSubject(
  manifest: FilterManifest,
  packagePaths: Iterable<string>,
  reportFragileResolution: boolean,
): ExportSubject {
  return {
    manifest,
    metadata: asObject(manifest.metadata),
    assets: asObject(manifest.assets),
    assetEntries: listAssetEntries(manifest),
    inlineShaders: new Set(Object.keys(asObject(manifest.shaders))),
    files: indexPackageFiles(packagePaths),
    reportFragileResolution,
  };
}

/** The objects of a list with their places in it; anything else in the list is passed over. */
export function indexedObjects(list: unknown): (readonly [index: number, item: JsonObject])[] {
  return asList(list).flatMap((item, index) => (isObject(item) ? [[index, item] as const] : []));
}

/** How messages name a layer or pass. */
export function itemLabel(item: JsonObject, index: number): string {
  return nonEmptyStringOr(item.id, `#${index}`);
}
