import { type ReactNode, useState } from 'react';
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
  vi.useFakeTimers({ toFake: ['Date'] });
  const change = vi.fn();
  const box = mount(<NumberField value={1.2345} onChange={change} />).querySelector('input')!;
  await userEvent.click(box);
  handOverTypedText();
  expect(change).not.toHaveBeenCalled();
  await userEvent.fill(box, '7');
  handOverTypedText(5000);
  expect(change).not.toHaveBeenCalled();
  vi.advanceTimersByTime(5000);
  handOverTypedText(5000);
  handOverTypedText();
  expect(change.mock.calls).toEqual([[7]]);
  expect(document.activeElement).toBe(box);
});

const ignore = () => {};
const picker = { onCommit: ignore, onCancel: ignore, recents: [] };

test.each<
  [
    string,
    typed: string,
    Field: (props: { value: number; onChange: (value: number) => void }) => ReactNode,
  ]
>([
  ['number field', '1.', (props) => <NumberField {...props} />],
  ['number field with bounds', '1', (props) => <NumberField min={10} {...props} />],
  ['classic number box', '-', (props) => <NumberInput {...props} />],
  ['classic slider', '1.', (props) => <ControlSlider label="Size" {...props} />],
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
