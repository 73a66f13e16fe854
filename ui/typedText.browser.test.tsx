import { afterEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { NumberField } from './controls/NumberField';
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
