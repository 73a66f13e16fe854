import { messageOf } from '../../base/messageOf';
import type { GltfDocument } from '../../gltf/glbJson';
import { listModelPictures, type ModelPicture } from '../../gltf/modelPictures';
import { refuseOutsideFiles } from '../../gltf/outsideFiles';
import { isGlbCutShort, listOf, objectsOf, openGlb, readGltfJson } from '../../gltf/readGltf';
import { toast } from '../../ui/notices/toast';
import { type GivenFile, ImportRefusal } from './importedFile';

export interface OpenedModel extends GivenFile {
  /** Names the textures that didn't come along. */
  readonly report?: () => void;
}

/** The model as phones can read it. One that would never show is refused. */
export async function openModel({ fileName, data }: GivenFile): Promise<OpenedModel> {
  const refuse = (reason: string) => new ImportRefusal(`Could not import ${fileName}`, reason);
  if (isGlbCutShort(data)) throw refuse('The file ends before the model does.');
  const json = readGltfJson(data).value;
  if (!json) throw refuse('It holds no model that can be read. The file may be damaged.');
  try {
    refuseOutsideFiles(data, 'buffers');
  } catch (problem) {
    throw refuse(`${messageOf(problem)} Export the model as .glb, which holds everything.`);
  }
  if (!hasShape(json)) {
    throw refuse('The model has no visible shape: it holds no mesh, or only an empty one.');
  }
  const pictures = listModelPictures(json, openGlb(data)?.chunks[1]?.data);
  const newer = pictures.filter(({ format }) => format && !['PNG', 'JPEG'].includes(format));
  if (newer.length > 0) {
    const formats = [...new Set(newer.map(({ format }) => format))].join(' and ');
    throw refuse(
      `Its textures are ${formats} pictures, which the engine can’t read: ${namesOf(newer)}. ${advice}`,
    );
  }
  const missing = pictures.filter(({ format }) => !format);
  const report = () =>
    toast.error(`${fileName} lacks textures`, `Not found in it: ${namesOf(missing)}. ${advice}`);
  return { fileName, data, ...(missing.length > 0 && { report }) };
}

const advice = 'Export the model with its textures embedded, as PNG or JPEG.';

const namesOf = (pictures: readonly ModelPicture[]) => pictures.map(({ name }) => name).join(', ');

function hasShape(json: GltfDocument): boolean {
  const meshes = listOf(json.meshes);
  const accessors = listOf(json.accessors);
  return objectsOf(json.nodes).some(({ mesh = -1 }) =>
    objectsOf(meshes[mesh]?.primitives).some(
      ({ attributes }) => (accessors[attributes?.POSITION ?? -1]?.count ?? 0) > 0,
    ),
  );
}
