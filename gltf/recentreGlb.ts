import type { GltfDocument, GltfNode } from './glbJson';
import {
  type Matrix4,
  multiplyMatrix4,
  nodeLocalMatrix,
  transformVector4,
  translationMatrix4,
} from './matrix4';
import { readFloats } from './modelData';
import { listOf, openGlb } from './readGltf';
import { shownNodes } from './shownNodes';
import { writeGlb } from './writeGlb';

const negligible = 1e-5;

/** An accessor's points, or none when they are not plain floats or lie outside the GLB's own data. */
export const readVec3Positions = (json: GltfDocument, binary: Uint8Array, accessor: number) =>
  readFloats({ json, buffers: [binary] }, accessor, 'VEC3');

/** Moves the model so that the mean of its vertices is the origin. */
export function recentreGlb(bytes: Uint8Array): Uint8Array {
  const glb = openGlb(bytes);
  const binary = glb?.chunks[1]?.data;
  if (!glb || !binary) return bytes;
  const sceneIndex = glb.json.scene ?? 0;
  const roots = listOf(glb.json.scenes)[sceneIndex]?.nodes;
  if (!Array.isArray(roots)) return bytes;
  const centre = meanVertex(glb.json, binary, roots);
  if (!centre || centre.every((value) => Math.abs(value) < negligible)) return bytes;

  const shift = translationMatrix4(centre.map((value) => -value));
  const json = isAnyAnimated(glb.json, roots)
    ? wrapRoots(glb.json, sceneIndex, shift)
    : moveRoots(glb.json, roots, shift);
  return writeGlb(json, glb.chunks, glb.version);
}

/** A mesh counts once for each node that shows it. */
function meanVertex(
  json: GltfDocument,
  binary: Uint8Array,
  roots: readonly number[],
): number[] | undefined {
  const sums = new Map<number, readonly number[]>();
  let total = [0, 0, 0, 0];
  for (const { node, world } of shownNodes(json, roots)) {
    for (const primitive of listOf(listOf(json.meshes)[node.mesh ?? -1]?.primitives)) {
      const accessor = primitive?.attributes?.POSITION;
      if (accessor === undefined) continue;
      const sum = sums.get(accessor) ?? sumPositions(readVec3Positions(json, binary, accessor));
      sums.set(accessor, sum);
      const moved = transformVector4(world, sum);
      total = total.map((value, axis) => value + moved[axis]!);
    }
  }
  const count = total[3]!;
  const mean = total.slice(0, 3).map((value) => value / count);
  return count > 0 && mean.every(Number.isFinite) ? mean : undefined;
}

/** The sum of all points, and their number: transforming it once equals transforming each point. */
function sumPositions(positions: ArrayLike<number> = []): readonly number[] {
  const sum = [0, 0, 0, positions.length / 3];
  for (let i = 0; i < positions.length; i++) sum[i % 3]! += positions[i]!;
  return sum;
}

const isAnyAnimated = (json: GltfDocument, nodes: readonly number[]) =>
  listOf(json.animations).some((clip) =>
    listOf(clip?.channels).some((channel) => nodes.includes(channel?.target?.node ?? -1)),
  );

function moveRoots(json: GltfDocument, roots: readonly number[], shift: Matrix4): GltfDocument {
  const nodes = [...listOf(json.nodes)];
  for (const root of new Set(roots)) {
    const node = nodes[root];
    if (!node) continue;
    const { translation, rotation, scale, ...rest } = node;
    nodes[root] = { ...rest, matrix: multiplyMatrix4(shift, nodeLocalMatrix(node)) };
  }
  return { ...json, nodes };
}

/** Clips set their nodes' place anew in every frame, so an animated root is moved from above. */
function wrapRoots(json: GltfDocument, sceneIndex: number, shift: Matrix4): GltfDocument {
  const nodes = listOf(json.nodes);
  const scenes = [...listOf(json.scenes)];
  const scene = scenes[sceneIndex]!;
  const wrapper: GltfNode = { children: scene.nodes, translation: shift.slice(12, 15) };
  scenes[sceneIndex] = { ...scene, nodes: [nodes.length] };
  return { ...json, nodes: [...nodes, wrapper], scenes };
}
