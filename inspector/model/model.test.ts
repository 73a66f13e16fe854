/*
 * Checks the manifest functions behind the model editor without any interface: starting clips on
 * triggers or on load, binding shapes, and the one-line summaries. The functions return a manifest
 * and leave their input alone, so the tests feed one result into the next call.
 */
import { expect, test } from 'vitest';
import type { JsonObject } from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import { defaultDissolve } from '../../scene/materialFx';
import { startClipOnLoad, startClipOnTrigger } from './clipTrigger';
import { materialEffectSummary } from './materialEffectSummary';
import { bindShapes, shapeBindingSummary } from './shapeBindings';

/**
 * Puts the key into the pointer as it is, which suits plain keys such as `hat`; a key with a slash
 * would need escaping.
 */
const clipOf = (key: string) => `/assets/${key}/animation`;

/**
 * The cast lets a test give only the parts of a manifest it needs.
 */
function filterWith(entries: Readonly<Record<string, JsonObject>>, rest: JsonObject = {}) {
  return { assets: entries, ...rest } as FilterManifest;
}

test('each clip gets a trigger of its own, which goes with its last user', () => {
  const animation = { clip: 'Wave' };
  // `cat` has no animation yet; starting it on a trigger creates one.
  const one = startClipOnTrigger(filterWith({ hat: { animation }, cat: {} }), clipOf('hat'));
  const both = startClipOnTrigger(one, clipOf('cat'));
  expect(both.assets?.cat?.animation).toMatchObject({ when: 'clip_trigger_2', autoplay: false });
  expect(both.metadata?.faceTrackingRequired).toBe(true);

  // The layer also listens to `clip_trigger`, the trigger that `hat` was given.
  const layers = [{ id: 'logo', type: 'media', triggers: [{ when: 'clip_trigger' }] }] as const;
  const shared = { ...both, layers };
  const released = startClipOnLoad(startClipOnLoad(shared, clipOf('hat')), clipOf('cat'));
  // Both clips let go, but only `clip_trigger_2` disappears, since the layer still uses the other.
  expect(Object.keys(released.triggers ?? {})).toEqual(['clip_trigger']);
  expect(released.assets?.hat?.animation).toEqual({ clip: 'Wave', autoplay: true });
});

test('the older form of a trigger is taken over', () => {
  // The older form names a signal in `trigger`. `toggle_direction` becomes the action `reverse`,
  // both old keys go, and `loop` stays.
  const animation = { trigger: 'blink', type: 'toggle_direction', loop: true };
  const converted = startClipOnTrigger(filterWith({ hat: { animation } }), clipOf('hat'));
  expect(converted.assets?.hat?.animation).toEqual({
    loop: true,
    when: 'clip_trigger',
    action: 'reverse',
    autoplay: false,
  });
});

test('a filter without room for a named trigger stays as it is', () => {
  // Here `triggers` is an array and has no names to add to. `toBe` demands the same manifest
  // object back, not an equal copy.
  const manifest = filterWith({ hat: {} }, { triggers: [{ uniform: 'u_open' }] });
  expect(startClipOnTrigger(manifest, clipOf('hat'))).toBe(manifest);
});

test('binding a shape leaves the others alone, and the last one takes the map along', () => {
  const blendshapes = { Brow: 'written by hand', Jaw: ['jawOpen'] };
  const manifest = filterWith({ 'a/b': { blendshapes } });
  // In a JSON pointer a slash inside a key is written `~1`, so this reaches the entry `a/b`. The
  // empty list removes `Jaw`, while `Brow` isn't among the changes and keeps its text, though that
  // is no list of bindings.
  const bound = bindShapes(manifest, '/assets/a~1b', { Jaw: [], Lid: ['eyeBlinkLeft'] });
  expect(bound.assets?.['a/b']).toEqual({
    blendshapes: { Brow: 'written by hand', Lid: ['eyeBlinkLeft'] },
  });
  // With the last shape gone, the entry loses its `blendshapes` key instead of keeping an empty
  // map.
  const emptied = bindShapes(bound, '/assets/a~1b', { Brow: [], Lid: [] });
  expect(emptied.assets?.['a/b']).toEqual({});
});

test('shapes and materials say in a line what moves and changes them', () => {
  // `Neutral` matches only the resting face, which counts as no driver. A weight of 1 goes
  // unmentioned, a weight of 2 shows as ×2.
  expect([
    shapeBindingSummary('JawOpen', []),
    shapeBindingSummary('Neutral', []),
    shapeBindingSummary('Jaw', ['jawOpen', { source: 'cheekPuff', weight: 2 }]),
  ]).toEqual(['matched by name', 'nothing drives it', 'jawOpen · cheekPuff ×2']);

  // The `event` binding gives the gesture wording, and 0.456 rounds to 46%. A dissolve with no
  // trigger, or with the default settings, reads simply "dissolve".
  const dissolve = { enabled: true, trigger: { binding: 'event' } };
  expect([
    materialEffectSummary(undefined),
    materialEffectSummary({}),
    materialEffectSummary({ preset: 'ghost', opacity: 0.456, dissolve }),
    materialEffectSummary({ dissolve: { enabled: true } }),
    materialEffectSummary({ dissolve: { ...defaultDissolve(), enabled: true } }),
  ]).toEqual([
    'no effects yet',
    'set up, nothing changed yet',
    'ghost · reveals on a gesture · 46% opacity',
    'dissolve',
    'dissolve',
  ]);
});
