/*
 * Checks the rules for a new value: which forms are refused and with what message, how a start is
 * fitted to its range, and what a change of kind resets. The table lays small changes over the
 * empty form, so a row states just what matters to it.
 */
import { expect, test } from 'vitest';
import { runtimeBoundNames } from '../draft/valueClashes';
import {
  emptyValueForm,
  type NewValueForm,
  validateNewValue,
  valueFromForm,
  withKind,
} from './newValue';

/**
 * The symbol is deliberately not what the name would give, so that one row can clash by name ('RIM
 * LIGHT') and another by symbol ('Rim').
 */
const existing = [{ name: 'Rim light', symbol: 'rim' }];

// A row without a message expects the form to pass. The first row also has a minimum of 2 above
// the maximum of 1, yet expects the name message, which pins the order of the checks.
test.each<[string, Partial<NewValueForm>, string?]>([
  ['only spaces', { name: '  ', min: 2 }, 'Give it a name.'],
  ['a digit first', { name: '2 glow' }, 'That name cannot become a GLSL symbol.'],
  ['a beginning that GLSL keeps', { name: 'gl_glow' }, 'That name cannot become a GLSL symbol.'],
  ['a hyphen', { name: 'glow-amount' }, 'That name cannot become a GLSL symbol.'],
  [
    'a name in another case',
    { name: 'RIM LIGHT' },
    'This pass already has a Rim light. Pick another name.',
  ],
  [
    'a symbol of another name',
    { name: 'Rim' },
    'This pass already has a Rim light. Pick another name.',
  ],
  [
    'a name of the runtime',
    { name: 'Time' },
    '‘time’ is a name the runtime binds itself. Pick another.',
  ],
  ['an empty range', { name: 'a', min: 1 }, 'The range has to go up.'],
  ['a step of zero', { name: 'a', step: 0 }, 'The step has to be more than zero.'],
  ['no colour', { name: 'a', kind: 'colour', value: 'red' }, 'Six hex digits, like #4CC2FF.'],
  [
    'an image',
    { name: 'a', kind: 'texture', value: '' },
    'Images come in through the inputs list.',
  ],
  ['a range that is not asked for', { name: 'Glow 2', kind: 'bool', value: true, min: 1 }],
])('%s', (_, change, message) => {
  const check = validateNewValue(
    { ...emptyValueForm, ...change },
    existing,
    runtimeBoundNames('post'),
  );
  expect(check.ok ? undefined : check.message).toBe(message);
});

test('a number starts inside the range that was set after it', () => {
  // The value is still the 0.5 of the empty form, below the new minimum, so the stored default has
  // to come out as 2.
  const form = { ...emptyValueForm, name: 'Rings', min: 2, max: 8 };
  expect(valueFromForm(form)).toMatchObject({ default: 2, min: 2, max: 8 });
});

test('another kind brings its own start and range, and a colour carries none', () => {
  const int = withKind({ ...emptyValueForm, name: ' Rim light ' }, 'int');
  expect(int).toMatchObject({ value: 2, min: 0, max: 10, step: 1 });
  // Starts from the int form, which has a range, to show that the range is dropped when the value
  // is built and that the spaces around the name are trimmed.
  const value = valueFromForm(withKind(int, 'colour'));
  expect(value).toMatchObject({ name: 'Rim light', symbol: 'rimLight', default: '#4CC2FF' });
  expect(value).not.toHaveProperty('min');
});
