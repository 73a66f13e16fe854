import { pageBreaks } from '../../base/pageBreaks';
import type { FilterManifest } from '../filterManifest';
import type { PackageContents } from '../packageContents';
import { decryptArchive, encryptArchive, encryptedLength, newPackageHeader } from './packageCipher';
import { blockLength, headerLength, packageMagic, readBytes, sharedBytes } from './packageLayout';
import { safePackagePath } from './packagePath';
import { openZip, type PackedFile, unpackFile } from './zip/readZip';
import { layOutZip, sharedStart, type ZipArchive } from './zip/zipArchive';
import { storedEntry, type ZipEntry } from './zip/zipEntry';
import { storedMethod } from './zip/zipFormat';

export { validateManifest } from './validateManifest';

const manifestPath = 'manifest.json';

/** The bytes of a ".kelvra" file. The manifest is not checked here. */
export async function encryptKelvraPackage(
  contents: PackageContents,
): Promise<Uint8Array<ArrayBuffer>> {
  const archive = layOutZip(packageEntries(contents));
  const header = newPackageHeader();
  const bytes = new Uint8Array(headerLength + encryptedLength(archive));
  bytes.set(header);
  let at = headerLength;
  for await (const slice of encryptArchive(archive, header.slice(-blockLength))) {
    bytes.set(slice, at);
    at += slice.length;
  }
  return bytes;
}

/** The same as a file, which takes no room in the page's own memory. */
export function encryptKelvraFile(contents: PackageContents): Promise<Blob> {
  return seal(layOutZip(packageEntries(contents)), new Blob([newPackageHeader()]));
}

/** Goes on with a package that has its header, and maybe the first of its blocks. */
async function seal(archive: ZipArchive, start: Blob): Promise<Blob> {
  const parts = [start];
  const before = await readBytes(start, start.size - blockLength, blockLength);
  for await (const slice of encryptArchive(archive, before, start.size - headerLength)) {
    parts.push(new Blob([slice]));
  }
  return new Blob(parts);
}

/**
 * Packages of one filter for its previews: each shares with the one before it whatever comes before
 * their first difference. What changes most lies last; the archive's directory keeps its usual order.
 */
export class SuccessivePackages {
  #last: { readonly archive: ZipArchive; readonly file: Blob } | undefined;

  async next(contents: PackageContents): Promise<Blob> {
    const archive = layOutZip(packageEntries(contents), manifestLast);
    const shared = this.#last ? sharedStart(archive, this.#last.archive) : 0;
    // The same start under the same vector gives the same blocks.
    const kept = shared - (shared % blockLength);
    const start =
      this.#last && kept > 0
        ? this.#last.file.slice(0, headerLength + kept)
        : new Blob([newPackageHeader()]);
    const file = await seal(archive, start);
    this.#last = { archive, file };
    return file;
  }
}

function manifestLast(one: ZipEntry, other: ZipEntry): number {
  const isManifest = ({ path }: ZipEntry) => Number(path === manifestPath);
  return isManifest(one) - isManifest(other) || other.size - one.size;
}

/** Reads a ".kelvra" file. Throws when it is none, is damaged or lacks a manifest. */
export function decryptKelvraPackage(bytes: Uint8Array): Promise<PackageContents> {
  return new PackageReader().next(new Blob([bytes as Uint8Array<ArrayBuffer>]));
}

/** More than an edit of a manifest or script adds; the next package needs no second archive then. */
const roomToGrow = 1 << 20;

/**
 * Reads one version of a filter after another, each from what changed. The files lie in the archive;
 * those that stayed are neither decrypted nor checked again, and are the same objects as before.
 */
export class PackageReader {
  #last: { readonly file: Blob; readonly archive: Uint8Array<ArrayBuffer> } | undefined;
  #files: ReadonlyMap<string, Uint8Array> = new Map();

  /** What was read before may change with it. */
  async next(file: Blob): Promise<PackageContents> {
    await checkHeader(file);
    const { room, known } = await this.#makeRoom(file);
    const archive = await decryptArchive(file, room, known);
    const contents = await readArchive(archive, async (packedFile, pageBreak) => {
      const { packed, path, method } = packedFile;
      const isKnown = packed.byteOffset + packed.length <= known;
      if (!isKnown || method !== storedMethod) return unpackFile(packedFile, pageBreak, true);
      const before = this.#files.get(path);
      return before && isSamePlace(before, packed) ? before : packed;
    });
    this.#last = { file, archive };
    this.#files = contents.assets;
    return contents;
  }

  /** Room for the archive, with as much of it as is known. */
  async #makeRoom(file: Blob): Promise<{ room: Uint8Array<ArrayBuffer>; known: number }> {
    const last = this.#last;
    // There is nothing to go on from should this package be damaged, and no memory to waste.
    this.#last = undefined;
    const shared = last ? await sharedBytes(file, last.file) : 0;
    const known = Math.max(0, shared - headerLength);
    if (!last || known === 0) {
      this.#files = new Map();
      return { room: new Uint8Array(file.size + roomToGrow), known };
    }
    const { buffer } = last.archive;
    if (file.size <= buffer.byteLength) return { room: new Uint8Array(buffer), known };
    const room = new Uint8Array(file.size + roomToGrow);
    room.set(last.archive.subarray(0, known));
    return { room, known };
  }
}

function isSamePlace(one: Uint8Array, other: Uint8Array): boolean {
  return (
    one.buffer === other.buffer &&
    one.byteOffset === other.byteOffset &&
    one.length === other.length
  );
}

async function checkHeader(file: Blob): Promise<void> {
  const header = await readBytes(file, 0, headerLength);
  if (header.length < headerLength || packageMagic.some((byte, at) => header[at] !== byte)) {
    console.error('[KelvraCodec] Invalid header:', header.slice(0, packageMagic.length));
    throw new Error('Invalid .kelvra file format');
  }
}

async function readArchive(
  archive: Uint8Array,
  unpack: (file: PackedFile, pageBreak: ReturnType<typeof pageBreaks>) => Promise<Uint8Array>,
): Promise<PackageContents> {
  if (archive.length > 4 && !(archive[0] === 0x50 && archive[1] === 0x4b)) {
    console.warn('[KelvraCodec] WARNING: Decrypted data does not look like a ZIP file!');
  }
  const files = openZip(archive);
  const manifestFile = files.get(manifestPath);
  if (!manifestFile) throw new Error('Missing manifest.json in package');
  const pageBreak = pageBreaks();
  const manifest = parseManifest(await unpackFile(manifestFile, pageBreak));

  const assets = new Map<string, Uint8Array>();
  for (const [path, file] of files) {
    if (path === manifestPath) continue;
    if (safePackagePath(path) !== path) throw new Error(`Unsafe file path in package: "${path}"`);
    assets.set(path, await unpack(file, pageBreak));
  }
  return { manifest, assets };
}

function packageEntries({ manifest, assets }: PackageContents): ZipEntry[] {
  const manifestText = new TextEncoder().encode(JSON.stringify(manifest, null, 2));
  return [
    storedEntry(manifestPath, manifestText),
    ...Array.from(assets, ([path, bytes]) => storedEntry(path, bytes)),
  ];
}

function parseManifest(bytes: Uint8Array): FilterManifest {
  const manifest: unknown = JSON.parse(new TextDecoder().decode(bytes));
  if (typeof manifest !== 'object' || manifest === null || Array.isArray(manifest)) {
    throw new Error('manifest.json in the package is not an object');
  }
  return manifest as FilterManifest;
}
