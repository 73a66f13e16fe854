/*
 * Reads and edits the scene's lighting, which a manifest holds either as a simple key and fill
 * light or as a list that outranks them. Reading replaces each missing or ill-typed value by a
 * default, so callers get complete records. Edits return a new manifest, and stay in the simple
 * form while it can express them; otherwise both lights are turned into a list. Each write of the
 * list also mirrors its first two lights into the simple form, so the order of the list matters.
 * Writing also strips neutral legacy lighting from the models.
 */
import {
  asList,
  asObject,
  booleanOr,
  finiteOr,
  nonEmptyStringOr,
  type Vec3,
  vec3Or,
} from '../../base/json';
import type { FilterManifest } from '../filterManifest';
import { stripLegacyModelLighting } from './legacyModelLighting';
import { deleteAtPointer, getAtPointer, mergeAtPointer, setAtPointer } from './pointer';

/** The simple form of the scene's lighting: even light, one key light and one fill light. */
export interface Lighting {
  readonly ambientIntensity: number;
  readonly keyIntensity: number;
  readonly keyDirection: Vec3;
  readonly fillIntensity: number;
  readonly fillDirection: Vec3;
  readonly toneMapping: ToneMapping;
}

export type ToneMapping = (typeof toneMappings)[number];
export const toneMappings = ['aces', 'none', 'reinhard'] as const;

/**
 * One light of the list with every value filled in; the id is what edits and removals look it up
 * by.
 */
export interface LightRecord {
  readonly id: string;
  readonly enabled: boolean;
  readonly direction: Vec3;
  readonly intensity: number;
  readonly distance: number;
  readonly color: Vec3;
  readonly temperatureK: number;
}

/**
 * Intensity 0 means that the fill is off unless a manifest says otherwise.
 */
export const lightingDefaults: Lighting = {
  ambientIntensity: 0.7,
  keyIntensity: 0.3,
  keyDirection: [0.3, 1, 0.5],
  fillIntensity: 0,
  fillDirection: [-0.6, 0.3, -0.6],
  toneMapping: 'aces',
};

/** The default fill comes from behind; one that is switched on should be seen. */
export const fillTurnOnDirection: Vec3 = [-0.6, 0.3, 0.6];

/**
 * Reading cuts a longer stored list to this length, and adding stops at it.
 */
export const maxLights = 8;

const lightDefaults: Omit<LightRecord, 'id'> = {
  enabled: true,
  direction: [0, 0, 1],
  intensity: 1,
  distance: 1,
  color: [1, 1, 1],
  temperatureK: 6500,
};

type LitFilter = Pick<FilterManifest, 'lighting'>;

/**
 * Each value falls back on its own, so one bad member doesn't cost the others.
 */
export function readLighting(manifest: LitFilter, defaults = lightingDefaults): Lighting {
  const lighting = asObject(manifest.lighting);
  const key = asObject(lighting.key);
  const fill = asObject(lighting.fill);
  return {
    ambientIntensity: finiteOr(lighting.ambientIntensity, defaults.ambientIntensity),
    keyIntensity: finiteOr(key.intensity, defaults.keyIntensity),
    keyDirection: vec3Or(key.direction, defaults.keyDirection),
    fillIntensity: finiteOr(fill.intensity, defaults.fillIntensity),
    fillDirection: vec3Or(fill.direction, defaults.fillDirection),
    toneMapping: toneMappings.find((known) => known === lighting.toneMapping) ?? 'aces',
  };
}

export function updateLighting(manifest: FilterManifest, patch: Partial<Lighting>): FilterManifest {
  const { ambientIntensity, toneMapping, keyIntensity, keyDirection } = patch;
  // Taken from the manifest as it came in, because the fill's direction depends on whether it was
  // lit before this edit.
  const current = readLighting(manifest);
  let edited = stripLegacyModelLighting(manifest, true);
  if (ambientIntensity !== undefined || toneMapping !== undefined) {
    edited = mergeAtPointer(edited, '/lighting', {
      ...(ambientIntensity !== undefined && { ambientIntensity }),
      ...(toneMapping !== undefined && { toneMapping }),
    });
  }
  // Both members are written even if one was given, so the stored key block is complete: an
  // intensity of 1 on an empty manifest also stores the direction [0.3, 1, 0.5]. An undefined
  // member counts as not given, which updateLight relies on.
  if (keyIntensity !== undefined || keyDirection !== undefined) {
    edited = mergeAtPointer(edited, '/lighting/key', {
      intensity: keyIntensity ?? current.keyIntensity,
      direction: keyDirection ?? current.keyDirection,
    });
  }
  if (patch.fillIntensity !== undefined || patch.fillDirection !== undefined) {
    const intensity = patch.fillIntensity ?? current.fillIntensity;
    const direction = patch.fillDirection ?? impliedFillDirection(manifest, current, intensity);
    // Without an implied direction the member is left out of the merge, so a stored one stays.
    edited = mergeAtPointer(edited, '/lighting/fill', {
      intensity,
      ...(direction && { direction }),
    });
  }
  return edited;
}

