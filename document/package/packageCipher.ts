import { cbc } from '@noble/ciphers/aes.js';
import { pageBreaks } from '../../base/pageBreaks';
import { packageKey } from './packageKey';
import { continueArchive, type ZipArchive } from './zip/zipArchive';

/** "KELV", then the format version. */
export const packageMagic = [0x4b, 0x45, 0x4c, 0x56, 1] as const;
const ivLength = 16;
const blockLength = 16;
/** What the platform's cipher gets at a time when it reads, and how finely packages are compared. */
const platformSlice = 2 << 20;
/** What is encrypted, or taken over from an earlier package, at a time. */
const writtenSlice = 8 << 20;
/** Magic, version and initialisation vector; the ciphertext follows. */
export const headerLength = packageMagic.length + ivLength;

/** An archive and the package that was made of it. */
export interface SealedArchive {
  readonly archive: ZipArchive;
  readonly bytes: Uint8Array<ArrayBuffer>;
}

/** Encrypts whole blocks; the result may have a padding block too many. */
type EncryptBlocks = (
  iv: Uint8Array<ArrayBuffer>,
  blocks: Uint8Array<ArrayBuffer>,
) => Promise<Uint8Array> | Uint8Array;

/** Encrypts with the platform's AES, or gives nothing when that can't be had. */
export async function encryptWithPlatformCipher(
  archive: ZipArchive,
  earlier?: SealedArchive,
): Promise<Uint8Array<ArrayBuffer> | undefined> {
  const keyBytes = packageKey();
  const subtle = globalThis.crypto.subtle as SubtleCrypto | undefined;
  if (!subtle) return undefined;
  try {
    const key = await subtle.importKey('raw', keyBytes, 'AES-CBC', false, ['encrypt']);
    const encryptBlocks: EncryptBlocks = async (iv, blocks) =>
      new Uint8Array(await subtle.encrypt({ name: 'AES-CBC', iv }, key, blocks));
    return await encryptArchive(archive, writtenSlice, encryptBlocks, earlier);
  } catch {
    return undefined;
  }
}

export function encryptWithSecondCipher(
  archive: ZipArchive,
  earlier?: SealedArchive,
): Promise<Uint8Array<ArrayBuffer>> {
  const key = packageKey();
  const encryptBlocks: EncryptBlocks = (iv, blocks) =>
    cbc(key, iv, { disablePadding: true }).encrypt(blocks);
  return encryptArchive(archive, 1 << 18, encryptBlocks, earlier);
}

/**
 * Writes the archive into the package and encrypts it where it lies: a second buffer of this size is
 * what makes large exports fail. The platform encrypts while the rest is being summed up and written.
 */
async function encryptArchive(
  archive: ZipArchive,
  sliceLength: number,
  encryptBlocks: EncryptBlocks,
  earlier?: SealedArchive,
): Promise<Uint8Array<ArrayBuffer>> {
  const padding = blockLength - (archive.byteLength % blockLength);
  const bytes = new Uint8Array(headerLength + archive.byteLength + padding);
  // The same start under the same vector gives the same blocks: those are there already.
  const shared = earlier ? continueArchive(archive, earlier.archive) : 0;
  const kept = shared - (shared % blockLength);
  const start = headerLength + kept;
  const pageBreak = pageBreaks();
  if (earlier && kept > 0) {
    for (let at = 0; at < start; at += writtenSlice) {
      bytes.set(earlier.bytes.subarray(at, Math.min(start, at + writtenSlice)), at);
      await pageBreak();
    }
  } else {
    bytes.set(packageMagic);
    bytes.set(crypto.getRandomValues(new Uint8Array(ivLength)), packageMagic.length);
  }
  let iv = bytes.slice(start - ivLength, start);
  bytes.fill(padding, -padding);

  // Each block is chained to the one before it, so slices joined this way equal one long run.
  const encryptSlice = async (start: number) => {
    const slice = bytes.subarray(start, start + sliceLength);
    const encrypted = await encryptBlocks(iv, slice);
    slice.set(encrypted.subarray(0, slice.length));
    iv = slice.subarray(-ivLength);
    await pageBreak();
  };
  let next = start;
  let ready = start;
  const encryptReady = async () => {
    for (; next + sliceLength <= ready; next += sliceLength) await encryptSlice(next);
    encrypting = undefined;
  };
  let encrypting: Promise<void> | undefined;
  for (const written of archive.write(bytes.subarray(headerLength), kept)) {
    ready = headerLength + written;
    if (!encrypting && next + sliceLength <= ready) {
      encrypting = encryptReady();
      // It is awaited only at the end; a failure until then must not count as unhandled.
      encrypting.catch(() => {});
    }
    await pageBreak();
  }
  await encrypting;
  for (; next < bytes.length; next += sliceLength) await encryptSlice(next);
  return bytes;
}

