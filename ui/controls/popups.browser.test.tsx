/*
 * Checks selects, menus and tooltips in a browser: which entry is active, where the focus goes,
 * where a list is placed, and which layer takes a key or press first. An open list holds the focus
 * itself and names its active entry by id, so the tests read that entry through the focused
 * element. Opening and placing take a moment, so the tests wait for the active entry or the focus
 * before they send keys meant for the list.
 */
import '../theme/theme.css';
import { useState } from 'react';
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { DialogCard } from '../modal/DialogCard';
import { ModalOverlay } from '../modal/ModalOverlay';
import { mount } from '../testing/mount';
import { Button } from './Button';
import { ListRow } from './ListRow';
import { Menu } from './Menu';
import { Select } from './Select';
import { Tooltip } from './Tooltip';

const press = userEvent.keyboard;
/**
 * The first entry is disabled, so opening at the start and moving round the ends both have to step
 * over it.
 */
const options = ['Apple', 'Banana', 'Cherry', 'Damson'].map((label) => ({
  value: label.toLowerCase(),
  label,
  disabled: label === 'Apple',
}));

function Fruit({ onChange }: { onChange?: (value: string) => void }) {
  const [value, setValue] = useState('');
  const choose = (next: string) => {
    onChange?.(next);
    setValue(next);
  };
  return <Select aria-label="Fruit" value={value} onChange={choose} options={options} />;
}

/**
 * The focus stays on the list while the active entry changes, so the entry is found through
 * `aria-activedescendant`. Gives no text while the focused element names no entry.
 */
const activeOption = () => {
  const id = document.activeElement?.getAttribute('aria-activedescendant');
  return id && document.getElementById(id)?.textContent;
};

test('a select is driven by keys alone and gives the focus back', async () => {
  const onChange = vi.fn();
  mount(
    <>
      <Fruit onChange={onChange} />
      <button type="button">Next</button>
    </>,
  );
  const trigger = page.getByRole('button', { name: 'Fruit' });
  await press('{Tab}{ArrowDown}');
  await vi.waitFor(() => expect(activeOption()).toBe('Banana'));
  // Up from Banana meets the disabled Apple and goes on round the start to Damson.
  await press('{ArrowUp}');
  expect(activeOption()).toBe('Damson');
  await press('c{Enter}');
  await expect.element(trigger).toHaveFocus();
  // The trigger's name now includes the choice. The locator still finds it, since a name given as
  // a string matches a part of the whole name.
  await expect.element(trigger).toHaveAccessibleName('Fruit Cherry');
  expect(onChange).toHaveBeenCalledExactlyOnceWith('cherry');

  // Opens the list again at the chosen entry. Tab then closes it and still moves the focus on, so
  // it ends on the next button and not back on the trigger.
  await press(' ');
  await vi.waitFor(() => expect(activeOption()).toBe('Cherry'));
  await press('{Tab}');
  await expect.element(page.getByRole('button', { name: 'Next' })).toHaveFocus();
  expect(page.getByRole('listbox').query()).toBeNull();
});

test('typing a name finds it among others that begin alike, blanks included', async () => {
  const places = ['Nose tip', 'Eye', 'Nose bridge', 'Neck'];
  const options = places.map((label) => ({ value: label, label }));
  mount(<Select aria-label="Place" value="" onChange={() => {}} options={options} />);
  await press('{Tab}{ArrowDown}');
  await vi.waitFor(() => expect(activeOption()).toBe('Nose tip'));
  // The blank comes after typed letters, so it belongs to the name; taken as a key of its own it
  // would choose the active entry and close the list. The "n" already moves on from Nose tip to
  // Nose bridge, and the longer text keeps it there.
  await press('nose b');
  expect(activeOption()).toBe('Nose bridge');
});

test('a list moves with its button when an inner panel scrolls, and flips above it', async () => {
  // The panel scrolls, not the window. Scroll events of an element don't bubble, so the list has
  // to notice them some other way than by a plain listener on the window.
  const host = mount(
    <div style={{ position: 'fixed', inset: 0, overflow: 'auto' }}>
      <div style={{ height: 1500, paddingTop: 750 }}>
        <Fruit />
      </div>
    </div>,
  );
  const trigger = page.getByRole('button', { name: 'Fruit' });
  await userEvent.click(trigger);
  const edges = () => ({
    list: page.getByRole('listbox').element().getBoundingClientRect(),
    button: trigger.element().getBoundingClientRect(),
  });
  const above = edges();
  // The list stands above its button with a gap of 6 px; zero digits of precision allow less than
  // half a pixel either way.
  expect(above.button.top - above.list.bottom).toBeCloseTo(6, 0);
  // Moves the button up, which leaves room below it. The list must follow and change sides, with
  // the same gap.
  host.firstElementChild!.scrollTop = 400;
  await vi.waitFor(() => {
    const below = edges();
    expect(below.button.top).toBeLessThan(above.button.top);
    expect(below.list.top - below.button.bottom).toBeCloseTo(6, 0);
  });
});

