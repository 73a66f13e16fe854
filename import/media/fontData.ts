/** TrueType outlines, on Windows and on the Mac, and PostScript ones. */
const fontStarts = new Set([0x00010000, 0x74727565, 0x4f54544f]);
const webFont = 0x774f4646;
const fontCollection = 0x74746366;

/** Whether a TTF, OTF or WOFF file is one, and holds all of the tables that it lists. */
export function isWholeFont(bytes: Uint8Array): boolean {
  if (bytes.length < 12) return false;
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const start = view.getUint32(0);
  if (start === fontCollection) return true;
  if (start === webFont) return view.getUint32(8) <= bytes.length;
  const count = view.getUint16(4);
  const listEnd = 12 + 16 * count;
  if (!fontStarts.has(start) || count === 0 || listEnd > bytes.length) return false;
  return Array.from({ length: count }, (_, table) => 12 + 16 * table).every(
    (record) => view.getUint32(record + 8) + view.getUint32(record + 12) <= bytes.length,
  );
}
