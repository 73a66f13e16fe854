/*
 * Puts two controls through the same stateful wrapper, which reports each number to a shared spy
 * and then hands it back as the value. The spy outlives a single test, so it is cleared before
 * each one.
 */
import { useState } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { mount } from '../testing/mount';
import { ControlSlider } from './ControlSlider';
import { NumberInput } from './NumberInput';

interface SpeedProps {
  readonly kind: typeof ControlSlider | typeof NumberInput;
  readonly initial: number;
  readonly min: number;
  readonly max: number;
  readonly step?: number;
}

const report = vi.fn();
/**
 * A locator looks its element up on each use, so it can be made before anything is mounted.
 */
const box = page.getByLabelText('Speed', { exact: true });

beforeEach(() => {
  report.mockClear();
});

function Speed({ kind: Control, initial, ...bounds }: SpeedProps) {
  const [value, setValue] = useState(initial);
  const change = (next: number) => {
    report(next);
    setValue(next);
  };
  return <Control label="Speed" aria-label="Speed" value={value} onChange={change} {...bounds} />;
}

const reported = () => report.mock.calls.map(([value]) => value);

test('a control slider snaps its drag, but not what is typed', async () => {
  const host = mount(<Speed kind={ControlSlider} initial={0.2} min={0} max={1} step={0.35} />);
  // Matches the attribute whatever its value, so it finds the track of an enabled slider too.
  const track = host.querySelector('[data-disabled]')!;
  const { width } = track.getBoundingClientRect();
  await userEvent.click(track, { position: { x: width - 1, y: 4 } });
  // Steps of 0.35 from 0 pass 0.7 and would next reach 1.05; the press near the right end gives
  // the maximum, 1.
  expect(reported()).toEqual([1]);
  await userEvent.fill(box, '0.55x');
  await userEvent.keyboard('{Enter}');
  expect(report).toHaveBeenLastCalledWith(0.55);
  // The report keeps 0.55 while the box shows one decimal. Typing 0.58 ends in the same 0.6, so
  // the typed text must go even when the shown text is what it was before.
  await expect.element(box).toHaveValue('0.6');
  await userEvent.fill(box, '0.58');
  await userEvent.keyboard('{Enter}');
  await expect.element(box).toHaveValue('0.6');
  await userEvent.fill(box, 'none');
  await userEvent.keyboard('{Enter}');
  await expect.element(box).toHaveValue('0.6');
});

test('a press on the track of a control slider takes the place of what was typed', async () => {
  const host = mount(<Speed kind={ControlSlider} initial={5} min={0} max={10} step={1} />);
  await userEvent.fill(box, '2');
  const track = host.querySelector('[data-disabled]')!;
  const { width } = track.getBoundingClientRect();
  await userEvent.click(track, { position: { x: width - 1, y: 4 } });
  // The typed 2 is dropped without a report of its own.
  expect(reported()).toEqual([10]);
  await expect.element(box).toHaveValue('10');
});

test('a number input reports while typing, and clamps on leaving', async () => {
  mount(<Speed kind={NumberInput} initial={0.3} min={0} max={1} />);
  await userEvent.clear(box);
  await userEvent.type(box, '0.25');
  // One report for each typed character: "0", "0.", "0.2", "0.25". Clearing the box reports
  // nothing.
  expect(reported()).toEqual([0, 0, 0.2, 0.25]);
  await userEvent.keyboard('{Alt>}{ArrowUp}{/Alt}');
  expect(report).toHaveBeenLastCalledWith(0.26);
  report.mockClear();
  await userEvent.fill(box, '1.5');
  // A number outside the bounds is held back until Enter, which clamps it to 1.
  expect(report).not.toHaveBeenCalled();
  await userEvent.keyboard('{Enter}');
  expect(report).toHaveBeenLastCalledWith(1);
  await expect.element(box).toHaveValue('1');
});

test('stepping a number input stays within bounds finer than its step', async () => {
  mount(<Speed kind={NumberInput} initial={0.3} min={0.125} max={0.375} />);
  await box.click();
  await userEvent.keyboard('{ArrowUp}{ArrowDown}{ArrowDown}{ArrowDown}');
  // 0.3 + 0.1 is cut to 0.375, two steps down give 0.275 and 0.175, and the third would give 0.075
  // but stops at 0.125. All three decimals of the bounds survive.
  expect(reported()).toEqual([0.375, 0.275, 0.175, 0.125]);
});