/** What somebody who has read one package still needs for the next. */
export interface PackageChange {
  /** How much of the archive's start is as before. */
  readonly known: number;
  /** The rest, as a package of its own. */
  readonly bytes: Uint8Array<ArrayBuffer>;
}

/** More than an edit of a manifest or script adds; whoever reads on needs no second archive then. */
const roomToGrow = 1 << 20;

/** Bytes in a buffer that is larger than they are. */
export function roomyBytes(length: number, room = roomToGrow): Uint8Array<ArrayBuffer> {
  return new Uint8Array(new ArrayBuffer(length + room), 0, length);
}

/**
 * Each block depends on all before it: where two packages under one vector agree in a block, they
 * agree up to there. Compared once a slice, as a little more than the change does no harm.
 */
export function changeOfPackage(
  bytes: Uint8Array,
  earlier: Uint8Array = new Uint8Array(),
): PackageChange {
  const isShared = (archiveLength: number) => {
    const [start, end] = [packageMagic.length + archiveLength, headerLength + archiveLength];
    const block = bytes.subarray(start, end);
    return block.every((byte, at) => byte === earlier[start + at]);
  };
  const shorter = Math.min(bytes.length, earlier.length) - headerLength - 1;
  let known = shorter > 0 && isShared(0) ? shorter - (shorter % platformSlice) : 0;
  while (known > 0 && !isShared(known)) known -= platformSlice;
  // The block before the rest stands where the rest needs its vector.
  const rest = roomyBytes(bytes.length - known, known === 0 ? roomToGrow : 0);
  rest.set(bytes.subarray(known));
  if (known > 0) rest.set(packageMagic);
  return { known, bytes: rest };
}

/**
 * The archive inside a package whose header has been checked. `inPlace` it takes the place of the
 * package's own bytes where the platform can do that.
 */
export async function decryptArchive(bytes: Uint8Array, inPlace = false): Promise<Uint8Array> {
  const iv = bytes.slice(packageMagic.length, headerLength);
  const encrypted = bytes.subarray(headerLength) as Uint8Array<ArrayBuffer>;
  const subtle = globalThis.crypto.subtle as SubtleCrypto | undefined;
  if (!subtle) return cbc(packageKey(), iv).decrypt(encrypted);
  const key = await subtle.importKey('raw', packageKey(), 'AES-CBC', false, ['encrypt', 'decrypt']);
  try {
    const target = inPlace ? encrypted : new Uint8Array(encrypted.length);
    return await decryptSlices(subtle, key, iv, encrypted, target);
  } catch {
    // The platform's own message is empty.
    throw new Error('The package is damaged or was made with another key.');
  }
}

/** The platform copies what it is given before it lets go of the page, so it gets a slice at a time. */
async function decryptSlices(
  subtle: SubtleCrypto,
  key: CryptoKey,
  firstIv: Uint8Array<ArrayBuffer>,
  encrypted: Uint8Array<ArrayBuffer>,
  target: Uint8Array,
): Promise<Uint8Array> {
  const pageBreak = pageBreaks();
  let iv = firstIv;
  let written = 0;
  for (let start = 0; start < encrypted.length; start += platformSlice) {
    const end = start + platformSlice;
    let slice = encrypted.subarray(start, end);
    // A copy, as the target may lie over it.
    const lastBlock = slice.slice(-blockLength);
    if (end < encrypted.length) {
      // It expects padding after every text. Encrypting nothing gives a block of just that.
      const padding = await subtle.encrypt(
        { name: 'AES-CBC', iv: lastBlock },
        key,
        new Uint8Array(),
      );
      const padded = new Uint8Array(slice.length + blockLength);
      padded.set(slice);
      padded.set(new Uint8Array(padding), slice.length);
      slice = padded;
    }
    const text = await subtle.decrypt({ name: 'AES-CBC', iv }, key, slice);
    target.set(new Uint8Array(text), written);
    written += text.byteLength;
    iv = lastBlock;
    await pageBreak();
  }
  return target.subarray(0, written);
}
