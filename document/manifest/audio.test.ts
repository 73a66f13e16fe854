/*
 * Runs the audio edits on small manifests and compares the blocks they leave behind. An edit hands
 * back a manifest that the next call takes, so several tests follow one sound through successive
 * changes. Requests that name a sound answer with an `ok` flag, and a refusal carries its reason.
 */
import { expect, test } from 'vitest';
import type { FilterManifest } from '../filterManifest';
import {
  removeAudioTrack,
  setAudioGestureTrigger,
  setAudioTrackAsset,
  setAudioTrackPlayback,
  updateAudioTrack,
} from './audio';
import { gestureTriggerFor } from './gestureTriggers';

/**
 * The picture's file is named like the sound's, and `Audio` is capitalised: choosing a sound has
 * to go by type, whatever its case.
 */
const manifest: FilterManifest = {
  assets: {
    picture: { type: 'image', file: 'boing.png' },
    boing: { type: 'Audio', file: 'assets/boing.mp3' },
    song: { type: 'music', file: 'tune.wav' },
  },
};

test.each([
  [' Double_Blink ', { gesture: 'doubleblink' }],
  ['double-blink', { gesture: 'doubleblink' }],
  ['blink', { gesture: 'longblink' }],
  ['long blink', { gesture: 'longblink' }],
  ['wink', { gesture: 'wink' }],
  ['kiss', { gesture: 'raw', signal: 'mouthPucker', onThreshold: 0.5, offThreshold: 0.35 }],
])('the word "%s" names a gesture', (word, trigger) => {
  expect(gestureTriggerFor(word)).toEqual({ binding: 'event', mode: 'oneshot', ...trigger });
});

test('a sound listens to one gesture', () => {
  // `BOING` finds the key `boing`, and the volume 3 is cut to the upper limit 2.
  const first = setAudioGestureTrigger(manifest, { asset: 'BOING', gesture: 'wink', volume: 3 });
  expect(first).toMatchObject({ ok: true, asset: 'boing', gesture: 'wink' });
  // Narrows the union for TypeScript; the line above has already failed if the request was
  // refused.
  if (!first.ok) return;
  expect(first.manifest.audio?.triggers).toMatchObject([{ asset: 'boing', volume: 2 }]);
  expect(first.manifest.metadata).toEqual({ faceTrackingRequired: true });
  // Without an asset the first sound is taken, `boing` again, so its wink trigger is replaced and
  // the volume falls back to 1.
  const second = setAudioGestureTrigger(first.manifest, { gesture: 'Kiss' });
  expect(second.ok && second.manifest.audio?.triggers).toMatchObject([
    { asset: 'boing', trigger: { signal: 'mouthPucker' }, volume: 1 },
  ]);
  expect(second.ok && second.manifest.metadata?.blendshapesRequired).toBe(true);
});

test('requests that can not be met say why', () => {
  expect(setAudioTrackPlayback({}, {})).toEqual({ ok: false, reason: 'no-audio' });
  // The key exists but belongs to an image, so it is refused, with the blanks trimmed from the
  // answer.
  expect(setAudioTrackPlayback(manifest, { asset: ' picture ' })).toEqual({
    ok: false,
    reason: 'no-asset',
    asset: 'picture',
    available: ['boing', 'song'],
  });
  expect(setAudioGestureTrigger(manifest, { gesture: 'nod' })).toMatchObject({
    reason: 'bad-gesture',
    gesture: 'nod',
  });
});

test('playback adds the track it needs and reads it back', () => {
  // The file name leads to the key `song`; -1 is raised to 0 and 1.5 cut to 1.
  const added = setAudioTrackPlayback(manifest, {
    asset: 'tune.wav',
    volume: -1,
    masterVolume: 1.5,
  });
  expect(added).toMatchObject({ asset: 'song', playing: true, loop: false, volume: 0 });
  if (!added.ok) return;
  expect(added.manifest.audio).toEqual({
    tracks: [{ asset: 'song', autoplay: true, loop: false, volume: 0 }],
    masterVolume: 1,
  });
  // Switching off only clears `autoplay`; the track stays in the list.
  const stopped = setAudioTrackPlayback(added.manifest, { asset: 'song', enabled: false });
  expect(stopped).toMatchObject({ playing: false });
  expect(stopped.ok && stopped.manifest.audio?.tracks).toHaveLength(1);
});

test('tracks may be bare keys', () => {
  const bare: FilterManifest = { audio: { tracks: ['boing', 'song'] } };
  expect(setAudioTrackPlayback({ ...manifest, ...bare }, {})).toMatchObject({ volume: 1 });
  // A bare key becomes an object as soon as it has a setting to hold, while its neighbour stays a
  // string.
  const edited = updateAudioTrack(bare, '/audio/tracks/0', { loop: true });
  expect(edited.audio?.tracks).toEqual([{ asset: 'boing', loop: true }, 'song']);
  expect(setAudioTrackAsset(edited, '/audio/tracks/1', 'x').audio?.tracks).toEqual([
    { asset: 'boing', loop: true },
    'x',
  ]);
  expect(removeAudioTrack(bare, '/audio/tracks/0').audio?.tracks).toEqual(['song']);
  expect(setAudioTrackAsset({}, '/audio/track', 'x').audio).toEqual({ track: 'x' });
});
