/*
 * Pins down how the name of a source video becomes that of the exported one.
 */
import { expect, test } from 'vitest';
import { exportVideoFileName } from './deliverableNames';

test.each([
  [undefined, 'model-video.mp4'],
  ['', 'model-video.mp4'],
  ['My clip (2).MP4', 'My_clip_2.MP4'],
  ['/films/take.one.mov', 'take.one.mp4'],
  ['C:\\films\\Take.Mp4', 'Take.Mp4'],
  ['ü.webm', 'model-video.mp4'],
])('%s is exported as %s', (source, exported) => {
  // Only an mp4 ending survives, in its own case.
  expect(exportVideoFileName(source)).toBe(exported);
});
