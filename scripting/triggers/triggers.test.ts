/*
 * Pins down the helpers behind the trigger editors: sorting signals by cost, mapping a signal
 * through a range, finding free names and reading stored trigger records. Each test calls the
 * functions directly on plain values, so nothing is rendered and no state passes from one test to
 * the next.
 */
import { expect, test } from 'vitest';
import { mapContinuousSignal } from './continuousSignal';
import { readRunningTrigger, readTriggerSettings } from './faceSignalTrigger';
import { addNamedTrigger } from './namedTriggers';
import { isBlendshapeSignal, isDerivedSignal, otherBlendshapeSignals } from './signals';
import { containsIdentifier, uniqueUniformName } from './triggerUniform';

test('a signal is free, costs inference, or is none', () => {
  const kinds = ['blinkLeft', 'jawOpen', 'mouthSmile_L', ''].map((name) => [
    isDerivedSignal(name),
    isBlendshapeSignal(name),
  ]);
  expect(kinds).toEqual([
    [true, false],
    [false, true],
    [false, true],
    [false, false],
  ]);
  expect(otherBlendshapeSignals).toHaveLength(32);
});

test('a continuous binding eases through its range, and switches without one', () => {
  // With the range 0.15 to 0.8, the input 0.475 lies halfway: (0.475 - 0.15) / 0.65 = 0.5. The
  // values outside show that the ends are held at 0 and 1.
  expect([0.1, 0.15, 0.475, 0.8, 1].map((v) => mapContinuousSignal(0.15, 0.8, v))).toEqual([
    0,
    0,
    expect.closeTo(0.5),
    1,
    1,
  ]);
  // Equal bounds must not end in a division by zero; the bound itself already counts as on.
  expect([0.49, 0.5].map((v) => mapContinuousSignal(0.5, 0.5, v))).toEqual([0, 1]);
});

test('uniform names are made unique, and read as whole words', () => {
  // Holds u_trigger and u_trigger2 to u_trigger99, so every number the loop tries is used up and
  // only the timestamp form is left.
  const taken = ['u_trigger', ...Array.from({ length: 98 }, (_, index) => `u_trigger${index + 2}`)];
  expect(uniqueUniformName('u_trigger', taken.slice(0, 2))).toBe('u_trigger3');
  expect(uniqueUniformName('u_trigger', taken)).toMatch(/^u_trigger_\d+$/);
  expect(containsIdentifier('x = u_trigger*2.0;', 'u_trigger')).toBe(true);
  expect(containsIdentifier('float u_trigger2;', 'u_trigger')).toBe(false);
  expect(containsIdentifier('anything', '')).toBe(false);
});

test('a named trigger gets a free name, and the old list of triggers takes none', () => {
  const trigger = { binding: 'event' } as const;
  const once = addNamedTrigger({}, 'my sticker_reaction', trigger);
  const twice = addNamedTrigger(once!.manifest, 'my sticker_reaction', trigger);
  expect(twice).toEqual({
    name: 'my_sticker_reaction_2',
    manifest: { triggers: { my_sticker_reaction: trigger, my_sticker_reaction_2: trigger } },
  });
  // Every plain object inherits a constructor property, so the lookup must not mistake it for a
  // trigger that exists.
  expect(addNamedTrigger({}, 'constructor', trigger)?.name).toBe('constructor');
  // Here triggers is an array, not a record by name, so there is no place for a name.
  const old = { triggers: [{ uniform: 'glow' }] } as never;
  expect(addNamedTrigger(old, 'clip_trigger', trigger)).toBeNull();
});

test('the words of a trigger are read in any spelling, and unknown ones count as missing', () => {
  const stored = { binding: 'Event', gesture: 'WINK', eye: 'LEFT', mode: 'pingpong' };
  const read = { binding: 'event', gesture: 'wink', eye: 'left', mode: 'pingPong' };
  const unknown = { binding: 'smile', gesture: 'nod', eye: 'third', mode: 7 };
  const usual = { binding: 'continuous', gesture: 'longBlink', eye: 'either', mode: 'toggle' };
  for (const readTrigger of [readTriggerSettings, readRunningTrigger]) {
    expect(readTrigger(stored)).toMatchObject(read);
    expect(readTrigger(unknown)).toMatchObject(usual);
  }
  // A record that was only begun is bound to nothing yet, though it would run.
  expect(readTriggerSettings({})).toMatchObject({ ...usual, binding: 'none', signal: '' });
  // The two readers part only here: the running one falls back to continuous where the settings
  // one says none.
  expect(readRunningTrigger({})).toMatchObject({ ...usual, signal: '' });
});
