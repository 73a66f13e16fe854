/*
 * Checks the path from a starter to a draft: which starters a place offers, how names and
 * displayed values are turned into file names, symbols and defaults, and what the author is told
 * about them. Most cases build a draft or value through the real starter code and compare the
 * resulting texts word for word, so a change of wording has to be made here too.
 */
import { expect, test } from 'vitest';
import { headerSymbolFromName } from '../contract/symbolFromName';
import {
  defaultStarterForPlacement,
  findStarterShader,
  STARTER_SHADERS,
  startersForPlacement,
} from '../starters/starterShaders';
import { draftFromStarter, starterValueToDraftValue } from './createShaderDraft';
import { shaderBaseName } from './draftNames';
import { missingRequirementMessage, missingRequirements } from './requirements';
import { isResourceAvailableAt } from './resources';
import type { ShaderDraft, ShaderPlacement, ShaderValue } from './shaderDraft';
import { runtimeBoundValueClashes } from './valueClashes';
import { valueDescription, valueSummary } from './valueText';

/**
 * The overrides come last, so they win over what the starter sets.
 */
function draftFrom(starterId: string, attach: ShaderPlacement, more: Partial<ShaderDraft> = {}) {
  return { ...draftFromStarter(findStarterShader(starterId)!, attach), ...more };
}

test('each place offers its own starters, the hair those of the camera too', () => {
  expect(new Set(STARTER_SHADERS.map(({ id }) => id)).size).toBe(STARTER_SHADERS.length);
  const [hair, camera] = [startersForPlacement('hair'), startersForPlacement('camera')];
  // The hair list must end with the whole camera list in the same order. The length check below
  // makes sure that something of its own comes before it.
  expect(hair.slice(-camera.length)).toEqual(camera);
  expect(hair.length).toBeGreaterThan(camera.length);
  expect(
    (['mask', 'post', 'hair', 'bg'] as const).map(
      (place) => defaultStarterForPlacement(place).name,
    ),
  ).toEqual(['Mask passthrough', 'Final colour grade', 'Hair tint', 'Colour adjustment']);
});

// Characters outside plain letters and digits become underscores, and those at the ends go: "Été
// 2" loses both accented letters and leaves t_2. A name of which nothing remains falls back to
// new_pass.
test.each([
  [' My Glow!! ', 'my_glow'],
  ['__', 'new_pass'],
  ['', 'new_pass'],
  ['Été 2', 't_2'],
])('"%s" is saved as %s', (name, base) => expect(shaderBaseName(name)).toBe(base));

// A slider's maximum grows to twice a large default, so 2.0 gets 0 – 4, while 0.35 stays within 0
// – 1. The int keeps 2.5 in the draft and is rounded in the summary alone. A colour that isn't a
// hex code falls back to the default of its kind.
test.each([
  ['float', '2.0', { default: 2, min: 0, max: 4, step: 0.01 }, '0 – 4 · 2.00'],
  ['float', '0.35', { default: 0.35, min: 0, max: 1 }, '0 – 1 · 0.35'],
  ['int', '2.5', { default: 2.5, max: 5, step: 1 }, '0 – 5 · 3'],
  ['vec2', '0.5', { default: [0.5, 0.5] }, '0.50, 0.50'],
  ['vec2', '1.0, 0.2', { default: [1, 0.2] }, '1.00, 0.20'],
  ['colour', 'red', { default: '#4CC2FF' }, '#4CC2FF'],
  ['bool', 'on', { default: false }, 'off'],
  ['texture', 'x', { default: '' }, 'none yet'],
] as const)('a starter value %s %s', (kind, display, expected, summary) => {
  // A GLSL identifier can't start with a digit, hence the v in front of 3dDepth.
  const value = starterValueToDraftValue({ name: '3D depth', kind, display });
  expect(value).toMatchObject({
    symbol: 'v3dDepth',
    origin: 'starter',
    appPublic: true,
    ...expected,
  });
  expect(valueSummary(value)).toBe(summary);
});

test('a value is described in sentences', () => {
  const value = starterValueToDraftValue({ name: 'Speed', kind: 'float', display: '2' });
  expect(valueDescription(value)).toBe(
    'A slider on the layer · 0 – 4, starts at 2.00. Your app can set it too.',
  );
  expect(valueDescription({ ...value, appPublic: false, reactionDrivable: true })).toBe(
    'A slider on the layer · 0 – 4, starts at 2.00. Studio-only — your app cannot set it. A reaction can drive it.',
  );
});

test('a draft says what its starter lacks', () => {
  // Switches on face, person and fb except for the keys given. The inputs stay empty, so img is
  // missing whenever a starter requires it.
  const without = (...keys: string[]) => ({
    resources: Object.fromEntries(
      ['face', 'person', 'fb'].map((key) => [key, !keys.includes(key)]),
    ),
    inputs: [],
  });
  const messageWithout = (requires: Parameters<typeof missingRequirements>[0], ...keys: string[]) =>
    missingRequirementMessage(missingRequirements(requires, without(...keys)));
  expect(messageWithout(['face', 'img'])).toBe(
    'Choose an image or sequence/video input before creating this shader.',
  );
  expect(messageWithout(['face', 'img', 'person'], 'face', 'person')).toBe(
    'Choose an image or sequence/video input, and turn face landmarks and the person cut-out back on before creating this shader.',
  );
  expect(messageWithout(['face', 'fb'], 'face', 'fb')).toBe(
    'This starter needs face landmarks and its own last frame. Turn it back on, or pick a different starter.',
  );
  expect(messageWithout(['face'])).toBe('');
});

test('resources depend on the place', () => {
  // toEqual leaves no room for further resources that are switched on: the place contributes its
  // cut-out and nothing else.
  expect(draftFrom('t19', 'bg').resources).toEqual({ person: true });
  expect(draftFrom('t12', 'hair').resources).toEqual({ hair: true });
  expect(isResourceAvailableAt('face', 'post_3d')).toBe(true);
  expect(isResourceAvailableAt('hist', 'post_3d')).toBe(false);
});

test('a value that the runtime overwrites is pointed out', () => {
  const value = starterValueToDraftValue({
    name: 'Time',
    kind: 'float',
    display: '1',
  }) as ShaderValue;
  // The clashes below rest on this symbol, as they are found by symbol and not by the name shown.
  expect(headerSymbolFromName('Time')).toBe('time');
  // These three places cover the three attach points pre_3d, post_3d and face_mask.
  for (const place of ['bg', 'post', 'mask'] as const) {
    expect(runtimeBoundValueClashes([value], place)).toMatchObject([{ valueId: value.id }]);
  }
});
