/*
 * Describes the parts of glTF JSON that the program works with, and reads that JSON from a GLB or
 * from a plain text file. Both readers return a `JsonReadResult` instead of throwing on bad input,
 * and share `decodeJson` and `fail`. The GLB reader checks size, magic, chunk type and chunk
 * length in that order before it decodes anything. In the types, links between parts are plain
 * numbers: indices into the lists at the top of the document, except where noted.
 */
import { messageOf } from '../base/messageOf';

/** The members of a glTF document that this program reads. Files are outside input: all are optional. */
export interface GltfDocument {
  /**
   * Lets members that aren't listed here be read, as `unknown`, and survive a copy by spreading.
   */
  readonly [member: string]: unknown;
  readonly scene?: number;
  readonly scenes?: readonly { readonly nodes?: readonly number[] }[];
  readonly nodes?: readonly GltfNode[];
  readonly meshes?: readonly GltfMesh[];
  readonly skins?: readonly GltfSkin[];
  readonly accessors?: readonly GltfAccessor[];
  readonly bufferViews?: readonly GltfBufferView[];
  readonly animations?: readonly GltfAnimation[];
  readonly images?: readonly GltfImage[];
  readonly buffers?: readonly GltfBuffer[];
  readonly materials?: readonly { readonly [member: string]: unknown; readonly name?: string }[];
  readonly extensions?: Readonly<Record<string, unknown>>;
}

export interface GltfNode {
  readonly [member: string]: unknown;
  readonly name?: string;
  readonly mesh?: number;
  readonly children?: readonly number[];
  /**
   * glTF gives a node either a matrix or the three separate parts below.
   */
  readonly matrix?: readonly number[];
  readonly translation?: readonly number[];
  readonly rotation?: readonly number[];
  readonly scale?: readonly number[];
  readonly weights?: readonly number[];
}

export interface GltfSkin {
  readonly [member: string]: unknown;
  /**
   * Indices of nodes, whereas `inverseBindMatrices` is the index of an accessor.
   */
  readonly joints?: readonly number[];
  readonly inverseBindMatrices?: number;
}

export interface GltfMesh {
  readonly [member: string]: unknown;
  readonly primitives?: readonly GltfPrimitive[];
  readonly weights?: readonly number[];
  readonly extras?: { readonly [member: string]: unknown; readonly targetNames?: unknown };
}

export interface GltfPrimitive {
  readonly [member: string]: unknown;
  /**
   * Accessor index by attribute name, such as POSITION; morph targets have the same form.
   */
  readonly attributes?: Readonly<Record<string, number>>;
  readonly indices?: number;
  /**
   * 4, separate triangles, when left out.
   */
  readonly mode?: number;
  readonly targets?: readonly Readonly<Record<string, number>>[];
}

export interface GltfAccessor {
  readonly [member: string]: unknown;
  /**
   * An accessor may have no view; its elements are then zero, apart from those that `sparse`
   * replaces.
   */
  readonly bufferView?: number;
  readonly byteOffset?: number;
  readonly componentType?: number;
  readonly count?: number;
  readonly type?: string;
  readonly sparse?: {
    readonly count?: number;
    readonly indices?: GltfSlice;
    readonly values?: GltfSlice;
  };
}

/** Part of a buffer view, as sparse accessors name it. */
export interface GltfSlice {
  readonly [member: string]: unknown;
  readonly bufferView?: number;
  readonly byteOffset?: number;
  readonly componentType?: number;
}

export interface GltfBufferView {
  readonly [member: string]: unknown;
  readonly buffer?: number;
  readonly byteOffset?: number;
  readonly byteLength?: number;
  /**
   * Bytes from one element to the next; when left out, elements follow each other directly.
   */
  readonly byteStride?: number;
}

export interface GltfBuffer {
  readonly [member: string]: unknown;
  readonly byteLength?: number;
  /**
   * Left out on the first buffer of a GLB, whose bytes are in the binary chunk.
   */
  readonly uri?: string;
}

export interface GltfImage {
  readonly uri?: unknown;
  readonly [member: string]: unknown;
  /**
   * Set when the image lies in the buffer instead of behind a `uri`.
   */
  readonly bufferView?: number;
}

export interface GltfAnimation {
  readonly [member: string]: unknown;
  readonly name?: string;
  readonly channels?: readonly GltfChannel[];
  readonly samplers?: readonly GltfSampler[];
}

export interface GltfChannel {
  readonly [member: string]: unknown;
  /**
   * Index into the samplers of the same animation, not into a list of the document.
   */
  readonly sampler?: number;
  readonly target?: { readonly node?: number; readonly path?: string };
}

export interface GltfSampler {
  readonly [member: string]: unknown;
  /**
   * Accessor with the key times; `output` is the accessor with the values.
   */
  readonly input?: number;
  readonly output?: number;
}

/**
 * `error` decides whether reading worked: the text `null` is valid JSON and gives a null `json`
 * without an error.
 */
export interface JsonReadResult {
  readonly json: GltfDocument | null;
  readonly error: string | null;
}

/**
 * The 12 bytes of the file header, then the length (at 12) and type (at 16) of the first chunk.
 */
const headerLength = 20;

const fail = (error: string): JsonReadResult => ({ json: null, error });

/** Four bytes as characters, such as the "glTF" at the head of a GLB. */
export const fourCharacters = (bytes: Uint8Array, offset: number) =>
  String.fromCharCode(...bytes.subarray(offset, offset + 4));

/**
 * Little-endian, as GLB demands. The array may be a window on a larger buffer, hence its own
 * offset is passed on. Throws a RangeError when four bytes don't fit.
 */
export const readUint32 = (bytes: Uint8Array, offset: number) =>
  new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength).getUint32(offset, true);

/** Decodes UTF-8 and parses; throws the parser's error. */
export const decodeJson = (bytes: Uint8Array): GltfDocument =>
  JSON.parse(new TextDecoder().decode(bytes));

/** The document in the first chunk of a GLB; the binary part is never touched. */
export function parseGlbJsonChunk(bytes: Uint8Array): JsonReadResult {
  // Has to come first, since reading the length below would throw on a shorter file.
  if (bytes.length < headerLength) {
    return fail(`File is ${bytes.length} bytes — too short to be a GLB.`);
  }
  const magic = fourCharacters(bytes, 0);
  if (magic !== 'glTF') return fail(`Not a GLB: header magic is "${magic}", expected "glTF".`);
  const type = fourCharacters(bytes, 16);
  if (type !== 'JSON') return fail(`GLB first chunk is "${type}", expected "JSON".`);
  const length = readUint32(bytes, 12);
  // `subarray` would silently cut the chunk short and blame the JSON. A claim of 100 bytes needs a
  // file of at least 120.
  if (headerLength + length > bytes.length) {
    return fail(`GLB JSON chunk claims ${length} bytes but the file ends early — truncated.`);
  }
  try {
    return { json: decodeJson(bytes.subarray(headerLength, headerLength + length)), error: null };
  } catch (error) {
    console.warn('[GLTF Parser] Failed to parse GLB JSON chunk', error);
    return fail(`GLB JSON chunk is not valid JSON: ${messageOf(error)}`);
  }
}

export function parseGltfJson(bytes: Uint8Array): JsonReadResult {
  try {
    return { json: decodeJson(bytes), error: null };
  } catch (error) {
    console.warn('[GLTF Parser] Failed to parse GLTF JSON', error);
    return fail(`Not valid glTF JSON: ${messageOf(error)}`);
  }
}
