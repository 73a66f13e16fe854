import { pageBreaks } from '../../base/pageBreaks';
import type { FilterManifest } from '../filterManifest';
import type { PackageContents } from '../packageContents';
import {
  decryptArchive,
  encryptWithPlatformCipher,
  encryptWithSecondCipher,
  headerLength,
  packageMagic,
  type ReadTrail,
  type SealedArchive,
} from './packageCipher';
import { safePackagePath } from './packagePath';
import { openZip, unpackFile } from './zip/readZip';
import { layOutZip, type ZipArchive } from './zip/zipArchive';
import { storedEntry, type ZipEntry } from './zip/zipEntry';
import { storedMethod } from './zip/zipFormat';

export { newReadTrail } from './packageCipher';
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

/**
 * Reads a ".kelvra" file. Throws when it is none, is damaged or lacks a manifest. A trail is for those
 * who read one version of a filter after another, and have no other use for the bytes: the files then
 * lie in them, and what is as before is neither decrypted nor checked again.
 */
export async function decryptKelvraPackage(
  bytes: Uint8Array,
  trail?: ReadTrail,
): Promise<PackageContents> {
  if (bytes.length < headerLength || packageMagic.some((byte, at) => bytes[at] !== byte)) {
    console.error('[KelvraCodec] Invalid header:', bytes.slice(0, packageMagic.length));
    throw new Error('Invalid .kelvra file format');
  }
  const { archive, known } = await decryptArchive(bytes, trail);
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
    const end = file.packed.byteOffset - archive.byteOffset + file.packed.length;
    const isKnown = end <= known && file.method === storedMethod;
    assets.set(path, isKnown ? file.packed : await unpackFile(file, pageBreak, Boolean(trail)));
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
