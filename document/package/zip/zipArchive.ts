import { foldersOf } from '../packagePath';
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
}

/** Every size is known before a byte is written, so the archive needs one buffer and no joining. */
export interface ZipArchive {
  readonly byteLength: number;
  /** Writes a slice at a time and tells how much of the archive is done. */
  write(target: Uint8Array): Iterable<number>;
}

/** Lays the files out in the given order, each folder just before the first file inside it. */
export function layOutZip(files: readonly ZipEntry[]): ZipArchive {
  const entries: PlacedEntry[] = [];
  let bodyEnd = 0;
  let directorySize = 0;
  for (const entry of withFolderEntries(files)) {
    const name = new TextEncoder().encode(entry.path);
    const packedSize = entry.parts.reduce((sum, part) => sum + part.length, 0);
    entries.push({ ...entry, name, packedSize, offset: bodyEnd });
    bodyEnd += localHeader.length + name.length + packedSize;
    directorySize += centralHeader.length + name.length;
  }
  const byteLength = bodyEnd + directorySize + endRecord.length;
  if (byteLength >= largestSize) throw new Error('The files are too large for one archive (4 GB).');
  if (entries.length >= largestCount) throw new Error('Too many files for one archive (65,534).');

  return {
    byteLength,
    *write(target) {
      const writer = new ByteWriter(target);
      for (const entry of entries) {
        writeLocalHeader(writer, entry);
        for (const part of entry.parts) {
          for (const slice of slicesOf(part)) {
            writer.bytes(slice);
            yield writer.at;
          }
        }
      }
      for (const entry of entries) writeCentralHeader(writer, entry);
      writeEndRecord(writer, entries.length, directorySize, bodyEnd);
      yield writer.at;
    },
  };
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

function writeLocalHeader(writer: ByteWriter, entry: PlacedEntry) {
  writer.uint32(localHeader.signature);
  writeCommonFields(writer, entry);
  writer.bytes(entry.name);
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
  writer.uint32(entry.crc);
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
  at = 0;
  private readonly view: DataView;

  constructor(private readonly target: Uint8Array) {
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
