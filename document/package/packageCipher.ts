import { cbc } from '@noble/ciphers/aes.js';
import { evenSlices } from '../../base/byteSlices';
import { pageBreaks } from '../../base/pageBreaks';
import { packageKey } from './packageKey';
import { blockLength, headerLength, packageMagic, readBytes } from './packageLayout';
import type { ZipArchive } from './zip/zipArchive';

type Bytes = Uint8Array<ArrayBuffer>;

/** The platform copies what it is given before it lets go of the page, so it gets a slice at a time. */
const decryptedSlice = 8 << 20;
const secondCipherSlice = 1 << 18;

export function newPackageHeader(): Bytes {
  const header = new Uint8Array(headerLength);
  header.set(packageMagic);
  header.set(crypto.getRandomValues(new Uint8Array(blockLength)), packageMagic.length);
  return header;
}

const paddingLength = (length: number) => blockLength - (length % blockLength);

export const encryptedLength = ({ byteLength }: ZipArchive): number =>
  byteLength + paddingLength(byteLength);

/**
 * The ciphertext from a block on, a slice at a time: never all of it in one place. `before` is the
 * block before it, or the initialisation vector. While one slice is encrypted, the next is read.
 */
export async function* encryptArchive(
  archive: ZipArchive,
  before: Bytes,
  from = 0,
): AsyncGenerator<Bytes> {
  const pageBreak = pageBreaks();
  const encrypt = archiveEncryption(pageBreak);
  let iv = before;
  let encrypting: Promise<Bytes> | undefined;
  for await (const slice of evenSlices(paddedParts(archive, from, pageBreak))) {
    if (encrypting) {
      const encrypted = await encrypting;
      iv = encrypted.slice(-blockLength);
      yield encrypted;
    }
    encrypting = encrypt(iv, slice);
    // It is awaited after the next slice; a failure until then must not count as unhandled.
    encrypting.catch(() => {});
  }
  if (encrypting) yield await encrypting;
}

async function* paddedParts(
  archive: ZipArchive,
  from: number,
  pageBreak: ReturnType<typeof pageBreaks>,
): AsyncGenerator<Uint8Array> {
  yield* archive.parts(pageBreak, from);
  const padding = paddingLength(archive.byteLength);
  yield new Uint8Array(padding).fill(padding);
}

/** The platform's cipher for as long as it works, then the second one. */
function archiveEncryption(pageBreak: ReturnType<typeof pageBreaks>) {
  const keyBytes = packageKey();
  let hasPlatformCipher = true;
  return async (iv: Bytes, blocks: Bytes): Promise<Bytes> => {
    const encrypted = hasPlatformCipher && (await encryptWithPlatformCipher(keyBytes, iv, blocks));
    if (encrypted) return encrypted;
    if (hasPlatformCipher) {
      console.warn(
        '[kelvra-codec] The platform cipher is unavailable; using the slower second AES implementation.',
      );
    }
    hasPlatformCipher = false;
    return encryptWithSecondCipher(keyBytes, iv, blocks, pageBreak);
  };
}

/** Gives nothing when the platform's AES can't be had. */
async function encryptWithPlatformCipher(
  keyBytes: Bytes,
  iv: Bytes,
  blocks: Bytes,
): Promise<Bytes | undefined> {
  const subtle = globalThis.crypto.subtle as SubtleCrypto | undefined;
  try {
    const key = await subtle?.importKey('raw', keyBytes, 'AES-CBC', false, ['encrypt']);
    const encrypted = key && (await subtle?.encrypt({ name: 'AES-CBC', iv }, key, blocks));
    // It pads every text, also one that goes on.
    return encrypted && new Uint8Array(encrypted, 0, blocks.length);
  } catch {
    return undefined;
  }
}

async function encryptWithSecondCipher(
  key: Bytes,
  firstIv: Bytes,
  blocks: Bytes,
  pageBreak: ReturnType<typeof pageBreaks>,
): Promise<Bytes> {
  const encrypted = new Uint8Array(blocks.length);
  let iv = firstIv;
  for (let at = 0; at < blocks.length; at += secondCipherSlice) {
    const slice = blocks.subarray(at, at + secondCipherSlice);
    encrypted.set(cbc(key, iv, { disablePadding: true }).encrypt(slice), at);
    iv = encrypted.subarray(at, at + slice.length).slice(-blockLength);
    await pageBreak();
  }
  return encrypted;
}

/** Decrypts the archive from a place between two blocks on, and gives the target up to its end. */
export async function decryptArchive(file: Blob, target: Bytes, from = 0): Promise<Bytes> {
  const decrypt = await archiveDecryption();
  const pageBreak = pageBreaks();
  const end = file.size - headerLength;
  let iv = await readBytes(file, from + packageMagic.length, blockLength);
  let written = from;
  const readFrom = (place: number) => readBytes(file, headerLength + place, decryptedSlice);
  let next: Promise<Bytes> | undefined = readFrom(from);
  for (let at = from; next; ) {
    const slice = await next;
    at += slice.length;
    // While one slice is decrypted, the next is read.
    next = at < end ? readFrom(at) : undefined;
    next?.catch(() => {});
    const text = await decrypt(iv, slice, !next).catch(() => {
      // The platform's own message is empty.
      throw new Error('The package is damaged or was made with another key.');
    });
    target.set(text, written);
    written += text.length;
    iv = slice.slice(-blockLength);
    await pageBreak();
  }
  return target.subarray(0, written);
}

type DecryptBlocks = (iv: Bytes, blocks: Bytes, isLast: boolean) => Promise<Uint8Array>;

async function archiveDecryption(): Promise<DecryptBlocks> {
  const subtle = globalThis.crypto.subtle as SubtleCrypto | undefined;
  const keyBytes = packageKey();
  if (!subtle) {
    return async (iv, blocks, isLast) =>
      cbc(keyBytes, iv, { disablePadding: !isLast }).decrypt(blocks);
  }
  const key = await subtle.importKey('raw', keyBytes, 'AES-CBC', false, ['encrypt', 'decrypt']);
  return async (iv, blocks, isLast) => {
    const algorithm = { name: 'AES-CBC', iv };
    if (isLast) return new Uint8Array(await subtle.decrypt(algorithm, key, blocks));
    // It expects padding after every text. Encrypting nothing gives a block of just that.
    const lastBlock = { name: 'AES-CBC', iv: blocks.slice(-blockLength) };
    const padding = await subtle.encrypt(lastBlock, key, new Uint8Array());
    const padded = new Uint8Array(blocks.length + blockLength);
    padded.set(blocks);
    padded.set(new Uint8Array(padding), blocks.length);
    return new Uint8Array(await subtle.decrypt(algorithm, key, padded));
  };
}
