/*
 * Mounts each control in a browser and drives it with real keys and pointer presses, then checks
 * roles, names, focus and the values reported to spies. The controls take their value from props,
 * so a test that needs a value to move on wraps its control in a small stateful component. Where a
 * value stays fixed, every key starts again from the same number, and the expected lists depend on
 * that.
 */
import '../theme/theme.css';
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { mount } from '../testing/mount';
import { Button } from './Button';
import { Checkbox } from './Checkbox';
import { Field } from './Field';
import { IconButton } from './IconButton';
import { ListRow } from './ListRow';
import { NumberField, type NumberFieldProps } from './NumberField';
import { SegmentedControl } from './SegmentedControl';
import { Slider } from './Slider';
import { Switch } from './Switch';
import { TextInput } from './TextInput';

const press = userEvent.keyboard;

test('a button that is off can be reached but neither acts nor submits', async () => {
  const act = vi.fn();
  const submit = vi.fn();
  const pressRow = vi.fn();
  mount(
    <form onSubmit={submit}>
      <ListRow
        label="Row"
        onSelect={pressRow}
        trailing={
          <>
            <Button type="submit" working onClick={act}>
              Send
            </Button>
            <IconButton label="Lock" disabled selected onClick={act} />
          </>
        }
      />
      <Button disabled disabledReason="Give it a name first." aria-describedby="other">
        Create
      </Button>
    </form>,
  );
  const send = page.getByRole('button', { name: 'Send' });
  // Enter and the trailing blank, which presses Space, are the two keys that activate a native
  // button. The forced click skips the wait for an enabled element, which would otherwise hold the
  // test up.
  send.element().focus();
  await press('{Enter} ');
  await userEvent.click(send, { force: true });
  await expect.element(send).toHaveFocus();
  await expect.element(send).toHaveAttribute('aria-busy', 'true');
  // Has to be checked before the click on Lock: a press on the working button stays away from the
  // row, while the one on Lock counts as a press on the row.
  expect(pressRow).not.toHaveBeenCalled();

  const lock = page.getByRole('button', { name: 'Lock', pressed: true });
  await userEvent.click(lock, { force: true });
  expect(pressRow).toHaveBeenCalledOnce();
  expect(act).not.toHaveBeenCalled();
  expect(submit).not.toHaveBeenCalled();
  // Nothing mounted here has the id "other", so the reason alone makes up the description even
  // though the caller passed an id of its own.
  await expect
    .element(page.getByRole('button', { name: 'Create' }))
    .toHaveAccessibleDescription('Give it a name first.');
});

/**
 * Its own press takes the name away, so the button turns off and gains its reason in one render
 * while it has the focus. Were the element replaced at that moment, the focus would be lost.
 */
function Naming() {
  const [isNamed, setNamed] = useState(true);
  const reason = isNamed ? undefined : 'Give it a name first.';
  return (
    <Button disabled={!isNamed} disabledReason={reason} onClick={() => setNamed(false)}>
      Create
    </Button>
  );
}

test('a button keeps the focus while the reason against it comes and goes', async () => {
  mount(<Naming />);
  const create = page.getByRole('button', { name: 'Create' });
  create.element().focus();
  await press('{Enter}');
  await expect.element(create).toHaveAccessibleDescription('Give it a name first.');
  await expect.element(create).toHaveFocus();
});

test('a field names and describes its control, and its label only focuses it', async () => {
  const toggle = vi.fn();
  mount(
    <>
      <Field label="Mirror" hint="As in a looking glass." error="No camera.">
        <Switch checked={false} onChange={toggle} />
      </Field>
      <Field label="Name" error="Too long.">
        <TextInput invalid={false} />
      </Field>
      <Field label="Options" hint="For later.">
        <Checkbox checked={false} onChange={toggle} label="Remember" />
      </Field>
    </>,
  );
  // With both a hint and an error given, the description is the error alone.
  const mirror = page.getByRole('switch', { name: 'Mirror' });
  await expect.element(mirror).toHaveAccessibleDescription('No camera.');
  // A click on a native label would also toggle the switch. Here it may only move the focus, and
  // the Space that follows makes the single report.
  await userEvent.click(page.getByText('Mirror'));
  await expect.element(mirror).toHaveFocus();
  expect(toggle).not.toHaveBeenCalled();
  await press(' ');
  expect(toggle).toHaveBeenCalledExactlyOnceWith(true);
  // The control's own `invalid={false}` wins over the error of the field around it.
  await expect
    .element(page.getByRole('textbox', { name: 'Name' }))
    .not.toHaveAttribute('aria-invalid');
  // A checkbox with its own label keeps that as its whole name, hence `exact`, and takes only the
  // description from the field.
  await expect
    .element(page.getByRole('checkbox', { name: 'Remember', exact: true }))
    .toHaveAccessibleDescription('For later.');
});

/**
 * Feeds each reported number back as the value, so that the next key steps from the last result
 * and not from the initial number.
 */
function LiveNumber({ onChange, value: initial, ...rest }: NumberFieldProps) {
  const [value, setValue] = useState(initial);
  const change = (next: number) => {
    onChange(next);
    setValue(next);
  };
  return <NumberField {...rest} aria-label="Size" value={value} onChange={change} />;
}

