import {
  type AnimationClip,
  type Group,
  type Light,
  LoadingManager,
  type Mesh,
  type Object3D,
  type SkinnedMesh,
  Texture,
} from 'three';
import { type GLTF, GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { isOwnPart, refuseOutsideFiles } from '../../gltf/outsideFiles';
import { listAnimationNames, readGltfJson } from '../../gltf/readGltf';
import { jointName } from '../../gltf/skinJoints';

export interface NamedClip {
  /** As the model's file gives it; several may share one. */
  readonly name: string;
  readonly animation: AnimationClip;
}

export interface LoadedModel {
  readonly scene: Group;
  readonly clips: readonly NamedClip[];
}

const ownPartsOnly = new LoadingManager();
ownPartsOnly.setURLModifier((url) => {
  if (isOwnPart(url)) return url;
  throw new Error(`"${url}" is not part of the model.`);
});

export async function loadModel(bytes: Uint8Array): Promise<LoadedModel> {
  // Without a picture a model still shows, but not without its data.
  refuseOutsideFiles(readGltfJson(bytes).value, 'buffers');
  // The loader wants a buffer that holds the model alone; most do, and need no copy.
  const { buffer } = bytes.byteLength === bytes.buffer.byteLength ? bytes : bytes.slice();
  const gltf = await new GLTFLoader(ownPartsOnly).parseAsync(buffer as ArrayBuffer, '');
  if (!gltf.scene) throw new Error('It has no scene.');
  markJointNames(gltf);
  gatherBones(gltf.scene);
  switchLightsOff(gltf.scene);
  const names = listAnimationNames(bytes).value;
  const clips = gltf.animations.map((animation, i) => ({ name: names[i] ?? String(i), animation }));
  return { scene: gltf.scene, clips };
}

/** The loader changes names such as "Ear.L"; rigs and springs go by those of the file. */
function markJointNames({ parser, scene }: GLTF): void {
  scene.traverse((object) => {
    const index = parser.associations.get(object)?.nodes;
    if (index !== undefined) object.userData.jointName = jointName(parser.json.nodes, index);
  });
}

/** A filter has lights of its own. Other parts may hang on a light, so it stays, where no camera sees it. */
function switchLightsOff(scene: Group): void {
  scene.traverse((object) => {
    if ((object as Partial<Light>).isLight) object.layers.disableAll();
  });
}

/** Copying a model loses the bones that its scene leaves out, and drawing it then fails. */
function gatherBones(scene: Group): void {
  const roots = new Set<Object3D>();
  scene.traverse((object) => {
    for (const bone of (object as Partial<SkinnedMesh>).skeleton?.bones ?? []) {
      let root: Object3D = bone;
      while (root.parent) root = root.parent;
      roots.add(root);
    }
  });
  for (const root of roots) if (root !== scene) scene.add(root);
}

export const jointNameOf = (object: Object3D): string =>
  object.userData.jointName ?? (object.name || object.uuid);

/** Frees what the graphics card holds; copies of the model share it. */
export function disposeModel(scene: Object3D): void {
  scene.traverse((object) => {
    const { geometry, material } = object as Partial<Mesh>;
    geometry?.dispose();
    for (const each of material ? [material].flat() : []) {
      for (const value of Object.values(each)) if (value instanceof Texture) value.dispose();
      each.dispose();
    }
  });
}
