import { asList, asObject, finiteOr, isObject } from '../base/json';
import { messageOf } from '../base/messageOf';
import {
  decodeJson,
  fourCharacters,
  type GltfDocument,
  type GltfMesh,
  type JsonReadResult,
  parseGlbJsonChunk,
  parseGltfJson,
  readUint32,
} from './glbJson';

/** "glTF" as a little-endian word. */
export const glbMagic = 0x46546c67;
/** "JSON" as a little-endian word. */
export const glbJsonChunkType = 0x4e4f534a;

const glbHeaderLength = 12;
const jsonDataOffset = 20;

export interface GlbChunk {
  readonly type: number;
  /** A view onto the input, never a copy. */
  readonly data: Uint8Array;
}

export interface GlbContents {
  readonly json: GltfDocument;
  /** In file order, the JSON chunk first. */
  readonly chunks: readonly GlbChunk[];
  readonly version: number;
}

export interface GltfReadResult {
  readonly value: GltfDocument | null;
  readonly error: string | null;
}

export interface NameList {
  readonly value: readonly string[];
  readonly error: string | null;
}

/** Reads a document of the given extension; used where the rig is looked for. */
export function readGlbJson(bytes: Uint8Array, extension: string): JsonReadResult {
  const isText =
    extension.toLowerCase() === 'gltf' ||
    bytes.length < jsonDataOffset ||
    fourCharacters(bytes, 0) !== 'glTF';
  return isText ? parseGltfJson(bytes) : parseGlbJsonChunk(bytes);
}

function decode(bytes: Uint8Array, complaint: string): JsonReadResult {
  try {
    return { json: decodeJson(bytes), error: null };
  } catch (error) {
    return { json: null, error: `${complaint}: ${messageOf(error)}` };
  }
}

/** Reads a GLB, or plain JSON text when the magic is missing. */
export function readGltfJson(bytes: Uint8Array): GltfReadResult {
  const { json, error } = readByMagic(bytes);
  return { value: json, error };
}

function readByMagic(bytes: Uint8Array): JsonReadResult {
  if (bytes.length < glbHeaderLength) {
    return { json: null, error: `File is ${bytes.length} bytes — too short to be a glTF or GLB.` };
  }
  if (readUint32(bytes, 0) !== glbMagic) {
    return decode(bytes, 'Not a GLB (no "glTF" magic) and not valid glTF JSON');
  }
  const following = Math.max(0, bytes.length - jsonDataOffset);
  const length = bytes.length < jsonDataOffset ? Number.NaN : readUint32(bytes, 12);
  if (!(length <= following)) {
    const claim = Number.isNaN(length) ? 'has no length' : `claims ${length} bytes`;
    const error = `GLB JSON chunk ${claim} but only ${following} follow the header — the file is truncated.`;
    return { json: null, error };
  }
  return decode(
    bytes.subarray(jsonDataOffset, jsonDataOffset + length),
    'GLB JSON chunk is not valid JSON',
  );
}

/** The parts of a GLB, or none when the bytes are no GLB. Throws only when its JSON does not parse. */
export function parseGlbChunks(bytes: Uint8Array): GlbContents | undefined {
  if (bytes.length < glbHeaderLength || readUint32(bytes, 0) !== glbMagic) return undefined;
  const chunks: GlbChunk[] = [];
  for (let offset = glbHeaderLength; offset + 8 <= bytes.length; ) {
    const length = readUint32(bytes, offset);
    const start = offset + 8;
    chunks.push({
      type: readUint32(bytes, offset + 4),
      data: bytes.subarray(start, start + length),
    });
    offset = start + length;
  }
  const first = chunks[0];
  if (first?.type !== glbJsonChunkType) return undefined;
  return { json: decodeJson(first.data), chunks, version: readUint32(bytes, 4) };
}

/** Whether a GLB holds fewer bytes than its header says, as after a broken download. */
export const isGlbCutShort = (bytes: Uint8Array) =>
  bytes.length >= glbHeaderLength &&
  readUint32(bytes, 0) === glbMagic &&
  readUint32(bytes, 8) > bytes.length;

/** As `parseGlbChunks`, but none for broken JSON, too: the tools hand such a file back as it came. */
export function openGlb(bytes: Uint8Array): GlbContents | undefined {
  try {
    const glb = parseGlbChunks(bytes);
    return isObject(glb?.json) ? glb : undefined;
  } catch {
    return undefined;
  }
}

/** A list from outside data, or an empty one. */
export const listOf = <Item>(value: readonly Item[] | undefined): readonly Item[] =>
  Array.isArray(value) ? value : [];

/** The same for a list of objects; whatever is none becomes an empty one. */
export const objectsOf = <Item extends object>(
  value: readonly Item[] | undefined,
): readonly Item[] => listOf(value).map((item) => asObject(item) as Item);

/** The largest number of morph targets that any primitive of the mesh has. */
export const morphTargetCount = (mesh: GltfMesh) =>
  listOf(mesh?.primitives).reduce(
    (most, primitive) => Math.max(most, listOf(primitive?.targets).length),
    0,
  );

/** The mesh's own names for its morph targets; empty where it gives none. */
export function morphTargetNames(mesh: GltfMesh): readonly string[] {
  const names = mesh?.extras?.targetNames;
  return Array.isArray(names) ? names.map((name) => (typeof name === 'string' ? name : '')) : [];
}

const textOr = (value: unknown, fallback: string) =>
  typeof value === 'string' && value !== '' ? value : fallback;

function listNames(
  bytes: Uint8Array,
  collect: (json: GltfDocument) => readonly string[],
): NameList {
  const { value, error } = readGltfJson(bytes);
  if (error !== null || !value) return { value: [], error };
  return { value: collect(value), error: null };
}

export const listMorphTargetNames = (bytes: Uint8Array): NameList =>
  listNames(bytes, (json) => {
    const names = new Set<string>();
    for (const mesh of listOf(json.meshes)) {
      const given = morphTargetNames(mesh);
      const slots = morphTargetCount(mesh);
      for (let slot = 0; slot < slots; slot++) names.add(given[slot] || `morph_${slot}`);
    }
    return [...names];
  });

/** One name for each clip, not made unique. */
export const listAnimationNames = (bytes: Uint8Array): NameList =>
  listNames(bytes, (json) =>
    listOf(json.animations).map((clip, index) => textOr(clip?.name, String(index))),
  );

export interface ClipLength {
  readonly name: string;
  /** In seconds. */
  readonly duration: number;
}

/** The clips of a model with how long they play; none when it can't be read. */
export function listClipLengths(bytes: Uint8Array): readonly ClipLength[] {
  const json = readGltfJson(bytes).value;
  const accessors = objectsOf(json?.accessors);
  const animations = objectsOf(json?.animations);
  return listAnimationNames(bytes).value.map((name, index) => {
    const ends = objectsOf(animations[index]?.samplers).map(({ input }) =>
      finiteOr(asList(accessors[input ?? -1]?.max)[0], 0),
    );
    return { name, duration: Math.max(0, ...ends) };
  });
}

export const listMaterialNames = (bytes: Uint8Array): NameList =>
  listNames(bytes, (json) => [
    ...new Set(
      listOf(json.materials).map((material, index) => textOr(material?.name, `material_${index}`)),
    ),
  ]);
