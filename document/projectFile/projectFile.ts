import { freeName } from '../../base/freeName';
import { asList, asObject, isObject, nonEmptyStringOr, stringOr } from '../../base/json';
import { pageBreaks } from '../../base/pageBreaks';
import { listSpringChains } from '../../gltf/springChains';
import type { FilterManifest } from '../filterManifest';
import { openZip, unpackedSize, unpackFile } from '../package/zip/readZip';
import { layOutZip } from '../package/zip/zipArchive';
import { deflatedEntry, type ZipEntry } from '../package/zip/zipEntry';
import type { ProjectAsset, ProjectRecord } from '../projectRecord';
import { type ProjectFileAsset, parseProjectFileAsset, projectFileAsset } from './projectFileAsset';
import { planStorage } from './storagePlan';

export const projectFormatVersion = 1;

/** What a project file holds of a project. */
export type ProjectFileContents = Pick<
  ProjectRecord,
  'name' | 'manifest' | 'assets' | 'faceMaskDoc'
> & {
  readonly id?: string;
};

const indexPath = 'project.json';

/** The content of a ".kelvraproj" file, in parts: most are the assets' own bytes, of which no copy is made. */
export async function writeProjectFile(
  project: ProjectFileContents,
): Promise<readonly Uint8Array[]> {
  const { stored, files } = planStorage(project.assets);
  const index = {
    version: projectFormatVersion,
    id: project.id || undefined,
    name: project.name,
    manifest: project.manifest,
    assets: stored.map(projectFileAsset),
    faceMaskDoc: project.faceMaskDoc ?? undefined,
  };
  const indexText = new TextEncoder().encode(JSON.stringify(index, null, 2));

  const pageBreak = pageBreaks();
  const entries: ZipEntry[] = [];
  for (const [path, bytes] of files) entries.push(await deflatedEntry(path, bytes, pageBreak));
  entries.push(await deflatedEntry(indexPath, indexText, pageBreak));
  const parts: Uint8Array[] = [];
  for await (const part of layOutZip(entries).parts(pageBreak)) parts.push(part);
  return parts;
}

/** Reads a ".kelvraproj" file. Throws when it is none, is damaged or comes from a newer version. */
export async function readProjectFile(bytes: Uint8Array): Promise<ProjectFileContents> {
  const readFile = isZip(bytes) ? fileReader(bytes) : undefined;
  const indexBytes = await readFile?.(indexPath);
  if (!readFile || !indexBytes) throw new Error('Not a Kelvra project file (missing project.json)');
  const index = asObject(JSON.parse(new TextDecoder().decode(indexBytes)));
  if (Number(index.version) > projectFormatVersion) {
    throw new Error(`Project was saved by a newer Studio (v${index.version}); please update.`);
  }
  if (!isObject(index.manifest)) throw new Error('The project file is damaged: it has no manifest');

  const records = withOwnIds(asList(index.assets).map(parseProjectFileAsset));
  const assets: ProjectAsset[] = [];
  for (const record of records) assets.push(await readAsset(record, readFile));
  return {
    id: nonEmptyStringOr(index.id, undefined),
    name: stringOr(index.name),
    manifest: index.manifest as FilterManifest,
    assets,
    faceMaskDoc: index.faceMaskDoc,
  };
}

/** Edits find a file by its id: two of one id would be changed and removed together. */
function withOwnIds(records: readonly ProjectFileAsset[]): ProjectFileAsset[] {
  const taken = new Set<string>();
  return records.map((record) => {
    const id = freeName(record.id, (name) => taken.has(name));
    taken.add(id);
    return id === record.id ? record : { ...record, id };
  });
}

/** How many bytes the file takes once it is read; nothing for one that reading it will refuse. */
export const unpackedProjectSize = (bytes: Uint8Array): number =>
  isZip(bytes) ? unpackedSize(bytes) : 0;

const isZip = ([first, second]: Uint8Array) => first === 0x50 && second === 0x4b;

type FileReader = (path: string) => Promise<Uint8Array | undefined>;

/** Unpacks each file once, so that assets which shared their bytes share them again. */
function fileReader(archive: Uint8Array): FileReader {
  const packed = openZip(archive);
  const unpacked = new Map<string, Uint8Array>();
  const pageBreak = pageBreaks();
  return async (path) => {
    const file = packed.get(path);
    if (file && !unpacked.has(path)) unpacked.set(path, await unpackFile(file, pageBreak));
    return unpacked.get(path);
  };
}

async function readAsset(record: ProjectFileAsset, readFile: FileReader): Promise<ProjectAsset> {
  const { storagePath, framePaths, frameCount, fps, loop, centerOffset, ...asset } = record;
  if (asset.type === 'sequence' && framePaths?.length) {
    const frames: Uint8Array[] = [];
    for (const path of framePaths) {
      const frame = await readFile(path);
      if (frame) frames.push(frame);
    }
    return {
      ...asset,
      data: frames[0],
      frames,
      frameCount: frameCount ?? frames.length,
      fps,
      loop,
    };
  }
  const data = await readFile(storagePath);
  const springChainsDetected =
    asset.springChainsDetected ??
    (asset.type === 'model' && data?.length ? listSpringChains(data, 'glb') : undefined);
  return { ...asset, data, centerOffset, springChainsDetected };
}
