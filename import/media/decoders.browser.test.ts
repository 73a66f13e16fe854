/*
 * Runs the import decoders in a browser on fetched clips, an embedded GIF and generated files, and
 * checks the frames, lengths, sound and error texts that come back. Where the content of frames
 * matters, topRow turns the top pixels of each into letters, so that a sequence compares as short
 * text. Broken clips are built byte by byte inside their test, which also puts a fake host on the
 * window for a while.
 */
import { expect, test } from 'vitest';
import type { HostApi } from '../../bridge/channels';
import recordedUrl from '../../host/export/fixtures/recorded.webm?url';
import { decodeAudioToWav } from './decodeAudio';
import { decodeGifToPngFrames } from './decodeGifToPngFrames';
import {
  decodeVideoToPngFrames,
  framesFromHost,
  openVideoMeasurer,
  probeVideo,
} from './decodeVideo';
import portraitUrl from './fixtures/portrait.webm?url';
import { readPngSequence } from './pngSequence';

const load = async (url: string) => (await fetch(url)).blob();

/** "r", "g", "b" or "." for each pixel of the top row. */
async function topRow(png: Uint8Array): Promise<string> {
  const bitmap = await createImageBitmap(new Blob([png as BlobPart]));
  // One line high, so drawing the picture at 0, 0 keeps only its top row.
  const context = new OffscreenCanvas(bitmap.width, 1).getContext('2d')!;
  context.drawImage(bitmap, 0, 0);
  const { data } = context.getImageData(0, 0, bitmap.width, 1);
  return Array.from({ length: bitmap.width }, (_, x) => {
    const [r = 0, g = 0, b = 0, alpha = 0] = data.subarray(x * 4);
    // Alpha is asked first: a clear pixel reads as 0, 0, 0, which the comparison below would call
    // "b".
    if (alpha === 0) return '.';
    return r > g && r > b ? 'r' : g > b ? 'g' : 'b';
  }).join('');
}

// Red all over; then green on the right beside a transparent pixel, to be taken back; then blue on
// the left, to be cleared; then green on the right. No frame names a delay.
const patchedGif =
  'R0lGODlhAwABAJEAAAAAAP8AAAD/AAAA/yH/C05FVFNDQVBFMi4wAwEAAAAh+QQFAAAAACwAAAAAAwABAAACA0yYAgAh+QQNAAAAACwBAAAAAgABAAACAoQKACH5BAkAAAAALAAAAAABAAEAAAICXAEAIfkEBQAAAAAsAgAAAAEAAQAAAgJUAQA7';

test('a GIF becomes the pictures that a viewer sees', async () => {
  const bytes = Uint8Array.from(atob(patchedGif), (character) => character.charCodeAt(0));
  const { frames, info } = await decodeGifToPngFrames(bytes);
  expect(await Promise.all(frames.map(topRow))).toEqual(['rrr', 'rrg', 'brr', '.rg']);
  // Without a named delay a frame counts as 100 ms, so 4 frames last 400 ms, at 10 fps.
  expect(info).toEqual({ width: 3, height: 1, duration: 400, frameCount: 4, fps: 10, loop: true });
  // The lost 12 bytes reach into the last picture: it is dropped, and the three before it stay.
  const half = await decodeGifToPngFrames(bytes.subarray(0, -12));
  expect(await Promise.all(half.frames.map(topRow))).toEqual(['rrr', 'rrg', 'brr']);
  expect(half.info).toMatchObject({ duration: 300, frameCount: 3 });
  await expect(decodeGifToPngFrames(new Uint8Array(40))).rejects.toThrow('No frames found in GIF');
});

test('a clip is sampled evenly, at the wanted size', async () => {
  const clip = await load(portraitUrl);
  const { frames, info } = await decodeVideoToPngFrames(clip, {
    fps: 4,
    maxEdge: 48,
    startSeconds: 0.1,
    endSeconds: 2,
  });
  // The range of 1.9 seconds holds 7.6 steps at 4 fps, and 7 frames come of it.
  const colours = await Promise.all(frames.map(async (frame) => (await topRow(frame))[0]));
  expect(colours.join('')).toBe('rrrrbbb');
  // Fitting 54 by 96 into 48 gives 27 by 48, and the odd side becomes 28.
  expect(info).toMatchObject({ width: 28, height: 48, frameCount: 7, fps: 4 });

  // Without a range or rate, the 4 frames spread over the whole clip of about 2 seconds, hence
  // about 2 fps.
  const capped = await decodeVideoToPngFrames(clip, { maxFrames: 4 });
  expect(capped.info).toMatchObject({ width: 54, height: 96, frameCount: 4 });
  expect(capped.info.fps).toBeCloseTo(2, 1);
});

