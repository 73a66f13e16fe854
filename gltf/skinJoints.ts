import {
  fourCharacters,
  type GltfNode,
  type JsonReadResult,
  parseGlbJsonChunk,
  parseGltfJson,
} from './glbJson';

export interface SkinJoints {
  /** Joint names of all skins, each once, in the order first met. */
  readonly bones: readonly string[];
  readonly error: string | null;
  readonly hasSkins: boolean;
}

/** The bone name that rigs, chains and manifests use for a node. */
export function jointName(nodes: readonly GltfNode[], index: number): string {
  const name: unknown = nodes[index]?.name;
  return typeof name === 'string' && name !== '' ? name : `Joint_${index}`;
}

function readDocument(bytes: Uint8Array, extension: string): JsonReadResult {
  if (extension.toLowerCase() === 'gltf') return parseGltfJson(bytes);
  const glb = parseGlbJsonChunk(bytes);
  return glb.json || fourCharacters(bytes, 0) === 'glTF' ? glb : parseGltfJson(bytes);
}

export function listSkinJoints(bytes: Uint8Array, extension: string): SkinJoints {
  const { json, error } = readDocument(bytes, extension);
  if (!json) return { bones: [], error: error ?? 'Model could not be parsed.', hasSkins: false };
  const skins = Array.isArray(json.skins) ? json.skins : [];
  const nodes = Array.isArray(json.nodes) ? json.nodes : [];
  const bones = new Set<string>();
  for (const skin of skins) {
    for (const joint of Array.isArray(skin?.joints) ? skin.joints : []) {
      if (nodes[joint]) bones.add(jointName(nodes, joint));
    }
  }
  return { bones: [...bones], error: null, hasSkins: skins.length > 0 };
}

/** The model's joint names, or nothing when it has no skin or cannot be read. */
export function readRigBones(bytes: Uint8Array, extension: string): readonly string[] | undefined {
  const { bones } = listSkinJoints(bytes, extension);
  return bones.length > 0 ? bones : undefined;
}
