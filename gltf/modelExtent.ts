import { asList, finiteOr } from '../base/json';
import type { GltfDocument, GltfSkin } from './glbJson';
import { type Matrix4, multiplyMatrix4, transformVector4 } from './matrix4';
import { type ModelData, readFloats } from './modelData';
import { listOf, objectsOf } from './readGltf';
import { shownNodes } from './shownNodes';

/**
 * The longest side of the box around a model at rest, in its own unit; what a clip lets grow counts as
 * large as it gets. None when no vertex has a place, so that nothing can be seen of it.
 */
export function modelExtent(model: ModelData): number | undefined {
  const json = withGrownNodes(model);
  const roots = listOf(json.scenes)[json.scene ?? 0]?.nodes;
  const shown = [...shownNodes(json, listOf(roots))];
  const worlds = new Map(shown.map(({ index, world }) => [index, world]));
  const boxes = new Map<number, Box>();
  const whole = new Box();
  for (const { node, world } of shown) {
    const skin = objectsOf(json.skins)[finiteOr(node.skin, -1)];
    const place = (skin && skinPlace(model, skin, worlds)) ?? world;
    for (const { attributes } of objectsOf(objectsOf(json.meshes)[node.mesh ?? -1]?.primitives)) {
      const accessor = finiteOr(attributes?.POSITION, -1);
      const box = boxes.get(accessor) ?? boxOfPoints(model, accessor);
      boxes.set(accessor, box);
      for (const corner of box.corners()) whole.add(transformVector4(place, corner));
    }
  }
  return whole.isEmpty ? undefined : whole.longestSide;
}

function withGrownNodes(model: ModelData): GltfDocument {
  const { json } = model;
  const nodes = [...objectsOf(json.nodes)];
  for (const { channels, samplers } of objectsOf(json.animations)) {
    for (const { sampler, target } of objectsOf(channels)) {
      const index = target?.node ?? -1;
      const node = nodes[index];
      if (!node || target?.path !== 'scale') continue;
      const { output = -1, interpolation } = objectsOf(samplers)[sampler ?? -1] ?? {};
      const sizes = readFloats(model, output, 'VEC3') ?? new Float32Array();
      // Smooth curves have each of their points between two slopes.
      const [first, step] = interpolation === 'CUBICSPLINE' ? [3, 9] : [0, 3];
      const scale = [0, 1, 2].map((axis) => {
        let largest = Math.abs(finiteOr(asList(node.scale)[axis], 1));
        for (let at = first + axis; at < sizes.length; at += step) {
          const size = Math.abs(sizes[at]!);
          if (size > largest) largest = size;
        }
        return largest;
      });
      nodes[index] = { ...node, scale };
    }
  }
  return { ...json, nodes };
}

/** A skin ignores where its own node stands. At rest each joint puts it at the same place. */
function skinPlace(
  model: ModelData,
  { joints, inverseBindMatrices }: GltfSkin,
  worlds: ReadonlyMap<number, Matrix4>,
): Matrix4 | undefined {
  const joint = worlds.get(listOf(joints)[0] ?? -1);
  const inverse = readFloats(model, finiteOr(inverseBindMatrices, -1), 'MAT4');
  return joint && inverse?.length ? multiplyMatrix4(joint, [...inverse.subarray(0, 16)]) : joint;
}

class Box {
  private readonly min = [Infinity, Infinity, Infinity];
  private readonly max = [-Infinity, -Infinity, -Infinity];

  add(point: ArrayLike<number>, at = 0): void {
    for (let axis = 0; axis < 3; axis++) if (!Number.isFinite(point[at + axis])) return;
    for (let axis = 0; axis < 3; axis++) {
      const value = point[at + axis]!;
      if (value < this.min[axis]!) this.min[axis] = value;
      if (value > this.max[axis]!) this.max[axis] = value;
    }
  }

  get isEmpty(): boolean {
    return this.max[0]! < this.min[0]!;
  }

  get longestSide(): number {
    return Math.max(...this.max.map((value, axis) => value - this.min[axis]!));
  }

  /** As points of four numbers, for a matrix. */
  corners(): number[][] {
    if (this.isEmpty) return [];
    return Array.from({ length: 8 }, (_, corner) => [
      ...this.min.map((value, axis) => (corner & (1 << axis) ? this.max[axis]! : value)),
      1,
    ]);
  }
}

function boxOfPoints(model: ModelData, accessor: number): Box {
  const box = new Box();
  const points = readFloats(model, accessor, 'VEC3');
  for (let at = 0; at < (points?.length ?? 0); at += 3) box.add(points!, at);
  if (points) return box;
  // Points that are stored in another way; the file has to say where they end.
  const { min, max } = objectsOf(model.json.accessors)[accessor] ?? {};
  box.add(asList(min) as number[]);
  box.add(asList(max) as number[]);
  return box;
}