/** The direction a fill light needs beside its new intensity, where the author gave none. */
function impliedFillDirection(
  manifest: FilterManifest,
  current: Lighting,
  intensity: number,
): Vec3 | undefined {
  // A light that goes out needs no direction.
  if (intensity <= 0) return undefined;
  const stored = getAtPointer(manifest, '/lighting/fill/direction');
  const isTurnedOn = current.fillIntensity <= 0;
  // A fill that was already lit without a stored direction gets the one it was shown with, so that
  // turning it up from 1 to 2 doesn't move it.
  if (!isTurnedOn) return stored === undefined ? current.fillDirection : undefined;
  // Joining the numbers to text compares the arrays by value. A stored [-0.6, 0.3, -0.6] thus
  // counts as never aimed and is swapped for the turn-on direction, while [1, 0, 0] is kept.
  const isDefault = String(stored) === String(lightingDefaults.fillDirection);
  return stored === undefined || isDefault ? fillTurnOnDirection : undefined;
}

/** The filter's own list, which replaces the key and fill light of the simple form; mostly empty. */
export const readLightList = ({ lighting }: LitFilter): LightRecord[] =>
  asList(asObject(lighting).lights).map(readLight);

/**
 * An empty list counts as none, so the simple form applies again.
 */
export const hasLightList = (manifest: LitFilter) => readLightList(manifest).length > 0;

/** The lights that the author can edit. */
export function listLights(manifest: FilterManifest): LightRecord[] {
  const lights = readLightList(manifest);
  if (lights.length > 0) return lights.slice(0, maxLights);
  const lighting = readLighting(manifest);
  // Stands in for a list, key first and fill second, because writeLights and the key and fill
  // roles go by position. The simple form has no switch, so a fill of intensity 0 is shown as
  // disabled.
  return [
    {
      id: 'key',
      ...lightDefaults,
      direction: lighting.keyDirection,
      intensity: lighting.keyIntensity,
    },
    {
      id: 'fill',
      ...lightDefaults,
      enabled: lighting.fillIntensity > 0,
      direction: lighting.fillDirection,
      intensity: lighting.fillIntensity,
    },
  ];
}

export function updateLight(
  manifest: FilterManifest,
  id: string,
  patch: Partial<Omit<LightRecord, 'id'>>,
): FilterManifest {
  // Tests for the name and not the value: even an undefined "enabled" in the patch would force a
  // list. Callers must leave out what they don't change.
  const needsList = ['color', 'temperatureK', 'distance', 'enabled'].some((name) => name in patch);
  if (!hasLightList(manifest) && !needsList && (id === 'key' || id === 'fill')) {
    const { intensity, direction } = patch;
    return updateLighting(
      manifest,
      id === 'key'
        ? { keyIntensity: intensity, keyDirection: direction }
        : { fillIntensity: intensity, fillDirection: direction },
    );
  }
  const lights = listLights(manifest);
  if (!lights.some((light) => light.id === id)) return manifest;
  return writeLights(
    manifest,
    lights.map((light) => (light.id === id ? { ...light, ...patch } : light)),
  );
}

/**
 * Keeps ids apart when several lights are added within one millisecond.
 */
let addedLights = 0;

/**
 * Returns the same manifest once the limit is reached. On the simple form the key and fill light
 * are stored along with the new one, which makes a list of three.
 */
export function addLight(manifest: FilterManifest): FilterManifest {
  const lights = listLights(manifest);
  if (lights.length >= maxLights) return manifest;
  addedLights += 1;
  const id = `light-${Date.now().toString(36)}-${addedLights}`;
  return writeLights(manifest, [...lights, { id, ...lightDefaults, direction: [0.6, 0.4, 0.6] }]);
}

/** With the last light the list goes, and the key and fill light it mirrored take over. */
export function removeLight(manifest: FilterManifest, id: string): FilterManifest {
  const lights = listLights(manifest);
  const others = lights.filter((light) => light.id !== id);
  // Nothing was filtered out, so no light has this id.
  if (others.length === lights.length) return manifest;
  return others.length === 0
    ? deleteAtPointer(manifest, '/lighting/lights')
    : writeLights(manifest, others);
}

/** Stores the list, and mirrors its first two lights for readers of the simple form. */
function writeLights(manifest: FilterManifest, lights: readonly LightRecord[]): FilterManifest {
  // The fill is undefined when one light is left. Removing the first light moves the second up
  // into the key's place.
  const [key, fill] = lights;
  const stripped = stripLegacyModelLighting(manifest, true);
  let edited = setAtPointer(
    stripped,
    '/lighting/lights',
    lights.map(({ id, enabled, direction, intensity, distance, color, temperatureK }) => ({
      id,
      enabled,
      direction,
      intensity,
      distance,
      color,
      temperatureK,
    })),
  );
  if (key) {
    const { intensity, direction } = key;
    edited = mergeAtPointer(edited, '/lighting/key', { intensity, direction });
  }
  // A fill that is missing or off becomes intensity 0, since the simple form can't say "disabled".
  // Its direction isn't mirrored, so an older one may remain in the block.
  const mirrored = fill?.enabled
    ? { intensity: fill.intensity, direction: fill.direction }
    : { intensity: 0 };
  return mergeAtPointer(edited, '/lighting/fill', mirrored);
}

/**
 * An entry without an id is named by its position, such as light-1 for the second. The next write
 * stores that name, and from then on it no longer depends on the position.
 */
function readLight(stored: unknown, index: number): LightRecord {
  const light = asObject(stored);
  return {
    id: nonEmptyStringOr(light.id, `light-${index}`),
    enabled: booleanOr(light.enabled, lightDefaults.enabled),
    direction: vec3Or(light.direction, lightDefaults.direction),
    intensity: finiteOr(light.intensity, lightDefaults.intensity),
    distance: finiteOr(light.distance, lightDefaults.distance),
    color: vec3Or(light.color, lightDefaults.color),
    temperatureK: finiteOr(light.temperatureK, lightDefaults.temperatureK),
  };
}
