/*
 * Runs the colour field in a real browser, inside a modal, to check how its picker opens, closes,
 * reports colours and hands back the focus. A small stateful dialog plays the owner of the value:
 * each change goes to a spy and returns as the new value. The spies are shared by the tests and
 * cleared before each one.
 */
import { useState } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { ModalOverlay } from '../modal/ModalOverlay';
import { mount } from '../testing/mount';
import { ColourField } from './ColourField';
import { Field } from './Field';

/**
 * Locators search anew at each use, so they can be made before anything is mounted.
 */
const picker = page.getByRole('dialog', { name: 'Choose a colour' });
/**
 * The name ends with the current colour, so only its start is matched.
 */
const swatch = page.getByRole('button', { name: /^Tint, / });
const hexBox = page.getByLabelText('Colour as a hex code');

const report = { change: vi.fn(), commit: vi.fn(), closeDialog: vi.fn() };

beforeEach(() => {
  vi.clearAllMocks();
});

/**
 * The modal has its own way to close, which shows whether an Escape meant for the picker gets
 * through to it. The paragraph low in the box gives a place to press outside the field.
 */
function TintDialog({ recents }: { readonly recents?: readonly string[] }) {
  const [value, setValue] = useState('#cc3344');
  const change = (colour: string) => {
    report.change(colour);
    setValue(colour);
  };
  return (
    <ModalOverlay onClose={report.closeDialog}>
      <div style={{ width: 300, height: 400 }}>
        <Field label="Tint">
          <ColourField
            label="Tint"
            value={value}
            onChange={change}
            onCommit={report.commit}
            recents={recents}
          />
        </Field>
        <p style={{ marginTop: 340 }}>Outside</p>
      </div>
    </ModalOverlay>
  );
}

test('four ways out: cancel, commit, a press outside, and the swatch again', async () => {
  const { change, commit, closeDialog } = report;
  mount(<TintDialog />);
  // Opens the picker, clicks in the colour area and returns the last colour reported.
  const changeSomething = async () => {
    await swatch.click();
    await page.getByRole('group', { name: 'Saturation and brightness' }).click();
    return change.mock.lastCall![0];
  };

  await swatch.click();
  await userEvent.keyboard('{Escape}');
  await expect.element(picker).not.toBeInTheDocument();
  // Cancelling without an edit reports nothing, not even the old colour.
  expect(change).not.toHaveBeenCalled();

  await changeSomething();
  await userEvent.keyboard('{Escape}');
  await expect.element(swatch).toHaveFocus();
  // Cancelling after an edit reports the colour from before the picker opened.
  expect(change).toHaveBeenLastCalledWith('#cc3344');
  expect(closeDialog).not.toHaveBeenCalled();

  await changeSomething();
  await page.getByText('Outside').click();
  await expect.element(picker).not.toBeInTheDocument();
  await expect.element(swatch).toHaveFocus();
  expect(change).toHaveBeenLastCalledWith('#cc3344');
  expect(commit).not.toHaveBeenCalled();

  const chosen = await changeSomething();
  await page.getByRole('button', { name: 'Use this colour' }).click();
  expect(commit).toHaveBeenCalledExactlyOnceWith(chosen);
  await expect.element(swatch).toHaveFocus();

  await page.getByRole('button', { name: /^Tint, / }).click();
  await hexBox.fill('#102030');
  // The swatch belongs to the field, so this is no press outside: it closes the picker, keeps the
  // typed colour and commits nothing, which leaves the count at 1.
  await swatch.click();
  await expect.element(picker).not.toBeInTheDocument();
  expect(change).toHaveBeenLastCalledWith('#102030');
  expect(commit).toHaveBeenCalledTimes(1);
});

test('a code can be typed through its three-digit form', async () => {
  const { change } = report;
  mount(<TintDialog />);
  await swatch.click();
  await userEvent.clear(hexBox);
  await userEvent.type(hexBox, '#336');
  expect(change).toHaveBeenLastCalledWith('#333366');
  // The box still holds "#336", so three more digits make "#336699". Had it taken on "#333366",
  // they would land after that.
  await userEvent.keyboard('699');
  expect(change).toHaveBeenLastCalledWith('#336699');
  // Backspace leaves five digits, which are no colour; leaving the box then brings back the last
  // good code.
  await userEvent.keyboard('{Backspace}{Tab}');
  await expect.element(hexBox).toHaveValue('#336699');
});

test('the picker works by keyboard, and its controls keep their own names', async () => {
  const { change } = report;
  // Eleven colours, "#000010" to "#000020", of which eight are offered.
  mount(<TintDialog recents={Array.from({ length: 11 }, (_, index) => `#0000${10 + index}`)} />);
  await swatch.click();
  expect(page.getByRole('button', { name: /^Use #/ }).elements()).toHaveLength(8);
  await userEvent.keyboard('{Tab}{Shift>}{ArrowDown}{/Shift}');
  // Brightness falls from 80% to 70%, which takes red from 204 to 179.
  expect(change).toHaveBeenLastCalledWith('#b32d3b');
  await userEvent.keyboard('{Tab}{Home}');
  await expect.element(page.getByRole('slider', { name: 'Hue' })).toHaveFocus();
  // At hue 0, green and blue are equal.
  expect(change).toHaveBeenLastCalledWith('#b32d2d');

  // One degree of hue is less than one step of a channel in so pale a colour.
  await hexBox.fill('#d9cfc9');
  // The hue starts at 22.5. At 24 green still rounds to 207, at 25 to 208, so the code changes
  // only if the first step is remembered.
  page.getByRole('slider', { name: 'Hue' }).element().focus();
  await userEvent.keyboard('{ArrowRight}{ArrowRight}{ArrowRight}{ArrowRight}');
  expect(change).toHaveBeenLastCalledWith('#d9d0c9');
});

test('the code opens the picker too, and leaves the focus on the swatch', async () => {
  mount(<TintDialog />);
  await page.getByText('#cc3344').click();
  await expect.element(picker).toBeVisible();
  await expect.element(swatch).toHaveFocus();
});

test('what a filter gives as a colour can’t have a picture fetched', async () => {
  const value = 'url(https://elsewhere.example/seen.png)';
  mount(<ColourField label="Tint" value={value} onChange={report.change} recents={[value]} />);
  await swatch.click();
  await expect.element(picker).toBeVisible();
  // Reads the computed style of each element with inline styles, as the value reaches both the
  // swatch and the recent colours.
  const pictures = [...document.querySelectorAll('[style]')].map(
    (element) => getComputedStyle(element).backgroundImage,
  );
  expect(pictures.filter((picture) => picture.includes('elsewhere'))).toEqual([]);
});
