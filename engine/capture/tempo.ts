/** As many different pictures as a moving clip needs in each of its seconds. */
const smoothRate = 24;
/** Slower, an export would take too long. */
const slowestTempo = 1 / 8;

/** How fast a clip may play while it is recorded, for an engine that draws so many pictures a second. */
export const recordingTempo = (picturesPerSecond: number): number =>
  Math.min(1, Math.max(slowestTempo, picturesPerSecond / smoothRate));

/** The recording's own measure of time: nanoseconds for one of its ticks. */
const timestampScale = [0x2a, 0xd7, 0xb1];
const searchedBytes = 4096;

/** Brings a recording that was made at another tempo back to its own. */
export function restoreTempo(webm: Uint8Array, tempo: number): Uint8Array {
  if (tempo === 1) return webm;
  const head = webm.subarray(0, searchedBytes);
  const at = head.findIndex((_, i) => timestampScale.every((byte, j) => head[i + j] === byte));
  // The size follows, its first bit set; then the value, the highest byte first.
  const length = (webm[at + 3] ?? 0) & 0x7f;
  if (at < 0 || length < 1 || length > 8) throw new Error('The recording states no time scale.');
  const restored = webm.slice();
  const value = restored.subarray(at + 4, at + 4 + length);
  let ticks = Math.round(value.reduce((sum, byte) => sum * 256 + byte, 0) * tempo);
  for (let i = length - 1; i >= 0; i -= 1) {
    value[i] = ticks % 256;
    ticks = Math.floor(ticks / 256);
  }
  return restored;
}
