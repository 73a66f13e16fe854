import type { pageBreaks } from '../../../base/pageBreaks';
import { foldersOf } from '../packagePath';
import { sumOfFile } from './fileSum';
import type { ZipEntry } from './zipEntry';
import {
  centralHeader,
  endRecord,
  largestCount,
  largestSize,
  localHeader,
  storedMethod,
} from './zipFormat';

interface PlacedEntry extends ZipEntry {
  readonly name: Uint8Array;
  readonly packedSize: number;
  readonly offset: number;
}

/** Every size is known before a byte is written; the files' own bytes are referred to, not copied. */
export interface ZipArchive {
  readonly byteLength: number;
  /** In the order in which they lie in the archive. */
  readonly bodies: readonly PlacedEntry[];
  /** What the archive consists of, in order, without the bytes before `from`. */
  parts(pageBreak: ReturnType<typeof pageBreaks>, from?: number): AsyncIterable<Uint8Array>;
}

/**
 * Lists the files in the given order, each folder just before the first file inside it. They lie in
 * that order, too, unless another one is asked for.
 */
export function layOutZip(
  files: readonly ZipEntry[],
  bodyOrder: (one: ZipEntry, other: ZipEntry) => number = () => 0,
): ZipArchive {
  const listed = [...withFolderEntries(files)];
  const placed = new Map<ZipEntry, PlacedEntry>();
  let bodyEnd = 0;
  let directorySize = 0;
  for (const entry of listed.toSorted(bodyOrder)) {
    const name = new TextEncoder().encode(entry.path);
    const packedSize = entry.parts.reduce((sum, part) => sum + part.length, 0);
    placed.set(entry, { ...entry, name, packedSize, offset: bodyEnd });
    bodyEnd += localHeader.length + name.length + packedSize;
    directorySize += centralHeader.length + name.length;
  }
  const byteLength = bodyEnd + directorySize + endRecord.length;
  if (byteLength >= largestSize) throw new Error('The files are too large for one archive (4 GB).');
  if (listed.length >= largestCount) throw new Error('Too many files for one archive (65,534).');

  const bodies = [...placed.values()];
  return {
    byteLength,
    bodies,
    async *parts(pageBreak, from = 0) {
      const sums = new Map<ZipEntry, number>();
      let at = 0;
      for (const entry of bodies) {
        const crc = entry.crc ?? (await sumOfFile(entry.parts[0]!, pageBreak));
        sums.set(entry, crc);
        for (const part of [localHeaderOf(entry, crc), ...entry.parts]) {
          const done = Math.max(0, from - at);
          if (done === 0) yield part;
          else if (done < part.length) yield part.subarray(done);
          at += part.length;
        }
      }
      const writer = new ByteWriter(directorySize + endRecord.length);
      for (const entry of listed) {
        const body = placed.get(entry)!;
        writeCentralHeader(writer, body, sums.get(body)!);
      }
      writeEndRecord(writer, listed.length, directorySize, bodyEnd);
      yield writer.written;
    },
  };
}

/** How much of its start the archive shares with an earlier one. */
export function sharedStart({ bodies }: ZipArchive, earlier: ZipArchive): number {
  let shared = 0;
  for (const [at, entry] of bodies.entries()) {
    const before = earlier.bodies[at];
    if (before?.path !== entry.path || !haveSameParts(before, entry)) break;
    shared = bodyEndOf(entry);
  }
  return shared;
}

function bodyEndOf({ offset, name, packedSize }: PlacedEntry): number {
  return offset + localHeader.length + name.length + packedSize;
}

/** Files are replaced, never changed; only small ones are made anew for every package. */
function haveSameParts(one: ZipEntry, other: ZipEntry): boolean {
  return (
    one.parts.length === other.parts.length &&
    one.parts.every((part, i) => {
      const twin = other.parts[i]!;
      const isSmall = part.length === twin.length && part.length <= 65_536;
      return part === twin || (isSmall && part.every((byte, at) => byte === twin[at]));
    })
  );
}

function* withFolderEntries(files: readonly ZipEntry[]): Generator<ZipEntry> {
  const seen = new Set<string>();
  for (const file of files) {
    for (const folder of foldersOf(file.path)) {
      if (seen.has(folder)) continue;
      seen.add(folder);
      yield { path: folder, method: storedMethod, crc: 0, size: 0, parts: [] };
    }
    yield file;
  }
}

function localHeaderOf(entry: PlacedEntry, crc: number): Uint8Array {
  const writer = new ByteWriter(localHeader.length + entry.name.length);
  writer.uint32(localHeader.signature);
  writeCommonFields(writer, entry, crc);
  writer.bytes(entry.name);
  return writer.written;
}

function writeCentralHeader(writer: ByteWriter, entry: PlacedEntry, crc: number) {
  writer.uint32(centralHeader.signature);
  writer.uint16(20); // made by
  writeCommonFields(writer, entry, crc);
  writer.uint16(0); // comment
  writer.uint16(0); // disk
  writer.uint16(0); // internal attributes
  writer.uint32(entry.path.endsWith('/') ? 0x10 : 0); // external attributes: folder
  writer.uint32(entry.offset);
  writer.bytes(entry.name);
}

function writeCommonFields(writer: ByteWriter, entry: PlacedEntry, crc: number) {
  writer.uint16(20); // version needed
  writer.uint16(0x800); // names are UTF-8
  writer.uint16(entry.method);
  writer.uint16(0); // time
  writer.uint16(0x21); // date: the format's first day, since nobody reads it
  writer.uint32(crc);
  writer.uint32(entry.packedSize);
  writer.uint32(entry.size);
  writer.uint16(entry.name.length);
  writer.uint16(0); // extra field
}

function writeEndRecord(writer: ByteWriter, count: number, size: number, offset: number) {
  writer.uint32(endRecord.signature);
  writer.uint16(0); // disk
  writer.uint16(0); // disk of the directory
  writer.uint16(count);
  writer.uint16(count);
  writer.uint32(size);
  writer.uint32(offset);
  writer.uint16(0); // comment
}

class ByteWriter {
  readonly written: Uint8Array;
  private readonly view: DataView;
  private at = 0;

  constructor(length: number) {
    this.written = new Uint8Array(length);
    this.view = new DataView(this.written.buffer);
  }

  uint16(value: number) {
    this.view.setUint16(this.at, value, true);
    this.at += 2;
  }

  uint32(value: number) {
    this.view.setUint32(this.at, value, true);
    this.at += 4;
  }

  bytes(bytes: Uint8Array) {
    this.written.set(bytes, this.at);
    this.at += bytes.length;
  }
}
