/*
 * Sums up a GLB in counts of meshes, shapes, triangles and so on, together with the spring chains
 * found in it. The file is split into chunks once, and the counts are taken from the parsed
 * document without reading vertex data. Damaged input doesn't throw: entries of the wrong kind
 * count as little or nothing, and a file that can't be split gives the empty result with an error
 * text.
 */
import { asList, asObject, finiteOr } from '../base/json';
import { type GltfDocument, type GltfPrimitive, readUint32 } from './glbJson';
import {
  type GlbContents,
  listOf,
  morphTargetCount,
  morphTargetNames,
  objectsOf,
  parseGlbChunks,
  readGlbJson,
} from './readGltf';
import { type DetectedSpringChain, detectSpringChains, findSpringChains } from './springChains';
import { vrmExpressionGroups } from './vrmExpressions';

/** What the import dialogs and the size estimates show about a model. */
export interface ModelInspection {
  readonly isGlb: boolean;
  readonly isVrm: boolean;
  readonly morphCount: number;
  /**
   * Shapes with a name of their own; empty names and those starting with `morph_` are left out.
   */
  readonly namedMorphCount: number;
  readonly vrmExpressionCount: number;
  readonly animationCount: number;
  readonly meshCount: number;
  /**
   * Summed over primitives, so an accessor that two primitives share is counted twice.
   */
  readonly vertexCount: number;
  readonly triangleCount: number;
  readonly primitiveCount: number;
  readonly materialCount: number;
  readonly hasSpringBones: boolean;
  readonly springChains: number;
  readonly springChainNames: readonly string[];
  readonly springChainsDetected: readonly DetectedSpringChain[];
  /**
   * Null also for input that isn't a GLB at all, so check `isGlb` as well.
   */
  readonly springChainError: string | null;
}

const emptyInspection: ModelInspection = {
  isGlb: false,
  isVrm: false,
  morphCount: 0,
  namedMorphCount: 0,
  vrmExpressionCount: 0,
  animationCount: 0,
  meshCount: 0,
  vertexCount: 0,
  triangleCount: 0,
  primitiveCount: 0,
  materialCount: 0,
  hasSpringBones: false,
  springChains: 0,
  springChainNames: [],
  springChainsDetected: [],
  springChainError: null,
};

/** Triangles from the number of indices, by primitive mode; points and lines have none. */
const triangleCounts: Readonly<Record<number, (indices: number) => number>> = {
  // Separate triangles: 7 indices give 2, and the spare one is ignored.
  4: (indices) => Math.floor(indices / 3),
  // In a strip or a fan, each index after the first two adds a triangle: 5 give 3. The floor of 0
  // is for fewer than two.
  5: (indices) => Math.max(0, indices - 2),
  6: (indices) => Math.max(0, indices - 2),
};

/**
 * 0 for a missing index as well as for one that leads to no accessor, so sums never become NaN.
 */
function accessorCount(json: GltfDocument, index: number | undefined): number {
  return index === undefined ? 0 : finiteOr(listOf(json.accessors)[index]?.count, 0);
}

function countTriangles(json: GltfDocument, primitive: GltfPrimitive): number {
  // Without indices the vertices are drawn in their own order, so the number of positions takes
  // their place.
  const indices = accessorCount(json, primitive.indices ?? primitive.attributes?.POSITION);
  return triangleCounts[primitive.mode ?? 4]?.(indices) ?? 0;
}

/** Empty for anything but a GLB; a broken one keeps the reader's complaint. */
export function inspectGlbModel(bytes: Uint8Array): ModelInspection {
  try {
    const glb = parseGlbChunks(bytes);
    return glb ? inspect(glb, bytes) : emptyInspection;
  } catch {
    // The splitter's exception is dropped, and the file is read again by the reader that returns
    // its complaint as text.
    return { ...emptyInspection, springChainError: readGlbJson(bytes, 'glb').error };
  }
}

function inspect({ json: document, chunks }: GlbContents, bytes: Uint8Array): ModelInspection {
  // The parsed JSON can be any value, even null; from here on it is treated as an object.
  const json: GltfDocument = asObject(document);
  const meshes = objectsOf(json.meshes);
  const primitives = meshes.flatMap((mesh) => objectsOf(mesh.primitives));
  const total = (count: (primitive: GltfPrimitive) => number) =>
    primitives.reduce((sum, primitive) => sum + count(primitive), 0);

  let morphCount = 0;
  let namedMorphCount = 0;
  for (const mesh of meshes) {
    const slots = morphTargetCount(mesh);
    morphCount += slots;
    // There may be more names than shapes; the surplus must not be counted.
    const names = morphTargetNames(mesh).slice(0, slots);
    namedMorphCount += names.filter((name) => name && !name.startsWith('morph_')).length;
  }
  const vrmExpressionCount = vrmExpressionGroups(json).length;
  // Reading the text once is most of the cost; only a cut-off file needs the other reader's verdict.
  const isWhole = chunks[0]!.data.length === readUint32(bytes, 12);
  // `isWhole` compares the bytes present in the first chunk with the length that the header claims
  // at byte 12. If they agree, the parsed document is reused; otherwise the bytes are read anew.
  const springs = isWhole ? findSpringChains(document) : detectSpringChains(bytes, 'glb');
  return {
    isGlb: true,
    isVrm: vrmExpressionCount > 0,
    morphCount,
    namedMorphCount,
    vrmExpressionCount,
    animationCount: asList(json.animations).length,
    meshCount: meshes.length,
    vertexCount: total((primitive) => accessorCount(json, primitive.attributes?.POSITION)),
    triangleCount: total((primitive) => countTriangles(json, primitive)),
    primitiveCount: primitives.length,
    materialCount: asList(json.materials).length,
    hasSpringBones: springs.chains.length > 0,
    springChains: springs.chains.length,
    springChainNames: springs.chains.map(({ name }) => name),
    springChainsDetected: springs.chains,
    springChainError: springs.error,
  };
}
