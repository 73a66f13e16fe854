import type { ProjectAsset } from '../../../../document/projectRecord';
import {
  type ClipLength,
  listClipLengths,
  listMaterialNames,
  listMorphTargetNames,
  type NameList,
} from '../../../../gltf/readGltf';
import { listSkinJoints, type SkinJoints } from '../../../../gltf/skinJoints';

export interface ModelReadings {
  readonly morphs: NameList;
  readonly materials: NameList;
  readonly rig: SkinJoints;
  readonly clips: readonly ClipLength[];
}

const nothing: ModelReadings = {
  morphs: { value: [], error: null },
  materials: { value: [], error: null },
  rig: { bones: [], error: null, hasSkins: false },
  clips: [],
};

/** A model's bytes never change, and several panels ask about the same one. */
const readings = new WeakMap<Uint8Array, ModelReadings>();

/** What the panels need to know of a model's file. */
export function readModel(asset: ProjectAsset | undefined): ModelReadings {
  if (asset?.type !== 'model' || !asset.data) return nothing;
  const known = readings.get(asset.data);
  if (known) return known;
  const reading = {
    morphs: listMorphTargetNames(asset.data),
    materials: listMaterialNames(asset.data),
    rig: listSkinJoints(asset.data, 'glb'),
    clips: listClipLengths(asset.data),
  };
  readings.set(asset.data, reading);
  return reading;
}

/** What could not be read, a line for each reading. */
export function readingErrors({ morphs, materials, rig }: ModelReadings): string {
  const errors = { Blendshapes: morphs.error, Materials: materials.error, Rig: rig.error };
  return Object.entries(errors)
    .flatMap(([reading, error]) => (error ? [`${reading}: ${error}`] : []))
    .join('\n');
}
