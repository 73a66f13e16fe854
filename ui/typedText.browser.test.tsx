/*
 * Checks in a real browser how fields that report late work with handOverTypedText. Each test
 * mounts a field, types into it, asks for the text while the field keeps the focus, then looks at
 * what was reported and what the box shows. The table of number boxes runs through two tests: what
 * is half typed must survive being asked for, and a value set from elsewhere must not be
 * overwritten when the field is left.
 */
import { type ReactNode, useState } from 'react';
import { flushSync } from 'react-dom';
import { afterEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { ColourPicker } from './controls/ColourPicker';
import { ControlSlider } from './controls/ControlSlider';
import { NumberField } from './controls/NumberField';
import { NumberInput } from './controls/NumberInput';
import { mount } from './testing/mount';
import { handOverTypedText } from './typedText';

afterEach(() => {
  vi.useRealTimers();
});

test('a field reports what was typed without being left, once the author rests', async () => {
  // Only the date is faked, since the rest is measured with Date.now(); real timers keep running
  // for the simulated input.
  vi.useFakeTimers({ toFake: ['Date'] });
  const change = vi.fn();
  const box = mount(<NumberField value={1.2345} onChange={change} />).querySelector('input')!;
  await userEvent.click(box);
  handOverTypedText();
  expect(change).not.toHaveBeenCalled();
  await userEvent.fill(box, '7');
  // No time has passed since the input event, and 0 is less than 5000, so nothing is handed over
  // yet.
  handOverTypedText(5000);
  expect(change).not.toHaveBeenCalled();
  vi.advanceTimersByTime(5000);
  handOverTypedText(5000);
  // The call before has already handed the text over and forgotten the field, so this one must not
  // report 7 again.
  handOverTypedText();
  expect(change.mock.calls).toEqual([[7]]);
  expect(document.activeElement).toBe(box);
});

const ignore = () => {};
const picker = { onCommit: ignore, onCancel: ignore, recents: [] };

type NumberBox = (props: { value: number; onChange: (value: number) => void }) => ReactNode;

const numberBoxes: readonly [string, typed: string, NumberBox][] = [
  ['number field', '1.', (props) => <NumberField {...props} />],
  ['number field with bounds', '1', (props) => <NumberField min={10} {...props} />],
  ['classic number box', '-', (props) => <NumberInput {...props} />],
  ['classic slider', '1.', (props) => <ControlSlider label="Size" {...props} />],
];

test.each<[string, typed: string, NumberBox]>([
  ...numberBoxes,
  ['colour code', '#12a', () => <ColourPicker {...picker} value="#000000" onChange={ignore} />],
])('what is half typed in a %s stays while its text is asked for', async (_, typed, Field) => {
  function Live() {
    const [value, setValue] = useState(20);
    return <Field value={value} onChange={setValue} />;
  }
  const box = mount(<Live />).querySelector('input')!;
  await userEvent.fill(box, typed);
  handOverTypedText();
  expect(box.value).toBe(typed);
  await userEvent.tab();
  expect(box.value).not.toBe(typed);
});

test.each(numberBoxes)(
  'a %s shows what its value becomes elsewhere, and does not put it back',
  async (_, _typed, Field) => {
    let value = 20;
    const change = vi.fn((next: number) => set(next));
    // Replaced at every render of Live, so that the test and the change handler can both set the
    // shown value.
    let set = (_next: number) => {};
    function Live() {
      const [shown, setShown] = useState(value);
      set = (next) => {
        value = next;
        flushSync(() => setShown(next));
      };
      return <Field value={shown} onChange={change} />;
    }
    const box = mount(<Live />).querySelector('input')!;
    const number = () => Number(box.value);
    await userEvent.click(box);
    set(30);
    expect(number()).toBe(30);
    await userEvent.fill(box, '40');
    handOverTypedText();
    expect(value).toBe(40);
    set(50);
    expect(number()).toBe(50);
    await userEvent.tab();
    // Leaving the field must not bring back the 40 that was typed before 50 arrived.
    expect([value, number()]).toEqual([50, 50]);
  },
);
