/*
 * Drives a clip with a made-up blink signal, one second a frame, and reads its progress off the
 * model's height.
 */
import { AnimationClip, NumberKeyframeTrack, Object3D } from 'three';
import { expect, test } from 'vitest';
import type { FaceSignals } from '../signals/faceSignals';
import { FilterTriggers } from '../signals/filterTriggers';
import { ModelClip } from './modelClip';

test('a clip of the older form waits for a blink, and turns around at the next', () => {
  const model = new Object3D();
  // Height equals clip time, so the expected numbers are times.
  const rise = new NumberKeyframeTrack('.position[y]', [0, 10], [0, 10]);
  const clips = [{ name: 'Rise', animation: new AnimationClip('Rise', 10, [rise]) }];
  const triggers = new FilterTriggers({}, () => undefined);
  const animation = { trigger: 'blink', type: 'toggle_direction', autoplay: false };
  const clip = new ModelClip(model, clips, animation, triggers, '/assets/hat');
  const heightAfter = (blink: number) => {
    const signals = { read: () => blink } as unknown as FaceSignals;
    triggers.update(signals, 1);
    clip.update(1);
    return model.position.y;
  };
  // The first blink starts the waiting clip forwards within the same frame; the second turns it
  // around at 3.
  expect([0, 1, 0, 0, 1, 0].map(heightAfter)).toEqual([0, 1, 2, 3, 2, 1]);
});