test('a recorded clip shows its real length', async () => {
  const { duration } = await probeVideo(await load(recordedUrl));
  // openVideo gives 0 for a length it can't find, and a player may report Infinity for a
  // recording; the two bounds turn both down.
  expect(duration).toBeGreaterThan(0.5);
  expect(duration).toBeLessThan(60);
});

test('a frame is measured as the PNG that it would be', async () => {
  const measurer = await openVideoMeasurer(await load(portraitUrl));
  // Both calls use one measurer, so the second waits for the first. Second 99 lies far past the
  // clip's end and must still give a size.
  const [small, large] = [
    await measurer.measure({ width: 28, height: 48 }, 1),
    await measurer.measure({ width: 540, height: 960 }, 99),
  ];
  measurer.dispose();
  expect(small).toBeGreaterThan(60);
  expect(large).toBeGreaterThan(small);
  await expect(probeVideo(new Blob(['no video']))).rejects.toThrow(
    'The file could not be opened as a video.',
  );
});

test('a clip that can’t be read says what kind it is, or that it is incomplete', async () => {
  // The length counts its own 4 bytes and the type's 4. As one character it stays a single byte in
  // the Blob's UTF-8 only below 128; the longest box here, moov, has 56.
  const box = (type: string, content: string) =>
    `${String.fromCharCode(0, 0, 0, 8 + content.length)}${type}${content}`;
  const table = (code: string) => box('stsd', `${'\0'.repeat(8)}\0\0\0\x08${code}`);
  // The sound's table stands first, so the search must go on past mp4a to name hvc1.
  const clip = box('ftyp', 'qt  ') + box('moov', table('mp4a') + table('hvc1'));
  await expect(probeVideo(new Blob([clip]))).rejects.toThrow(
    'It is H.265 (HEVC) video, which can’t be read here. Save it as MP4 with H.264 video first.',
  );
  // The mdat box claims 0x2000 bytes, which is 8192, while the whole clip has 60.
  const half = `${box('ftyp', 'isom')}\0\0\x20\0mdat${'\0'.repeat(40)}`;
  await expect(probeVideo(new Blob([half]))).rejects.toThrow('ends before the clip does');

  // The host fails with the encoder's words; the error shown must give the reason found in the
  // clip instead.
  const extractVideoSequence = async () =>
    ({ success: false, error: '[h264] no picture' }) as const;
  window.hostApi = { extractVideoSequence } as Partial<HostApi> as HostApi;
  const range = { startSeconds: 0, endSeconds: 1, maxFrames: 9, fps: 9, lines: null } as const;
  const options = { ...range, compression: 'lossless' } as const;
  const frames = framesFromHost(new Blob([half]), { path: '/half.mp4', fileName: 'half' }, options);
  await expect(frames).rejects.toThrow('ends before the clip does');
  // The tests of a file share one window, so the fake must not stay behind.
  delete window.hostApi;
});

test('the sound of a range becomes a WAV file; a silent clip has none', async () => {
  const sound = await decodeAudioToWav(await load(portraitUrl), {
    startSeconds: 0.5,
    endSeconds: 1,
  });
  const { wav, durationSeconds } = sound!;
  expect(durationSeconds).toBeCloseTo(0.5, 2);
  // The views count from the start of the buffer, so wav has to begin at its buffer's first byte.
  const header = new DataView(wav.buffer);
  expect(wav.byteLength - 44).toBe(header.getUint32(40, true));
  const samples = new Int16Array(wav.buffer, 44);
  expect(Math.max(...samples)).toBeGreaterThan(1000);
  const again = await decodeAudioToWav(new Blob([wav as BlobPart]));
  expect(again?.durationSeconds).toBeCloseTo(0.5, 2);
  expect(await decodeAudioToWav(await load(recordedUrl))).toBeNull();
});

test('frames of a folder play by their first number, then by name', async () => {
  const canvas = new OffscreenCanvas(6, 2);
  canvas.getContext('2d');
  const picture = await canvas.convertToBlob();
  const names = ['cam2_10.png', 'shot10.png', 'cam2_9.png', 'note.txt', 'intro.PNG'];
  // The name follows the picture's own bytes, where decoding ignores it, and later tells which
  // file a frame came from.
  const files = names.map((name) => new File([picture, name], name));
  const { frames, frameCount, width, height } = await readPngSequence(files, 'walk');
  const order = frames.map((frame) => new TextDecoder().decode(frame.slice(picture.size)));
  // The first numbers are 0 for intro, 2 for both cam2 files and 10 for shot10; the tie goes to 9
  // before 10. The text file holds a picture too, but its name rules it out.
  expect(order).toEqual(['intro.PNG', 'cam2_9.png', 'cam2_10.png', 'shot10.png']);
  expect({ frameCount, width, height }).toEqual({ frameCount: 4, width: 6, height: 2 });
});
