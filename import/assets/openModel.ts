/*
 * Decides whether a model can be shown, and unpacks it if it is compressed. The checks go from
 * cheap to costly: those that the JSON alone can answer come before the decoders are loaded, those
 * on points and pictures after that. What makes a model useless throws an ImportRefusal; textures
 * that are missing only lead to a report, for the caller to run once the model is in.
 */
import { messageOf } from '../../base/messageOf';
import type { GltfDocument } from '../../gltf/glbJson';
import { readModelData } from '../../gltf/modelData';
import { modelExtent } from '../../gltf/modelExtent';
import { listModelPictures, type ModelPicture } from '../../gltf/modelPictures';
import { refuseOutsideFiles } from '../../gltf/outsideFiles';
import { isGlbCutShort, listOf, objectsOf } from '../../gltf/readGltf';
import { isPackedModel, unpackGlb } from '../../gltf/unpack/unpackGlb';
import { toast } from '../../ui/notices/toast';
import { type GivenFile, ImportRefusal } from './importedFile';

export interface OpenedModel extends GivenFile {
  /** Names the textures that didn't come along. */
  readonly report?: () => void;
}

/** The model as phones can read it. One that would never show is refused. */
export async function openModel({
  fileName,
  data: given,
  origin,
}: GivenFile): Promise<OpenedModel> {
  const refuse = (reason: string) => new ImportRefusal(`Could not import ${fileName}`, reason);
  if (isGlbCutShort(given)) throw refuse('The file ends before the model does.');
  const model = readModelData(given);
  if (!model) throw refuse('It holds no model that can be read. The file may be damaged.');
  const { json } = model;
  try {
    // Only buffers are checked here. A picture in a file of its own is let through, and counts as
    // missing further down.
    refuseOutsideFiles(json, 'buffers');
  } catch (problem) {
    throw refuse(`${messageOf(problem)} Export the model as .glb, which holds everything.`);
  }
  if (!hasShape(json)) {
    throw refuse('The model has no visible shape: it holds no mesh, or only an empty one.');
  }
  // For a model that isn't packed, data stays the very same array, and the comparison below relies
  // on that to save a second reading.
  const data = isPackedModel(json) ? await unpack(given) : given;
  if (!data) {
    throw refuse(
      'Its shapes are compressed, and can’t be unpacked. Export it as .glb without compression.',
    );
  }
  const opened = (data === given ? model : readModelData(data)) ?? model;
  if (modelExtent(opened) === undefined) {
    throw refuse('The model has no visible shape: none of its points has a place.');
  }
  const pictures = listModelPictures(opened.json, opened.buffers);
  // A picture without a format is one that wasn't found. It belongs to the missing ones, which
  // don't stop the import.
  const newer = pictures.filter(({ format }) => format && !['PNG', 'JPEG'].includes(format));
  if (newer.length > 0) {
    // Each format is named once: two WebP pictures and an AVIF give "WebP and AVIF".
    const kinds = [...new Set(newer.map(({ format }) => format))].join(' and ');
    const reason = `Its textures are ${kinds} pictures, which the engine can’t read`;
    throw refuse(`${reason}: ${namesOf(newer)}. ${textureAdvice}`);
  }
  const missing = pictures.filter(({ format }) => !format);
  const file = { fileName, data, origin };
  if (missing.length === 0) return file;
  const lack = `Not found in it: ${namesOf(missing)}. ${textureAdvice}`;
  return { ...file, report: () => toast.error(`${fileName} lacks textures`, lack) };
}

/** The decoders are large, and few models need them. */
async function unpack(data: Uint8Array): Promise<Uint8Array | undefined> {
  // Loading the decoders is inside the try as well, so that a failure there also gives undefined
  // and ends in a refusal.
  try {
    const { loadModelDecoders } = await import('./modelDecoders');
    return unpackGlb(data, await loadModelDecoders());
  } catch (error) {
    console.error('Failed to unpack a model:', error);
    return undefined;
  }
}

const textureAdvice = 'Export the model with its textures embedded, as PNG or JPEG.';

const namesOf = (pictures: readonly ModelPicture[]) => pictures.map(({ name }) => name).join(', ');

/**
 * Goes from the nodes down, as a mesh that no node uses is never drawn. With mesh 0, POSITION 2
 * and a count of 5 in accessor 2 there is a shape. An index that is absent becomes -1, which finds
 * nothing.
 */
function hasShape(json: GltfDocument): boolean {
  const meshes = listOf(json.meshes);
  const accessors = listOf(json.accessors);
  return objectsOf(json.nodes).some(({ mesh = -1 }) =>
    objectsOf(meshes[mesh]?.primitives).some(
      ({ attributes }) => (accessors[attributes?.POSITION ?? -1]?.count ?? 0) > 0,
    ),
  );
}