test('a number field commits on leaving and steps from what was typed', async () => {
  const onChange = vi.fn();
  mount(<LiveNumber value={1.23456} max={50} onChange={onChange} />);
  const box = page.getByRole('spinbutton', { name: 'Size' });
  // Clears the spy first, so the list holds only what these keys report. The click puts the focus
  // in the box.
  const reported = async (keys: string) => {
    onChange.mockClear();
    await userEvent.click(box);
    await press(keys);
    return onChange.mock.calls.map(([value]) => value);
  };
  // Nothing was typed, yet Enter commits 1.23456 rounded to two decimals.
  expect(await reported('{Enter}')).toEqual([1.23]);
  await userEvent.fill(box, 'abc');
  // Text without a number counts as 0: one step gives 0.1, Shift wins over Alt and adds 1 for 1.1,
  // and Alt alone takes off 0.01 for 1.09.
  expect(
    await reported('{ArrowUp}{Shift>}{Alt>}{ArrowUp}{/Alt}{/Shift}{Alt>}{ArrowDown}{/Alt}'),
  ).toEqual([0.1, 1.1, 1.09]);
  // The unit is ignored and 75 is cut to the maximum of 50. A lone minus holds no number, so
  // nothing is reported and the box shows 50 again.
  await userEvent.fill(box, '75 px');
  expect(await reported('{Enter}')).toEqual([50]);
  await userEvent.fill(box, '-');
  expect(await reported('{Enter}')).toEqual([]);
  await expect.element(box).toHaveValue('50');
});

test('a slider moves by keys and pointer within its grid', async () => {
  const onChange = vi.fn();
  mount(
    <>
      <Slider aria-label="Warmth" value={0.3} step={0.3} onChange={onChange} />
      <Slider aria-label="Full" value={1} onChange={onChange} />
      <Slider aria-label="Off" value={0.3} disabled onChange={onChange} />
    </>,
  );
  const slider = page.getByRole('slider', { name: 'Warmth' });
  await userEvent.click(slider, { position: { x: 149, y: 10 } });
  await expect.element(slider).toHaveFocus();
  await press('{ArrowRight}{ArrowDown}{PageUp}{Home}{End}a');
  // The value stays at 0.3 throughout, so after the click's 0.9 the arrows give 0.3 + 0.3 = 0.6
  // and 0.3 - 0.3 = 0. The last step within the range is 0.9, which is why End doesn't give 1. The
  // letter reports nothing.
  expect(onChange.mock.calls.map(([value]) => value)).toEqual([0.9, 0.6, 0, 0.9, 0, 0.9]);

  onChange.mockClear();
  const full = page.getByRole('slider', { name: 'Full' });
  // Half of its knob lies beside the track.
  await userEvent.click(full, { position: { x: 154, y: 13 }, force: true });
  expect(onChange).toHaveBeenCalledExactlyOnceWith(1);

  onChange.mockClear();
  const off = page.getByRole('slider', { name: 'Off' });
  await userEvent.click(off, { force: true });
  off.element().focus();
  await press('{ArrowRight}');
  expect(onChange).not.toHaveBeenCalled();
});

/**
 * The middle one is disabled, so an arrow has to pass over it.
 */
const counts = ['One', 'Two', 'Three'].map((value) => ({
  value,
  label: value,
  disabled: value === 'Two',
}));

function Counts() {
  const [value, setValue] = useState('One');
  return <SegmentedControl aria-label="Count" value={value} onChange={setValue} items={counts} />;
}

test('arrow keys choose a segment, and the focus follows', async () => {
  mount(<Counts />);
  // Tab enters the group at the chosen segment, One. The first arrow skips Two and lands on Three,
  // the second goes round the end to One.
  await press('{Tab}{ArrowRight}');
  const chosen = page.getByRole('radio', { checked: true });
  await expect.element(chosen).toHaveTextContent('Three');
  await expect.element(chosen).toHaveFocus();
  await press('{ArrowRight}');
  await expect.element(page.getByRole('radio', { name: 'One' })).toHaveFocus();
});

test('a row keeps Enter and Alt with an arrow for itself, but not from the controls inside it', async () => {
  const calls: string[] = [];
  mount(
    <ListRow
      label="Layer"
      onSelect={() => calls.push('select')}
      onMove={(direction) => calls.push(`move ${direction}`)}
      onKeyDown={(event) => calls.push(event.key)}
      trailing={<TextInput aria-label="Rename" />}
    />,
  );
  page.getByRole('option').element().focus();
  await press('{Enter}{Alt>}{ArrowDown}{/Alt}{ArrowDown}');
  // Enter and Alt with the arrow are used up by the row and never reach `onKeyDown`, whereas Alt
  // by itself and the plain arrow are passed on.
  expect(calls).toEqual(['select', 'Alt', 'move 1', 'ArrowDown']);
  const rename = page.getByRole('textbox', { name: 'Rename' });
  rename.element().focus();
  // The blank must arrive in the text box and not be taken as a key of the row.
  await press('a b');
  await expect.element(rename).toHaveValue('a b');
});
