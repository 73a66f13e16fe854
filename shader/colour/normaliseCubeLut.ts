import { type CubeTable, hasUnitDomain, parseCubeTable } from './cubeTable';
import { maxLutSize, readCubeLutSize } from './lutSize';
import { resampledCubeText } from './resampleCubeTable';

export type NormalisedCubeLut =
  | {
      readonly ok: true;
      /** The bytes to store: the very same ones when nothing had to change. */
      readonly data: Uint8Array;
      /** Points per axis of the stored 3D table. */
      readonly size: number;
      /** What was changed, for the author; absent when nothing was. */
      readonly note?: string;
    }
  | { readonly ok: false; readonly reason: string };

/** Bytes known to be in the runtime's form, so that importer and store parse them once. */
const normalisedLutData = new WeakSet<Uint8Array>();

/** Brings a ".cube" file into the one form that the runtime loads, or says why it can't be used. */
export function normaliseCubeLut(data: Uint8Array): NormalisedCubeLut {
  const declaredSize = readCubeLutSize(data);
  if (declaredSize !== null && normalisedLutData.has(data)) {
    return { ok: true, data, size: declaredSize };
  }

  const text = new TextDecoder().decode(data);
  const table = parseCubeTable(text);
  if (typeof table === 'string') return { ok: false, reason: table };

  const hasByteOrderMark = data[0] === 0xef && data[1] === 0xbb && data[2] === 0xbf;
  const plain =
    table.kind === '3D' &&
    table.size <= maxLutSize &&
    hasUnitDomain(table) &&
    !hasByteOrderMark &&
    !table.mixedCase &&
    !(text.includes('\r') && !text.includes('\n')) &&
    // Grades are set up from the probed size: a table that the probe misreads gets wrong colours.
    declaredSize === table.size;
  if (plain) {
    normalisedLutData.add(data);
    return { ok: true, data, size: table.size };
  }

  const size = table.kind === '3D' ? Math.min(table.size, maxLutSize) : maxLutSize;
  const rewritten = new TextEncoder().encode(resampledCubeText(table, size));
  normalisedLutData.add(rewritten);
  const note = `Converted: ${changes(table, size, hasByteOrderMark).join(', ')}.`;
  return { ok: true, data: rewritten, size, note };
}

function changes(table: CubeTable, size: number, hasByteOrderMark: boolean): string[] {
  const parts: string[] = [];
  if (table.kind === '1D') {
    parts.push(`baked from a 1D curve into a ${size}-point 3D table`);
  } else if (table.size > size) {
    parts.push(`resampled from ${table.size} to ${size} points, the most Kelvra can represent`);
  }
  if (!hasUnitDomain(table)) parts.push('its input range baked in');
  if (parts.length > 0) return parts;
  return [
    hasByteOrderMark ? 'a byte-order mark removed' : 'rewritten in the standard .cube layout',
  ];
}
