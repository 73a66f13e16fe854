import { foldersOf } from '../packagePath';
import { crc32 } from './crc32';
import { slicesOf, type ZipEntry } from './zipEntry';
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
  crc?: number;
}

/** Every size is known before a byte is written, so the archive needs one buffer and no joining. */
export interface ZipArchive {
  readonly byteLength: number;
  /** In the order in which they lie in the archive. */
  readonly bodies: readonly PlacedEntry[];
  /** Writes a slice at a time and tells how much of the archive is done; what lies before `from` is. */
  write(target: Uint8Array, from?: number): Iterable<number>;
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
    *write(target, from = 0) {
      for (const entry of bodies) {
        if (bodyEndOf(entry) <= from) continue;
        if (entry.crc === undefined) {
          for (const crc of sumsOf(entry.parts)) {
            entry.crc = crc;
            yield Math.max(entry.offset, from);
          }
        }
        let at = entry.offset;
        for (const part of [localHeaderOf(entry), ...entry.parts]) {
          for (const slice of slicesOf(part)) {
            const done = Math.max(0, from - at);
            if (done < slice.length) target.set(slice.subarray(done), at + done);
            at += slice.length;
            yield Math.max(at, from);
          }
        }
      }
      const writer = new ByteWriter(target, bodyEnd);
      for (const entry of listed) writeCentralHeader(writer, placed.get(entry)!);
      writeEndRecord(writer, listed.length, directorySize, bodyEnd);
      yield writer.at;
    },
  };
}

/** How much of its start the archive shares with an earlier one, whose sums it takes over. */
export function continueArchive({ bodies }: ZipArchive, earlier: ZipArchive): number {
  let shared = 0;
  for (const [at, entry] of bodies.entries()) {
    const before = earlier.bodies[at];
    if (before?.path !== entry.path || !haveSameParts(before, entry)) break;
    entry.crc = before.crc;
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

/** The sum so far after each slice. */
function* sumsOf(parts: readonly Uint8Array[]): Generator<number> {
  let crc = 0;
  yield crc;
  for (const part of parts) {
    for (const slice of slicesOf(part)) {
      crc = crc32(slice, crc);
      yield crc;
    }
  }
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

function localHeaderOf(entry: PlacedEntry): Uint8Array {
  const header = new Uint8Array(localHeader.length + entry.name.length);
  const writer = new ByteWriter(header);
  writer.uint32(localHeader.signature);
  writeCommonFields(writer, entry);
  writer.bytes(entry.name);
  return header;
}

function writeCentralHeader(writer: ByteWriter, entry: PlacedEntry) {
  writer.uint32(centralHeader.signature);
  writer.uint16(20); // made by
  writeCommonFields(writer, entry);
  writer.uint16(0); // comment
  writer.uint16(0); // disk
  writer.uint16(0); // internal attributes
  writer.uint32(entry.path.endsWith('/') ? 0x10 : 0); // external attributes: folder
  writer.uint32(entry.offset);
  writer.bytes(entry.name);
}

function writeCommonFields(writer: ByteWriter, entry: PlacedEntry) {
  writer.uint16(20); // version needed
  writer.uint16(0x800); // names are UTF-8
  writer.uint16(entry.method);
  writer.uint16(0); // time
  writer.uint16(0x21); // date: the format's first day, since nobody reads it
  writer.uint32(entry.crc ?? 0);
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
  private readonly view: DataView;

  constructor(
    private readonly target: Uint8Array,
    public at = 0,
  ) {
    this.view = new DataView(target.buffer, target.byteOffset, target.byteLength);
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
    this.target.set(bytes, this.at);
    this.at += bytes.length;
  }
}
