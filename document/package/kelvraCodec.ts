import { pageBreaks } from '../../base/pageBreaks';
import type { FilterManifest } from '../filterManifest';
import type { PackageContents } from '../packageContents';
import {
  decryptArchive,
  encryptWithPlatformCipher,
  encryptWithSecondCipher,
  headerLength,
  type PackageChange,
  packageMagic,
  roomyBytes,
  type SealedArchive,
} from './packageCipher';
import { safePackagePath } from './packagePath';
import { openZip, type PackedFile, unpackFile } from './zip/readZip';
import { layOutZip, type ZipArchive } from './zip/zipArchive';
import { storedEntry, type ZipEntry } from './zip/zipEntry';
import { storedMethod } from './zip/zipFormat';

export { validateManifest } from './validateManifest';

const manifestPath = 'manifest.json';

/** The bytes of a ".kelvra" file. The manifest is not checked here. */
export function encryptKelvraPackage(contents: PackageContents): Promise<Uint8Array<ArrayBuffer>> {
  return seal(layOutZip(packageEntries(contents)));
}

/**
 * Packages of one filter for this computer's preview: each goes on from where it differs from the
 * one before. What changes most lies last; the archive's directory keeps its usual order.
 */
export class SuccessivePackages {
  #last: SealedArchive | undefined;

  /** Nobody may change the bytes: the next package starts with them. */
  async next(contents: PackageContents): Promise<Uint8Array<ArrayBuffer>> {
    const archive = layOutZip(packageEntries(contents), manifestLast);
    const bytes = await seal(archive, this.#last);
    this.#last = { archive, bytes };
    return bytes;
  }
}

function manifestLast(one: ZipEntry, other: ZipEntry): number {
  const isManifest = ({ path }: ZipEntry) => Number(path === manifestPath);
  return isManifest(one) - isManifest(other) || other.size - one.size;
}

async function seal(
  archive: ZipArchive,
  earlier?: SealedArchive,
): Promise<Uint8Array<ArrayBuffer>> {
  const encrypted = await encryptWithPlatformCipher(archive, earlier);
  if (encrypted) return encrypted;
  console.warn(
    '[kelvra-codec] The platform cipher is unavailable; using the slower second AES implementation.',
  );
  return encryptWithSecondCipher(archive, earlier);
}

/** Reads a ".kelvra" file. Throws when it is none, is damaged or lacks a manifest. */
export async function decryptKelvraPackage(bytes: Uint8Array): Promise<PackageContents> {
  checkHeader(bytes);
  return readArchive(await decryptArchive(bytes), (file, pageBreak) => unpackFile(file, pageBreak));
}

/**
 * Reads one version of a filter after another, each from what changed. The files lie in the archive;
 * those that stayed are neither decrypted nor checked again, and are the same objects as before.
 */
export class PackageReader {
  #archive = new Uint8Array();
  #files: ReadonlyMap<string, Uint8Array> = new Map();

  /** Takes the bytes for itself. What was read before may change with it. */
  async next({ known, bytes }: PackageChange): Promise<PackageContents> {
    checkHeader(bytes);
    if (known > this.#archive.length) throw new Error('The package goes on from another one.');
    const archive = this.#join(known, await decryptArchive(bytes, true));
    this.#archive = archive;
    const contents = await readArchive(archive, async (file, pageBreak) => {
      const { packed, path, method } = file;
      const isKnown = packed.byteOffset - archive.byteOffset + packed.length <= known;
      if (!isKnown || method !== storedMethod) return unpackFile(file, pageBreak, true);
      const before = this.#files.get(path);
      return before && isSamePlace(before, packed) ? before : packed;
    });
    this.#files = contents.assets;
    return contents;
  }

  #join(known: number, rest: Uint8Array): Uint8Array<ArrayBuffer> {
    if (known === 0) return rest as Uint8Array<ArrayBuffer>;
    const { buffer, byteOffset } = this.#archive;
    const length = known + rest.length;
    const hasRoom = byteOffset + length <= buffer.byteLength;
    const joined = hasRoom ? new Uint8Array(buffer, byteOffset, length) : roomyBytes(length);
    if (!hasRoom) joined.set(this.#archive.subarray(0, known));
    joined.set(rest, known);
    return joined;
  }
}

function isSamePlace(one: Uint8Array, other: Uint8Array): boolean {
  return (
    one.buffer === other.buffer &&
    one.byteOffset === other.byteOffset &&
    one.length === other.length
  );
}

function checkHeader(bytes: Uint8Array): void {
  if (bytes.length < headerLength || packageMagic.some((byte, at) => bytes[at] !== byte)) {
    console.error('[KelvraCodec] Invalid header:', bytes.slice(0, packageMagic.length));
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
