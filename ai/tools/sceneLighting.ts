/*
 * Reads and changes the key light, fill light, ambient light and tone mapping as one Lighting
 * record, whichever way the manifest keeps its lights. Without a list of lights a change goes
 * straight to the stored settings. With a list, ambient light and tone mapping still go there,
 * while key and fill are changed in the list, each step working on the manifest the last one
 * returned.
 */
import type { FilterManifest } from '../../document/filterManifest';
import { changeLight, readLight, type ShownLight } from '../../document/manifest/keyAndFill';
import {
  addLight,
  hasLightList,
  type Lighting,
  listLights,
  readLighting,
  updateLighting,
} from '../../document/manifest/lighting';

/** The light that falls on the models, be the lights a list or not. */
export function readSceneLighting(manifest: FilterManifest): Lighting {
  const stored = readLighting(manifest);
  const key = readLight(manifest, 'key');
  const fill = readLight(manifest, 'fill');
  // A light that is not there reads as intensity 0, with the stored direction in place of its own.
  return {
    ambientIntensity: stored.ambientIntensity,
    keyIntensity: key?.intensity ?? 0,
    keyDirection: key?.direction ?? stored.keyDirection,
    fillIntensity: fill?.intensity ?? 0,
    fillDirection: fill?.direction ?? stored.fillDirection,
    toneMapping: stored.toneMapping,
  };
}

/** Once a filter has a list of lights, only changes of the list itself can be seen. */
export function changeSceneLighting(
  manifest: FilterManifest,
  patch: Partial<Lighting>,
): FilterManifest {
  if (!hasLightList(manifest)) return updateLighting(manifest, patch);
  const { ambientIntensity, toneMapping } = patch;
  let edited = updateLighting(manifest, { ambientIntensity, toneMapping });
  const key = lightPatch(patch.keyIntensity, patch.keyDirection);
  const fill = lightPatch(patch.fillIntensity, patch.fillDirection);
  if (key) edited = changeLight(edited, 'key', key);
  if (!fill) return edited;
  // A list with a single light has no fill yet, so one is added before it is changed.
  return changeLight(listLights(edited).length > 1 ? edited : addLight(edited), 'fill', fill);
}

function lightPatch(
  intensity: number | undefined,
  direction: Lighting['keyDirection'] | undefined,
): Partial<ShownLight> | undefined {
  // Undefined means that the light is not touched, which also keeps a fill from being added
  // needlessly. An intensity of 0 is a real change and gives { intensity: 0 }.
  if (intensity === undefined && direction === undefined) return undefined;
  return { ...(intensity !== undefined && { intensity }), ...(direction && { direction }) };
}
