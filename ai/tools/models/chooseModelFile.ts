/*
 * Turns the arguments of a tool call into the bytes of one 3D model and a record of its origin. A
 * path to the author's own file comes first, then a sample from the table, and every other source
 * name leads to the model inside a template. The own file goes through the host bridge and is
 * parsed once as a check, while samples are fetched relative to the page. Each route throws an
 * Error whose text is readable when its model can't be had.
 */
import { asObject, type JsonObject, stringOr, vec3Or } from '../../../base/json';
import { messageOf } from '../../../base/messageOf';
import { fileBaseName } from '../../../base/paths';
import { hostBridge } from '../../../bridge/hostBridge';
import { listAssetEntries } from '../../../document/manifest/assetKeys';
import { type ModelTransform, readEntryScale } from '../../../document/manifest/modelEntries';
import { fileExtension } from '../../../document/package/assetKind';
import { readGlbJson } from '../../../gltf/readGltf';
import type { GivenFile } from '../../../import/assets/importedFile';
import { loadTemplateFiles } from '../../../import/templates/loadTemplateFiles';
import { listTemplates } from '../../../import/templates/templateCatalogue';
import { textIn } from '../toolArguments';
import { sampleModels } from './sampleModels';

export interface ChosenModel extends GivenFile {
  readonly source: string;
  /** The file is the author's own. */
  readonly isOwn?: boolean;
  /** Where its filter of origin puts it. */
  readonly placement?: ModelTransform;
}

const helmetTemplate = 'loki_magic';
const isModelPath = (path: string) => /\.(?:glb|gltf)$/i.test(path);

/** Reads the model that the arguments name. Fails with a text for the assistant. */
export async function chooseModelFile(args: JsonObject): Promise<ChosenModel> {
  // The fallback name is no key of sampleModels, so a call without a source ends in loadHelmet. An
  // unknown name goes the same way, yet the result still carries that name as its source.
  const source = stringOr(args.source) || 'sample-helmet';
  const path = textIn(args.filePath);
  if (path) return { source, isOwn: true, ...(await readOwnModel(path)) };
  const sample = sampleModels.get(source);
  if (!sample) return { source, ...(await loadHelmet()) };
  const file = await fetchSample(source, sample.file);
  return { source, ...file, origin: { startScale: sample.scale } };
}

async function readOwnModel(path: string): Promise<GivenFile> {
  const host = hostBridge();
  if (!host?.readFile) throw new Error('Reading files from disk is not available here.');
  // The extension is checked before the disk is touched, so another kind of file is refused
  // without being read.
  if (!isModelPath(path)) throw new Error('filePath must point at a .glb/.gltf file.');
  const bytes = await host.readFile(path).catch((error) => {
    throw new Error(`Could not read ${path}: ${messageOf(error)}`);
  });
  const file = { fileName: fileBaseName(path), data: Uint8Array.from(bytes) };
  // Only the error matters here. The parsed JSON is dropped, and the bytes go on as they were
  // read.
  const { error } = readGlbJson(file.data, fileExtension(path));
  if (error) throw new Error(`${file.fileName} is no 3D model that can be read. ${error}`);
  return file;
}

async function fetchSample(source: string, fileName: string): Promise<GivenFile> {
  const failure = `The ${source} model could not be loaded`;
  const response = await fetch(`models/samples/${fileName}`).catch((error) => {
    throw new Error(`${failure}: ${messageOf(error)}`);
  });
  // fetch rejects on a network failure but resolves on a status such as 404, so the status needs a
  // check of its own.
  if (!response.ok) throw new Error(`${failure} (${response.status}).`);
  return { fileName, data: new Uint8Array(await response.arrayBuffer()) };
}

async function loadHelmet(): Promise<GivenFile & Pick<ChosenModel, 'placement'>> {
  // Only the id from the catalogue is lowered, so the constant has to stay in lower case to match.
  const template = listTemplates().find(({ id }) => id.toLowerCase() === helmetTemplate);
  if (!template) {
    throw new Error('The sample model is unavailable (loki_magic template not found).');
  }
  const { manifest, assets } = await loadTemplateFiles(template);
  // The first model in the order of the assets wins. The empty list stands in when there is none,
  // so the next check covers both a missing model and one without bytes.
  const [path, data] = [...assets].find(([each]) => isModelPath(each)) ?? [];
  if (!path || !data?.length) throw new Error('The sample model package has no GLB.');
  const fileName = fileBaseName(path);
  // Only base names are compared, so the folders in the package and in the manifest need not
  // agree.
  const entry = listAssetEntries(manifest).find(
    ([, { type, file }]) => type === 'model3d' && fileBaseName(stringOr(file)) === fileName,
  );
  const placement = entry && placementOf(entry[1]);
  // The start scale is the x part of the entry's scale, and stays undefined when the entry gives
  // no placement.
  return { fileName, data, placement, origin: { startScale: placement?.scale[0] } };
}

function placementOf(entry: unknown): ModelTransform | undefined {
  const { position, rotation } = asObject(entry);
  // Position and rotation must both be valid vectors. If one is not, there is no placement at all
  // rather than a half-filled one.
  const [at, turn] = [vec3Or(position, undefined), vec3Or(rotation, undefined)];
  return at && turn && { position: at, rotation: turn, scale: readEntryScale(entry) };
}
