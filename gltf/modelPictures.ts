import { asObject, nonEmptyStringOr } from '../base/json';
import { fileBaseName } from '../base/paths';
import { type PictureFormat, pictureFormat } from '../base/pictureFormat';
import type { GltfBufferView, GltfDocument, GltfImage } from './glbJson';
import type { ModelData } from './modelData';
import { isOwnPart } from './outsideFiles';
import { listOf, objectsOf } from './readGltf';

export interface ModelPicture {
  readonly name: string;
  /** None when the picture is missing, or of no kind that models may hold. */
  readonly format: PictureFormat | undefined;
}

/** The pixel that the FBX converter puts where it finds no picture. */
const converterPixel = /mP8\/5\+hHgAHggJ\/PchI7wAAAABJRU5ErkJggg==$/;

/** The pictures of the model's textures, each once. */
export function listModelPictures(
  json: GltfDocument,
  buffers: ModelData['buffers'] = [],
): readonly ModelPicture[] {
  const images = listOf(json.images);
  const used = new Set(objectsOf(json.textures as readonly TextureRecord[]).map(imageOf));
  return images.flatMap((image, index) =>
    used.has(index) ? [describe(asObject(image), index, json, buffers)] : [],
  );
}

interface TextureRecord {
  readonly source?: number;
  readonly extensions?: unknown;
}

/** Extensions offer pictures of newer kinds, often with a plain one beside them. */
const imageOf = ({ source, extensions }: TextureRecord) =>
  source ??
  Object.values(asObject(extensions))
    .map((extension) => asObject(extension).source)
    .find(Number.isInteger);

function describe(
  { name, uri, bufferView = -1 }: GltfImage,
  index: number,
  { bufferViews }: GltfDocument,
  buffers: ModelData['buffers'],
): ModelPicture {
  const address = nonEmptyStringOr(uri, undefined);
  if (address !== undefined && !isOwnPart(address)) {
    return { name: fileBaseName(address), format: undefined };
  }
  const { buffer = 0, byteOffset = 0 } = asObject(
    listOf(bufferViews)[bufferView],
  ) as GltfBufferView;
  const start =
    address === undefined
      ? buffers[buffer]?.subarray(byteOffset, byteOffset + 16)
      : startOfData(address);
  return {
    name: nonEmptyStringOr(name, `texture ${index + 1}`),
    format: start && pictureFormat(start),
  };
}

function startOfData(address: string): Uint8Array {
  if (converterPixel.test(address)) return new Uint8Array();
  const data = address.indexOf(',') + 1;
  return Uint8Array.from(atob(address.slice(data, data + 24)), (byte) => byte.charCodeAt(0));
}
