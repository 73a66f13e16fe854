import { Inflate } from 'fflate';
import { slicesOf } from '../../../base/byteSlices';
import type { pageBreaks } from '../../../base/pageBreaks';
import { sumOfFile } from './fileSum';
import {
  centralHeader,
  deflatedMethod,
  endRecord,
  largestCount,
  largestSize,
  localHeader,
  storedMethod,
} from './zipFormat';

/** A file of an opened archive, still packed. */
export interface PackedFile {
  readonly path: string;
  readonly method: number;
  readonly crc: number;
  readonly size: number;
  readonly packed: Uint8Array;
}

/** Kind, length and the length's complement. */
const blockHeaderLength = 5;

// DEFLATE can't do better, so a larger claim is damage and must not decide how much is allocated.
const highestDeflateRatio = 1032;

/** The files of an archive by path, in the order of its directory; folder entries are left out. */
export function openZip(archive: Uint8Array): Map<string, PackedFile> {
  const view = new DataView(archive.buffer, archive.byteOffset, archive.byteLength);
  const end = findEndRecord(view);
  const count = view.getUint16(end + 10, true);
  let at = view.getUint32(end + 16, true);
  if (count === largestCount || at === largestSize) throw damaged('64-bit archives are not read');

  const files = new Map<string, PackedFile>();
  let packedTotal = 0;
  for (let i = 0; i < count; i++) {
    const { file, next } = readCentralHeader(archive, view, at, end);
    at = next;
    packedTotal += file.packed.length;
    if (packedTotal > archive.length) throw damaged('files overlap');
    if (!file.path.endsWith('/')) files.set(file.path, file);
  }
  return files;
}

/** How many bytes an archive takes once it is unpacked; unpacking stops where a file exceeds its own. */
export function unpackedSize(archive: Uint8Array): number {
  return [...openZip(archive).values()].reduce((sum, { size }) => sum + size, 0);
}

/** The file's bytes, in a buffer of their own unless a stored file may stay `inPlace`. */
export async function unpackFile(
  file: PackedFile,
  pageBreak: ReturnType<typeof pageBreaks>,
  inPlace = false,
): Promise<Uint8Array<ArrayBuffer>> {
  const stored = () => (inPlace ? file.packed : file.packed.slice());
  const bytes = file.method === storedMethod ? stored() : await inflate(file, pageBreak);
  const crc = await sumOfFile(bytes, pageBreak);
  if (bytes.length !== file.size || crc !== file.crc) throw damaged(`"${file.path}" is corrupt`);
  return bytes as Uint8Array<ArrayBuffer>;
}

async function inflate(file: PackedFile, pageBreak: ReturnType<typeof pageBreaks>) {
  const bytes = new Uint8Array(file.size);
  if (await copyBlocks(file.packed, bytes, pageBreak)) return bytes;
  let filled = 0;
  let finished = false;
  const stream = new Inflate((part, final) => {
    if (filled + part.length > bytes.length) throw damaged(`"${file.path}" is corrupt`);
    bytes.set(part, filled);
    filled += part.length;
    finished = final;
  });
  for (const slice of slicesOf(file.packed)) {
    stream.push(slice);
    await pageBreak();
  }
  stream.push(new Uint8Array(0), true);
  if (!finished || filled < bytes.length) throw damaged(`"${file.path}" is incomplete`);
  return bytes;
}

/**
 * Project files hold media in blocks that are left as they are: these are copied in a tenth of the
 * time. False when there is anything else among them.
 */
async function copyBlocks(
  packed: Uint8Array,
  bytes: Uint8Array,
  pageBreak: ReturnType<typeof pageBreaks>,
): Promise<boolean> {
  let filled = 0;
  for (let at = 0; at + blockHeaderLength <= packed.length; ) {
    const kind = packed[at];
    const length = packed[at + 1]! | (packed[at + 2]! << 8);
    const start = at + blockHeaderLength;
    at = start + length;
    const isLast = kind === 1;
    if ((kind !== 0 && !isLast) || at > packed.length || filled + length > bytes.length) break;
    bytes.set(packed.subarray(start, at), filled);
    filled += length;
    if (isLast) return filled === bytes.length;
    await pageBreak();
  }
  return false;
}

function findEndRecord(view: DataView): number {
  const last = view.byteLength - endRecord.length;
  const first = Math.max(0, last - 0xffff); // a comment may follow
  for (let at = last; at >= first; at--) {
    if (view.getUint32(at, true) === endRecord.signature) return at;
  }
  throw damaged('its directory is missing');
}

function readCentralHeader(archive: Uint8Array, view: DataView, at: number, end: number) {
  const nameStart = at + centralHeader.length;
  if (nameStart > end || view.getUint32(at, true) !== centralHeader.signature) {
    throw damaged('its directory is broken');
  }
  const nameEnd = nameStart + view.getUint16(at + 28, true);
  const next = nameEnd + view.getUint16(at + 30, true) + view.getUint16(at + 32, true);
  if (next > end) throw damaged('its directory is broken');

  const path = new TextDecoder().decode(archive.subarray(nameStart, nameEnd));
  const method = view.getUint16(at + 10, true);
  const size = view.getUint32(at + 24, true);
  const packed = packedBytes(archive, view, view.getUint32(at + 42, true), {
    path,
    length: view.getUint32(at + 20, true),
  });
  const encrypted = (view.getUint16(at + 8, true) & 1) === 1;
  if (encrypted || (method !== storedMethod && method !== deflatedMethod)) {
    throw damaged(`"${path}" is packed in an unknown way`);
  }
  if (size > packed.length * highestDeflateRatio) throw damaged(`"${path}" is corrupt`);
  return { next, file: { path, method, crc: view.getUint32(at + 16, true), size, packed } };
}

function packedBytes(
  archive: Uint8Array,
  view: DataView,
  headerAt: number,
  { path, length }: { path: string; length: number },
): Uint8Array {
  const bodyAt = headerAt + localHeader.length;
  if (bodyAt > archive.length || view.getUint32(headerAt, true) !== localHeader.signature) {
    throw damaged(`"${path}" is missing`);
  }
  const start = bodyAt + view.getUint16(headerAt + 26, true) + view.getUint16(headerAt + 28, true);
  if (start + length > archive.length) throw damaged(`"${path}" is cut off`);
  return archive.subarray(start, start + length);
}

function damaged(what: string): Error {
  return new Error(`The archive is damaged: ${what}.`);
}
