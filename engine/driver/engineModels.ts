import type { EngineModelSlot } from '../../bridge/engine/kelvraNative';
import type { FaceMeshQuality, PreviewModelSet } from '../previewSource';

export type EngineModelName = keyof typeof engineModelSlots;
/** Reads the model file of the given name. */
export type FetchModel = (name: string) => Promise<Uint8Array>;

/** The tracking models in the order in which they load. */
export const engineModelSlots = {
  kelvra_face_locate: 1,
  kelvra_face_mesh: 2,
  kelvra_face_expression: 3,
  kelvra_face_matte: 4,
  kelvra_hair_matte: 5,
} as const satisfies Record<string, EngineModelSlot>;

export const engineModelNames = Object.keys(engineModelSlots) as readonly EngineModelName[];
export const hairModelSlot = engineModelSlots.kelvra_hair_matte;
export const hairModels = {
  landscape: 'kelvra_hair_matte',
  portrait: 'kelvra_hair_matte_portrait',
} as const;

const tovrikModels: ReadonlySet<string> = new Set([
  'kelvra_face_locate',
  'kelvra_face_mesh',
  'kelvra_face_matte',
]);

/** The file behind a slot's name. The mesh quality only counts where the set has no mesh of its own. */
export function resolveModelName(
  name: string,
  modelSet: PreviewModelSet,
  meshQuality: FaceMeshQuality,
): string {
  if (modelSet === 'tovrik-new' && tovrikModels.has(name)) return `${name}_new`;
  return name === 'kelvra_face_mesh' && meshQuality === 'full' ? `${name}_full` : name;
}

export async function fetchEngineModel(name: string): Promise<Uint8Array> {
  const response = await fetch(new URL(`models/kelvra/${name}.kmdl`, document.baseURI));
  if (!response.ok) throw new Error(`${name}: HTTP ${response.status}`);
  return new Uint8Array(await response.arrayBuffer());
}