test('a long list ends within the window, also where it has just enough room to open', async () => {
  // With the button's top at 650 in a window 1000 high, less than 350 px remain below it, too
  // little for 40 entries. The list must be shortened to fit, yet stay more than 200 px high.
  await page.viewport(1280, 1000);
  const options = Array.from({ length: 40 }, (_, index) => ({
    value: `${index}`,
    label: `Place ${index}`,
  }));
  mount(
    <div style={{ position: 'fixed', top: 650 }}>
      <Select aria-label="Place" value="" onChange={() => {}} options={options} />
    </div>,
  );
  await userEvent.click(page.getByRole('button', { name: 'Place' }));
  const list = page.getByRole('listbox').element().getBoundingClientRect();
  expect(list.height).toBeGreaterThan(200);
  expect(list.bottom).toBeLessThanOrEqual(window.innerHeight);
});

test('a menu closes before its action runs, and its trigger can refuse to open it', async () => {
  // Records what has the focus at the moment the action runs. "File" shows that the menu had
  // already given it back to its button.
  const focusedAtSelect: (string | null | undefined)[] = [];
  const pressRow = vi.fn();
  mount(
    // biome-ignore lint/a11y/noStaticElementInteractions: stands for a row around the menu
    // biome-ignore lint/a11y/useKeyWithClickEvents: as above
    <div onClick={pressRow}>
      <Menu
        label="File"
        items={[
          { kind: 'section', label: 'Project' },
          { value: 'save', label: 'Save', shortcut: 'F1', note: 'unseen' },
          { value: 'close', label: 'Close' },
          { value: 'none', label: 'None', disabled: true },
          { kind: 'footer', label: 'Saved a minute ago.' },
        ]}
        onSelect={() => focusedAtSelect.push(document.activeElement?.textContent)}
      >
        <Button>File</Button>
      </Menu>
      <Menu label="Veto" items={[{ value: 'a', label: 'A' }]} onSelect={() => {}}>
        <Button onClick={(event) => event.preventDefault()}>Veto</Button>
      </Menu>
    </div>,
  );
  // Up opens the menu at its end, and as None is disabled, Close becomes active. Opening by key
  // also means that no click has reached the surrounding row so far.
  await press('{Tab}{ArrowUp}');
  await vi.waitFor(() => expect(activeOption()).toBe('Close'));
  await expect.element(page.getByRole('menu')).toHaveAccessibleDescription('Saved a minute ago.');
  // The pattern covers the whole text, so it also proves that the note is left out beside a
  // shortcut.
  await expect
    .element(page.getByRole('group', { name: 'Project' }).getByRole('menuitem').first())
    .toHaveTextContent(/^SaveF1$/);
  await userEvent.click(page.getByRole('menuitem', { name: 'Save' }));
  expect(focusedAtSelect).toEqual(['File']);
  // The click on the item is the only one up to here, so this shows that it didn't get through to
  // the row. It must come before the click on Veto.
  expect(pressRow).not.toHaveBeenCalled();

  // The button's own handler prevents the default of the click, and the menu takes that as a
  // refusal to open.
  await userEvent.click(page.getByRole('button', { name: 'Veto' }));
  expect(page.getByRole('menu').query()).toBeNull();
});

test('a tooltip keeps away from the open menu of its anchor', async () => {
  mount(
    <Tooltip text="More for this layer" side="bottom">
      <Menu label="Layer" items={[{ value: 'a', label: 'Rename' }]} onSelect={() => {}}>
        <Button>More</Button>
      </Menu>
    </Tooltip>,
  );
  await userEvent.click(page.getByRole('button', { name: 'More' }));
  await userEvent.unhover(page.getByRole('button', { name: 'More' }));
  // The menu is a child of the tooltip's anchor, so the pointer over an item could pass for the
  // pointer over the anchor. The missing `popover` attribute means that the tooltip isn't showing.
  await userEvent.hover(page.getByRole('menuitem'));
  await expect.element(page.getByRole('tooltip')).not.toHaveAttribute('popover');
  await press('{Escape}');
  expect(page.getByRole('menu').query()).toBeNull();
});

