import type { Vec3 } from '../../base/json';
import type { FilterManifest } from '../filterManifest';
import { hasLightList, type LightRecord, listLights, updateLight } from './lighting';

export type LightRole = 'key' | 'fill';

export interface ShownLight {
  readonly intensity: number;
  readonly direction: Vec3;
}

/** With a list of lights, its first is the key light and its second, if any, the fill light. */
const lightOf = (manifest: FilterManifest, role: LightRole): LightRecord | undefined =>
  listLights(manifest)[role === 'key' ? 0 : 1];

export function readLight(manifest: FilterManifest, role: LightRole): ShownLight | undefined {
  const light = lightOf(manifest, role);
  if (!light) return undefined;
  const isOff = hasLightList(manifest) && !light.enabled;
  return { intensity: isOff ? 0 : light.intensity, direction: light.direction };
}

export function changeLight(
  manifest: FilterManifest,
  role: LightRole,
  patch: Partial<ShownLight>,
): FilterManifest {
  const light = lightOf(manifest, role);
  if (!light) return manifest;
  // A light that is switched off in the list would stay dark whatever its strength.
  const turnsOn = hasLightList(manifest) && !light.enabled && (patch.intensity ?? 0) > 0;
  return updateLight(manifest, light.id, { ...patch, ...(turnsOn && { enabled: true }) });
}
