/**
 * Writes a 44-byte header and then the samples, all numbers little-endian whatever the machine's
 * own order.
 */
const headerBytes = 44;

/** A WAV file of interleaved 16-bit samples. */
export function encodeWav16(samples: Int16Array, rate: number, channels: number): Uint8Array {
  const dataBytes = samples.length * 2;
  const bytes = new Uint8Array(headerBytes + dataBytes);
  const view = new DataView(bytes.buffer);
  const writeText = (offset: number, text: string) =>
    bytes.set(new TextEncoder().encode(text), offset);
  writeText(0, 'RIFF');
  // Counts what follows this field: 36 header bytes and the samples.
  view.setUint32(4, headerBytes - 8 + dataBytes, true);
  writeText(8, 'WAVEfmt ');
  view.setUint32(16, 16, true);
  view.setUint16(20, 1, true);
  view.setUint16(22, channels, true);
  view.setUint32(24, rate, true);
  // Bytes per second: 48000 Hz in stereo gives 192000.
  view.setUint32(28, rate * channels * 2, true);
  view.setUint16(32, channels * 2, true);
  view.setUint16(34, 16, true);
  writeText(36, 'data');
  view.setUint32(40, dataBytes, true);
  for (const [index, sample] of samples.entries()) {
    view.setInt16(headerBytes + index * 2, sample, true);
  }
  return bytes;
}
