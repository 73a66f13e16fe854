/*
 * Checks the path from a typed name to a declared value: the symbol made from it, the reasons for
 * refusing it, and the defaults and range that a new value starts with. A message of undefined in
 * the refusal table means that the name is accepted.
 */
import { expect, test } from 'vitest';
import {
  checkMaskValueName,
  formatMaskValueDefault,
  maskValueDeclaration,
  maskValueSymbol,
  newMaskValue,
} from './maskValues';

test.each([
  ['Speed', 'speed'],
  [' Glow amount ', 'glowAmount'],
  ['3 rings', 'v3Rings'],
  ['Größe!', 'gre'],
  ['?!', ''],
])('the name "%s" becomes "%s"', (name, symbol) => {
  expect(maskValueSymbol(name)).toBe(symbol);
});

test.each([
  ['U Texture', undefined],
  ['v uv', undefined],
  ['Out colour', undefined],
  ['Speed 2', undefined],
  ['U_TEXTURE', 'u_texture is one of the twenty names'],
  ['v_uv', 'v_uv is one of'],
  ['Tint', 'tint is written for you'],
  ['Distance', 'Shaders use distance for something else.'],
  ['gl_x', 'Shaders use gl_x'],
  ['speed', 'This shader already declares speed.'],
  ['…', 'Give it a name.'],
])('the name "%s" is refused with: %s', (name, message) => {
  // The one declared value has the symbol speed, so "speed" is a duplicate while "Speed 2" becomes
  // speed2 and passes.
  const check = checkMaskValueName(name, [newMaskValue('Speed', 'float')]);
  if (message)
    expect(check).toMatchObject({ ok: false, message: expect.stringContaining(message) });
  else expect(check).toEqual({ ok: true });
});

test('new values carry what their controls need', () => {
  const glow = newMaskValue(' Glow ', 'color');
  expect(maskValueDeclaration(glow)).toBe('vec3 glow');
  expect(formatMaskValueDefault(glow)).toBe('0.30, 0.76, 1.00');
  const count = newMaskValue('Count', 'int');
  expect(count).toMatchObject({ displayName: 'Count', max: 10, step: 1, reactionDrivable: true });
  expect(formatMaskValueDefault(count)).toBe('1');
  // Both values may be made within one millisecond, so the counter in the id has to tell them
  // apart.
  expect(count.id).not.toBe(glow.id);
});
