/*
 * Drives the fields in a real browser and checks, through one spy that both tests share, what they
 * report to their owner. The small components here store what they are told, as a real owner
 * would, so each report also comes back as a new value. The first test covers focus without an
 * edit and then real edits; the second covers text that is handed over before the focus leaves.
 */
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { ExactNumberField } from '../../ui/controls/ExactNumberField';
import { mount } from '../../ui/testing/mount';
import { handOverTypedText } from '../../ui/typedText';
import { HexColourInput } from './HexColourInput';
import { InspectorColour } from './InspectorColour';
import { InspectorText } from './InspectorText';

const report = vi.fn<(value: unknown) => void>();

function Fields() {
  // It has more decimals than the box shows (0.1235), so a field that reported its rounded text on
  // blur would reach the spy.
  const [number, setNumber] = useState(0.123456);
  const [text, setText] = useState('Hello');
  return (
    <>
      <ExactNumberField
        aria-label="Number"
        value={number}
        onChange={(value) => {
          report(value);
          setNumber(value);
        }}
      />
      <InspectorText
        aria-label="Text"
        value={text}
        onCommit={(value) => {
          report(value);
          setText(value);
        }}
      />
      <InspectorColour label="Colour" value="#102030" onChange={report} />
      <button type="button">End</button>
    </>
  );
}

test('passing through the fields reports nothing, typing in them does', async () => {
  mount(<Fields />);
  const number = page.getByRole('spinbutton');
  const text = page.getByRole('textbox', { name: 'Text' });
  await expect.element(number).toHaveValue('0.1235');
  await number.click();
  for (let key = 0; key < 4; key += 1) await userEvent.keyboard('{Tab}');
  await page.getByRole('button', { name: 'Colour, #102030' }).click();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await text.fill('Bye');
  // Escape puts "Hello" back before Tab leaves the box, so the blur finds nothing new.
  await userEvent.keyboard('{Escape}{Tab}');
  await number.fill('none');
  await userEvent.keyboard('{Enter}');
  await number.click();
  await userEvent.keyboard('{Tab}');
  expect(report).not.toHaveBeenCalled();

  await text.fill('Bye');
  await userEvent.keyboard('{Enter}');
  await number.fill('2');
  await userEvent.keyboard('{Tab}');
  await number.click();
  await userEvent.keyboard('{ArrowUp}{Tab}');
  // The 2.1 is one ArrowUp from the 2 that setNumber had stored by then.
  expect(report.mock.calls.flat()).toEqual(['Bye', 2, 2.1]);
});

function Name() {
  const [name, setName] = useState('Hat');
  const commit = (text: string) => {
    report(text);
    // Stores something other than what was reported: "Red " is told, "Red" comes back as the
    // value.
    setName(text.trim());
  };
  return <InspectorText aria-label="Name" value={name} onCommit={commit} />;
}

test('a text that is asked for while it is typed stays in the box, and is told once', async () => {
  // The spy still holds the calls of the test above.
  report.mockClear();
  mount(
    <>
      <Name />
      <HexColourInput value="#102030" onCommit={report} />
    </>,
  );
  const [name, code] = page.getByRole('textbox').all();
  await name!.fill('Red ');
  handOverTypedText();
  // The trailing space has to survive the handover, since the author may go on typing; only after
  // the tab does the box show the stored "Red".
  await expect.element(name!).toHaveValue('Red ');
  await userEvent.tab();
  await expect.element(name!).toHaveValue('Red');
  // Four digits do not match the six that HexColourInput asks for, so this handover reports
  // nothing and must leave the box ready for the "34" that follows.
  await code!.fill('#12ab');
  handOverTypedText();
  await userEvent.keyboard('34');
  await expect.element(code!).toHaveValue('#12ab34');
  await userEvent.tab();
  expect(report.mock.calls.flat()).toEqual(['Red ', '#12ab34']);
});
