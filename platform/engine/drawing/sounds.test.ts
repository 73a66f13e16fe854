/*
 * Checks which sounds `Sounds` starts by itself, and how loud and whether looped, by taking the
 * commands queued in its constructor. No gesture fires and no script runs here.
 */
import { expect, test } from 'vitest';
import type { FilterManifest } from '../../../document/filterManifest';
import type { FilterFiles } from './media/filterMedia';
import { FilterTriggers } from './signals/filterTriggers';
import { Sounds } from './sounds';

const sound = { type: 'audio', file: 'a.wav' };

/** Key, volume and loop of what plays when the filter starts. */
function startOf(manifest: FilterManifest) {
  // Every key leads to the same entry and a single byte, so no sound is missing and silently
  // skipped.
  const files = { contents: { manifest }, entry: () => sound, bytes: () => new Uint8Array(1) };
  const triggers = new FilterTriggers(manifest, () => {});
  const commands = new Sounds(files as unknown as FilterFiles, triggers).takeCommands();
  return commands.flatMap((command) =>
    command.kind === 'play' ? [[command.key, command.volume, command.loops]] : [],
  );
}

test('every form of a track starts as its settings say', () => {
  const tracks = [
    { asset: 'bed', loop: true, volume: 3 },
    { track: 'hum' },
    { asset: 'late', autoplay: false },
    'bare',
  ];
  // A volume of 3 is cut to 2. An object track ignores the block's settings, while a bare name
  // takes its loop but not its volume.
  expect(startOf({ audio: { tracks, loop: true, volume: 0.5 } })).toEqual([
    ['bed', 2, true],
    ['hum', 1, false],
    ['bare', 1, true],
  ]);
  expect(startOf({ audio: { track: 'only', loop: true, volume: 0.5 } })).toEqual([
    ['only', 0.5, true],
  ]);
});

test('a sound without a track starts when its own entry says so', () => {
  const assets = { quiet: sound, rain: { ...sound, autoplay: true, volume: 0.3 } };
  // `quiet` doesn't say that it starts, and without a track the default is no.
  expect(startOf({ assets })).toEqual([['rain', 0.3, false]]);
});
