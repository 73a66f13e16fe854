/** A GLB of the given document and data, written without the program's own writer. */
export function buildGlb(json: unknown, binary?: Uint8Array): Uint8Array<ArrayBuffer> {
  // A string is written unchanged, which lets a test store broken JSON.
  const text = new TextEncoder().encode(typeof json === 'string' ? json : JSON.stringify(json));
  const chunks = [
    { type: 'JSON', data: text, filler: 0x20 },
    ...(binary ? [{ type: 'BIN\0', data: binary, filler: 0 }] : []),
  ];
  const parts = chunks.map(({ type, data, filler }) => {
    // Chunks fill up to a multiple of four bytes, JSON with spaces and binary data with zeros:
    // three bytes of text get one space.
    const padded = new Uint8Array(Math.ceil(data.length / 4) * 4).fill(filler);
    padded.set(data);
    return [word(padded.length), new TextEncoder().encode(type), padded];
  });
  const body = parts.flat();
  // Starts from the 12 header bytes: magic, version and total length.
  const total = body.reduce((sum, part) => sum + part.length, 12);
  return concatenate([new TextEncoder().encode('glTF'), word(2), word(total), ...body]);
}

/**
 * Uses the platform's byte order, which has to be little-endian for a GLB.
 */
const word = (value: number) => new Uint8Array(Uint32Array.of(value).buffer);

export function concatenate(parts: readonly Uint8Array[]): Uint8Array<ArrayBuffer> {
  const whole = new Uint8Array(parts.reduce((sum, part) => sum + part.length, 0));
  let at = 0;
  for (const part of parts) {
    whole.set(part, at);
    at += part.length;
  }
  return whole;
}
