import { asObject, type JsonObject, nonEmptyStringOr, stringOr } from '../../base/json';
import { fileBaseName, fileStem } from '../../base/paths';
import type { FilterManifest } from '../../document/filterManifest';
import { findProjectFile } from '../../document/manifest/projectFiles';
import type { ProjectAsset } from '../../document/projectRecord';
import { authorTitle } from '../../document/stack/authorTitle';
import { humanizeId } from '../../document/stack/humanizeId';

/** A model goes by the name that its author gave it, else by its file's, or by a title made from what the manifest says. */
export function modelLabel(
  manifest: FilterManifest,
  key: string,
  assets: readonly ProjectAsset[],
): string {
  const given = authorTitle(manifest, `asset:${key}`);
  if (given) return given;
  const file = stringOr(asObject(asObject(manifest.assets)[key]).file);
  const asset = file === '' ? undefined : findProjectFile(manifest, assets, key);
  return asset?.name ?? humanizeId(fileStem(file || key));
}

export function passLabel(manifest: FilterManifest, pass: JsonObject, index: number): string {
  return (
    authorTitle(manifest, `pass:${stringOr(pass.id)}`) ||
    fileBaseName(stringOr(pass.shaderFile)) ||
    nonEmptyStringOr(pass.name, undefined) ||
    nonEmptyStringOr(pass.id, undefined) ||
    `Pass ${index + 1}`
  );
}

/** The 3D models in the manifest's order. */
export function modelEntries(manifest: FilterManifest): [key: string, entry: JsonObject][] {
  return Object.entries(asObject(manifest.assets))
    .map(([key, entry]): [string, JsonObject] => [key, asObject(entry)])
    .filter(([, { type }]) => type === 'model3d');
}
