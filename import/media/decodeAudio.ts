/*
 * Decodes the sound of a file with the browser's audio decoder and writes the wanted range as
 * 16-bit WAV. Any failure on the way ends as null, the same answer as for an empty range.
 */
import { encodeWav16 } from './encodeWav16';

export interface WavSound {
  readonly wav: Uint8Array;
  readonly durationSeconds: number;
}

interface SoundRange {
  readonly startSeconds?: number;
  readonly endSeconds?: number;
}

/** The sound of an audio or video file, or of a range of it; null when it has none to give. */
export async function decodeAudioToWav(file: Blob, range?: SoundRange): Promise<WavSound | null> {
  try {
    return toWav(await decodeAudio(file), range);
  } catch {
    return null;
  }
}

async function decodeAudio(file: Blob): Promise<AudioBuffer> {
  const context = new AudioContext();
  try {
    // Awaited here so that the context is closed only after decoding has ended.
    return await context.decodeAudioData(await file.arrayBuffer());
  } finally {
    context.close().catch(() => {});
  }
}

function toWav(sound: AudioBuffer, { startSeconds = 0, endSeconds }: SoundRange = {}) {
  const { sampleRate, length, duration } = sound;
  // Further channels are dropped, not mixed in.
  const channels = Math.min(2, sound.numberOfChannels);
  const first = Math.max(0, Math.floor(startSeconds * sampleRate));
  // At 48000 Hz, 0.5 to 2 seconds gives samples 24000 to 96000, which is 1.5 seconds. An end past
  // the sound is cut to its length.
  const last = Math.min(length, Math.floor((endSeconds ?? duration) * sampleRate));
  if (channels === 0 || last <= first) return null;
  const samples = new Int16Array((last - first) * channels);
  for (let channel = 0; channel < channels; channel += 1) {
    const values = sound.getChannelData(channel).subarray(first, last);
    for (let index = 0; index < values.length; index += 1) {
      // Channels alternate: in stereo, sample 3 lands at 6 and 7.
      samples[index * channels + channel] = toInt16(values[index]!);
    }
  }
  const wav = encodeWav16(samples, sampleRate, channels);
  return { wav, durationSeconds: (last - first) / sampleRate };
}

/** Truncates toward zero when stored, as integers are. */
function toInt16(value: number): number {
  const clamped = Math.min(1, Math.max(-1, value));
  // The negative side reaches one step further: -1 gives -32768, 1 gives 32767.
  return clamped * (clamped < 0 ? 32768 : 32767);
}
