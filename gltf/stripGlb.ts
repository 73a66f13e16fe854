import { isObject } from '../base/json';
import type { GltfAnimation, GltfDocument, GltfMesh } from './glbJson';
import { listOf, morphTargetCount, objectsOf, openGlb } from './readGltf';
import { writeGlb } from './writeGlb';

/** The model without its clips; the very input when it has none. */
export function stripGlbAnimations(bytes: Uint8Array): Uint8Array {
  const glb = openGlb(bytes);
  if (!glb || listOf(glb.json.animations).length === 0) return bytes;
  return writeGlb({ ...glb.json, animations: undefined }, glb.chunks, glb.version);
}

/** The model without its morph targets; the very input when it has none. */
export function stripGlbMorphTargets(bytes: Uint8Array): Uint8Array {
  const glb = openGlb(bytes);
  if (!glb || !listOf(glb.json.meshes).some((mesh) => morphTargetCount(mesh) > 0)) return bytes;
  return writeGlb(withoutMorphTargets(glb.json), glb.chunks, glb.version);
}

/** Weights must go with their targets: loaders refuse a node that weighs targets its mesh lacks. */
function withoutMorphTargets(json: GltfDocument): GltfDocument {
  const animations = listOf(json.animations)
    .map(withoutWeightChannels)
    .filter((clip) => listOf(clip?.channels).length > 0);
  return {
    ...json,
    meshes: listOf(json.meshes).map(withoutTargets),
    nodes: json.nodes && listOf(json.nodes).map((node) => ({ ...node, weights: undefined })),
    animations: animations.length > 0 ? animations : undefined,
  };
}

const withoutTargets = (mesh: GltfMesh): GltfMesh => ({
  ...mesh,
  weights: undefined,
  extras: isObject(mesh?.extras) ? { ...mesh.extras, targetNames: undefined } : mesh?.extras,
  primitives: listOf(mesh?.primitives).map((primitive) => ({ ...primitive, targets: undefined })),
});

/** Also lets go of the samplers that only these channels used, so that their data can go, too. */
function withoutWeightChannels(clip: GltfAnimation): GltfAnimation {
  const channels = objectsOf(clip?.channels);
  const kept = channels.filter((channel) => channel.target?.path !== 'weights');
  if (kept.length === channels.length) return clip;
  const used = [...new Set(kept.map((channel) => channel.sampler))];
  return {
    ...clip,
    samplers: used.map((sampler) => listOf(clip.samplers)[sampler ?? -1] ?? {}),
    channels: kept.map((channel) => ({ ...channel, sampler: used.indexOf(channel.sampler) })),
  };
}
