import type { GltfDocument, GltfNode } from './glbJson';
import { identityMatrix4, type Matrix4, multiplyMatrix4, nodeLocalMatrix } from './matrix4';
import { listOf } from './readGltf';

export interface ShownNode {
  readonly index: number;
  readonly node: GltfNode;
  /** Where it stands in the scene. */
  readonly world: Matrix4;
}

/** The nodes that hang from these roots, the roots included. */
export function* shownNodes(
  { nodes }: GltfDocument,
  roots: readonly number[],
): Generator<ShownNode> {
  const visited = new Set<number>();
  const pending = roots.map((index) => ({ index, parent: identityMatrix4() }));
  for (let next = pending.pop(); next; next = pending.pop()) {
    const { index, parent } = next;
    const node = listOf(nodes)[index];
    // A broken file may list a node among its own descendants.
    if (!node || visited.has(index)) continue;
    visited.add(index);
    const world = multiplyMatrix4(parent, nodeLocalMatrix(node));
    for (const child of listOf(node.children)) pending.push({ index: child, parent: world });
    yield { index, node, world };
  }
}