/**
 * Choosing Delete removes the very button that the menu would give the focus back to.
 */
function Layers() {
  const [names, setNames] = useState(['Hat', 'Scarf', 'Glasses']);
  return names.map((name) => (
    <ListRow
      key={name}
      label={name}
      trailing={
        <Menu
          label={name}
          items={[{ value: 'delete', label: 'Delete' }]}
          onSelect={() => setNames(names.filter((other) => other !== name))}
        >
          <Button>{`More for ${name}`}</Button>
        </Menu>
      }
    />
  ));
}

test('a row that is removed from its own menu leaves the focus to its neighbour', async () => {
  mount(<Layers />);
  // Scarf has a row after it, which gets the focus. Glasses is then the last row, so the focus
  // goes to the one before, Hat.
  for (const [name, neighbour] of [
    ['Scarf', 'Glasses'],
    ['Glasses', 'Hat'],
  ]) {
    page
      .getByRole('button', { name: `More for ${name}` })
      .element()
      .focus();
    await press('{Enter}');
    // The second Enter must not be sent before the menu has the focus, or it would go to the
    // button instead of choosing Delete.
    await expect.element(page.getByRole('menu')).toHaveFocus();
    await press('{Enter}');
    await expect.element(page.getByRole('button', { name: `More for ${neighbour}` })).toHaveFocus();
  }
});

test('in a dialog, a list lies above it and Tab stays inside; Escape closes list and tooltip first', async () => {
  const onClose = vi.fn();
  mount(
    <ModalOverlay onClose={onClose} labelledBy="title">
      <DialogCard title="Fruit bowl" titleId="title" onClose={onClose}>
        <Tooltip text="Closes at once">
          <Button>Done</Button>
        </Tooltip>
        <Tooltip text="">
          <Button>Unexplained</Button>
        </Tooltip>
        <Fruit />
      </DialogCard>
    </ModalOverlay>,
  );
  await userEvent.click(page.getByRole('button', { name: 'Fruit' }));
  // A click fails when something covers its target, so this also shows that the list lies above
  // the dialog. Nor may a press in the list count as one beside the dialog, which would close it.
  await userEvent.click(page.getByRole('option', { name: 'Banana' }));
  await expect.element(page.getByRole('button', { name: 'Fruit Banana' })).toHaveFocus();
  expect(onClose).not.toHaveBeenCalled();

  await press('{ArrowDown}');
  await vi.waitFor(() => expect(activeOption()).toBe('Banana'));
  // Tab closes the list but must not carry the focus out of the dialog.
  await press('{Tab}');
  expect(page.getByRole('dialog').element().contains(document.activeElement)).toBe(true);

  await userEvent.click(page.getByRole('button', { name: 'Fruit' }));
  await press('{Escape}');
  await expect.element(page.getByRole('button', { name: 'Fruit Banana' })).toHaveFocus();
  expect(onClose).not.toHaveBeenCalled();

  const done = page.getByRole('button', { name: 'Done' });
  // The text describes the button even before the pointer comes near it.
  await expect.element(done).toHaveAccessibleDescription('Closes at once');
  await userEvent.hover(done);
  await expect.element(page.getByRole('tooltip').first()).toHaveAttribute('popover');
  // The tooltip uses up this Escape, and the dialog stays open.
  await press('{Escape}');
  expect(onClose).not.toHaveBeenCalled();
  // Takes the pointer off Done. The next Escape reaches the dialog and closes it, the only call in
  // the whole test.
  await userEvent.hover(page.getByRole('button', { name: 'Unexplained' }));
  await press('{Escape}');
  expect(onClose).toHaveBeenCalledOnce();
});

test('a press takes the tooltip away from what the button opens', async () => {
  mount(
    <Tooltip text="Opens the panel">
      <button type="button">Panel</button>
    </Tooltip>,
  );
  const panel = page.getByRole('button', { name: 'Panel' });
  // Counts the tooltips that the browser holds open as popovers, whatever else is in the document.
  const shown = () => document.querySelectorAll('[role=tooltip]:popover-open').length;
  await panel.hover();
  await expect.poll(shown).toBe(1);
  // The pointer still rests on the button after the click, so the press itself has to hide the
  // tooltip.
  await panel.click();
  await expect.poll(shown).toBe(0);
});
