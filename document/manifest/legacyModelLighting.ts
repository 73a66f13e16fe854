import type { FilterManifest } from '../filterManifest';
import { listAssetEntries } from './assetKeys';
import { merge, mergeAtPointer } from './pointer';

/** Lighting that older manifests kept on each model, with the values that say nothing. */
const neutralValues = {
  ambient: 0.6,
  diffuse: 0.4,
  lightDirection: undefined,
  fillLight: undefined,
  fillLightDirection: undefined,
  toneMapping: undefined,
} as const;

export const legacyModelLightingKeys = Object.keys(neutralValues) as (keyof typeof neutralValues)[];

/** Keys of the models that still carry lighting of their own. */
export function modelsWithLegacyLighting(manifest: FilterManifest): string[] {
  return listAssetEntries(manifest)
    .filter(([, entry]) => entry.type === 'model3d')
    .filter(([, entry]) => legacyModelLightingKeys.some((name) => Object.hasOwn(entry, name)))
    .map(([key]) => key);
}

/** Hands the models over to the scene's lights; values that an author chose may stay. */
export function stripLegacyModelLighting(
  manifest: FilterManifest,
  keepAuthored: boolean,
): FilterManifest {
  const stripped = modelsWithLegacyLighting(manifest).flatMap((key) => {
    const entry = manifest.assets?.[key] ?? {};
    const stale = legacyModelLightingKeys.filter(
      (name) =>
        Object.hasOwn(entry, name) && (!keepAuthored || entry[name] === neutralValues[name]),
    );
    const removal = Object.fromEntries(stale.map((name) => [name, undefined]));
    return stale.length > 0 ? [[key, merge(entry, removal)]] : [];
  });
  return stripped.length > 0
    ? mergeAtPointer(manifest, '/assets', Object.fromEntries(stripped))
    : manifest;
}
