/*
 * Synthesises three very short sounds as WAV files. Each sound is a function from seconds to a
 * level, which the shared writer samples in order from start to end, limits and stores. Noise
 * comes from a seeded generator, so the same bytes result each time.
 */
import { seededRandom } from './random';

const samplesPerSecond = 8000;
/**
 * 960 samples at 8000 a second last 0.12 seconds.
 */
const sampleCount = 960;
const duration = sampleCount / samplesPerSecond;

const wave = (frequency: number, seconds: number) => Math.sin(2 * Math.PI * frequency * seconds);

/** A soft chord whose notes fit the clip a whole number of times, so that it loops without a click. */
export const ambienceFile = () =>
  wavFile((seconds) => {
    const notes = [26, 39, 52, 65].map((cycles) => wave(cycles / duration, seconds));
    const swell = 0.75 + 0.25 * wave(1 / duration, seconds);
    // The notes weigh 1/2, 1/3, 1/4 and 1/5, about 1.28 together, so the level stays below 0.9 and
    // is not clipped.
    return swell * notes.reduce((sum, note, i) => sum + note / (i + 2), 0) * 0.7;
  });

/** A drum: a falling thump under a short crack of noise. */
export function hitFile() {
  // Created anew for each file, so that its noise starts from the same point.
  const random = seededRandom(3);
  return wavFile((seconds) => {
    // The frequency falls while the time it is multiplied by grows, so the pitch drops twice as
    // fast as the factor suggests: from 150 Hz to about 49 Hz at the end.
    const thump = wave(150 - 420 * seconds, seconds) * Math.exp(-seconds * 22);
    const crack = (random() * 2 - 1) * Math.exp(-seconds * 110);
    return (thump * 0.7 + crack * 0.35) * fadeOut(seconds);
  });
}

/** Two bright notes, the second a fifth higher. */
export const stingFile = () =>
  wavFile((seconds) => {
    const note = (from: number, frequency: number) => {
      const since = seconds - from;
      if (since < 0) return 0;
      const tone = wave(frequency, since) + 0.35 * wave(frequency * 2, since);
      // The note rises over 2 milliseconds, since a sudden start would click, and then dies away.
      return tone * Math.min(1, since * 500) * Math.exp(-since * 24);
    };
    return (note(0, 784) + note(0.045, 1175)) * 0.5 * fadeOut(seconds);
  });

/**
 * Full level until the last sixtieth of a second, then a straight line down to 0 at the end.
 */
const fadeOut = (seconds: number) => Math.min(1, (duration - seconds) * 60);

/** 16-bit PCM, one channel. */
function wavFile(level: (seconds: number) => number): Uint8Array {
  const bytes = new Uint8Array(44 + sampleCount * 2);
  const view = new DataView(bytes.buffer);
  const word = (at: number, text: string) => bytes.set(new TextEncoder().encode(text), at);
  word(0, 'RIFF');
  // WAV numbers are little-endian, hence the true in each call. The size leaves out the first 8
  // bytes.
  view.setUint32(4, bytes.length - 8, true);
  word(8, 'WAVEfmt ');
  view.setUint32(16, 16, true);
  view.setUint16(20, 1, true);
  view.setUint16(22, 1, true);
  view.setUint32(24, samplesPerSecond, true);
  view.setUint32(28, samplesPerSecond * 2, true);
  view.setUint16(32, 2, true);
  view.setUint16(34, 16, true);
  word(36, 'data');
  view.setUint32(40, sampleCount * 2, true);
  for (let i = 0; i < sampleCount; i++) {
    // Limited before it is stored, since a 16-bit write would wrap a value that is too large round
    // to the opposite sign.
    const value = Math.max(-1, Math.min(1, level(i / samplesPerSecond)));
    view.setInt16(44 + i * 2, Math.round(value * 32767), true);
  }
  return bytes;
}
