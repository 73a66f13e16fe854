import { Group } from 'three';
import { refuseOutsideFiles } from '../../gltf/outsideFiles';
import { readGltfJson } from '../../gltf/readGltf';
import { loadModel } from '../../scene/rig/loadModel';
import { bakeSceneTransforms } from './bakeSceneTransforms';

/** A group that holds the model, each mesh of it with its placement in its vertices. */
export async function loadAsset(bytes: Uint8Array): Promise<Group> {
  refuseOutsideFiles(readGltfJson(bytes).value, 'images');
  const { scene } = await loadModel(bytes);
  bakeSceneTransforms(scene);
  return new Group().add(scene);
}
