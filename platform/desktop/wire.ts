/**
 * How values cross between page and host: a JSON text, with byte data beside it as binary parts.
 * Keeps what a structured clone keeps of the kinds that cross here.
 */
export interface Packet {
  readonly text: string;
  readonly parts: readonly Uint8Array[];
}

/**
 * Takes the place, in the JSON, of a value that JSON cannot hold. `$` names the kind; for byte
 * data, `at` is the index into the packet's parts.
 */
type Tagged = { $: string; at?: number; type?: string; value?: unknown };

/**
 * Looked up by the constructor name that pack wrote. Uint8Array is absent because it travels
 * without a type, and ArrayBuffer because restoreBytes then hands back the buffer itself.
 */
const numberArrays = {
  Int8Array,
  Uint8ClampedArray,
  Int16Array,
  Uint16Array,
  Int32Array,
  Uint32Array,
  Float32Array,
  Float64Array,
} as const;

/**
 * Walks the value depth first and swaps byte data for markers. The parts are views on the caller's
 * memory, not copies, so the bytes must stay unchanged until they are sent.
 */
export function pack(value: unknown): Packet {
  const parts: Uint8Array[] = [];
  const addBytes = (bytes: Uint8Array, type?: string): Tagged => {
    parts.push(bytes);
    return { $: 'bytes', at: parts.length - 1, type };
  };
  const flatten = (item: unknown): unknown => {
    if (item === undefined) return { $: 'undefined' };
    if (typeof item === 'number' && !Number.isFinite(item))
      return { $: 'number', value: `${item}` };
    if (typeof item === 'function' || typeof item === 'symbol' || typeof item === 'bigint') {
      throw new Error('An object could not be cloned.');
    }
    if (typeof item !== 'object' || item === null) return item;
    // Tested before the other views, so that it carries no type and unpack returns the part as it
    // is.
    if (item instanceof Uint8Array) return addBytes(item);
    if (item instanceof ArrayBuffer) return addBytes(new Uint8Array(item), 'ArrayBuffer');
    if (ArrayBuffer.isView(item)) {
      // A view may cover just a stretch of its buffer; without offset and length the whole buffer
      // would be sent.
      const bytes = new Uint8Array(item.buffer, item.byteOffset, item.byteLength);
      return addBytes(bytes, item.constructor.name);
    }
    if (item instanceof Date) return { $: 'date', value: item.getTime() };
    if (item instanceof Error) return { $: 'error', value: item.message };
    if (item instanceof Map)
      return { $: 'map', value: [...item].map((entry) => entry.map(flatten)) };
    if (Array.isArray(item)) return item.map(flatten);
    const entries = Object.entries(item).map(([key, member]) => [key, flatten(member)] as const);
    // revive takes an own `$` for a marker, so such a record travels as pairs: { $: 'bytes', at: 7
    // } becomes { $: 'record', value: [['$', 'bytes'], ['at', 7]] }.
    return Object.hasOwn(item, '$') ? { $: 'record', value: entries } : Object.fromEntries(entries);
  };
  const text = JSON.stringify(flatten(value));
  return { text, parts };
}

export function unpack({ text, parts }: Packet): unknown {
  const revive = (item: unknown): unknown => {
    if (typeof item !== 'object' || item === null) return item;
    if (Array.isArray(item)) {
      // Changing it in place is fine, since JSON.parse has just made the array and nothing else
      // holds it.
      for (let i = 0; i < item.length; i += 1) item[i] = revive(item[i]);
      return item;
    }
    if (Object.hasOwn(item, '$')) return restore(item as Tagged);
    const record = item as Record<string, unknown>;
    for (const key of Object.keys(record)) record[key] = revive(record[key]);
    return record;
  };
  const restore = ({ $: kind, at, type, value }: Tagged): unknown => {
    if (kind === 'bytes') return restoreBytes(parts[at ?? -1], type);
    if (kind === 'number') return Number(value);
    if (kind === 'date') return new Date(value as number);
    if (kind === 'error') return new Error(String(value));
    if (kind === 'map')
      return new Map((value as [unknown, unknown][]).map((e) => [revive(e[0]), revive(e[1])]));
    if (kind === 'record') {
      return Object.fromEntries((value as [string, unknown][]).map(([k, v]) => [k, revive(v)]));
    }
    return undefined;
  };
  return revive(JSON.parse(text));
}

function restoreBytes(bytes: Uint8Array | undefined, type: string | undefined): unknown {
  if (!bytes) throw new Error('A message between page and host lost a part.');
  if (!type) return bytes;
  // This takes the whole buffer, so a typed part has to start at offset 0 and fill its buffer.
  // PacketReader allocates its parts that way.
  const buffer = bytes.buffer as ArrayBuffer;
  const View = numberArrays[type as keyof typeof numberArrays];
  return View ? new View(buffer) : buffer;
}

/** Big parts travel in pieces, so that neither side stops for the length of a file. */
const pieceLength = 2 ** 20;

function piecesOf(part: Uint8Array): Uint8Array[] {
  // An empty part gives no pieces, so the reader waits for none. Both sides cut with this
  // function, and because subarray makes views, the reader fills its parts by writing into the
  // pieces.
  return Array.from({ length: Math.ceil(part.length / pieceLength) }, (_, index) =>
    part.subarray(index * pieceLength, (index + 1) * pieceLength),
  );
}

/** Puts the text and the pieces that follow it on a socket back together. */
export class PacketReader {
  private text = '';
  private parts: Uint8Array[] = [];
  /**
   * Views into `parts` that are still to be filled, in the order in which their pieces arrive.
   */
  private gaps: Uint8Array[] = [];

  /** Gives the value, with the byte data in it, once the last piece is there. */
  read(message: string | Uint8Array): { value: unknown; parts: readonly Uint8Array[] } | null {
    if (typeof message === 'string') {
      // Only the first space divides, as the JSON may hold more of them. '5,0 [1]' gives the
      // lengths '5' and '0' and the text '[1]'. The filter drops the '' of a packet without parts
      // but keeps '0', so the `at` indexes still fit.
      const space = message.indexOf(' ');
      const lengths = message.slice(0, space).split(',').filter(Boolean);
      this.text = message.slice(space + 1);
      this.parts = lengths.map((length) => new Uint8Array(Number(length)));
      this.gaps = this.parts.flatMap(piecesOf);
    } else {
      // Pieces carry no index: each goes into the first open gap. They have to arrive in the order
      // of sending, with no other packet in between.
      this.gaps.shift()?.set(message);
    }
    if (this.gaps.length > 0) return null;
    const { text, parts } = this;
    this.text = '';
    this.parts = [];
    return { value: unpack({ text, parts }), parts };
  }
}

export function writePacket(value: unknown, send: (message: string | Uint8Array) => void): void {
  const { text, parts } = pack(value);
  // The lengths go first, because the reader allocates its parts from them before any bytes
  // arrive. Joining the array with commas is what read splits again.
  send(`${parts.map((part) => part.length)} ${text}`);
  for (const piece of parts.flatMap(piecesOf)) send(piece);
}
