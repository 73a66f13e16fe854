/*
 * Lists the names of clips, materials and shapes in a model's file, parsing it once per kind of
 * name and remembering the result.
 */
import type { ProjectAsset } from '../../document/projectRecord';
import {
  listAnimationNames,
  listMaterialNames,
  listMorphTargetNames,
  type NameList,
} from '../../gltf/readGltf';

type NameReader = (asset: ProjectAsset | undefined) => NameList;

/**
 * One shared object, so callers without a model get the same reference each time.
 */
const noNames: NameList = { value: [], error: null };

/** Reads a model's file once for as long as its bytes are the same. */
function remembering(list: (bytes: Uint8Array) => NameList): NameReader {
  // Keyed by the byte array itself: replaced bytes are read anew, and the weak key lets an old
  // list go along with its bytes.
  const known = new WeakMap<Uint8Array, NameList>();
  return (asset) => {
    if (asset?.type !== 'model' || !asset.data) return noNames;
    const names = known.get(asset.data) ?? list(asset.data);
    known.set(asset.data, names);
    return names;
  };
}

/**
 * Each reader has its own map, as the same bytes give a different list for each.
 */
export const clipNamesOf = remembering(listAnimationNames);
export const materialNamesOf = remembering(listMaterialNames);
export const shapeNamesOf = remembering(listMorphTargetNames);
