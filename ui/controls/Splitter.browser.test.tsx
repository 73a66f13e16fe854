/*
 * Runs the splitter and the floating panel in a real browser, with real pointer and key events.
 * The first test collects what the splitter proposes through a mock; the second reads the panel's
 * box and its `aria-expanded` state after each action.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { mount } from '../testing/mount';
import { FloatingPanel } from './FloatingPanel';
import { Splitter } from './Splitter';

test('a splitter proposes sizes by drag and by keyboard, without clamping them', async () => {
  const onChange = vi.fn();
  const host = mount(
    <div style={{ display: 'flex', height: 200, width: 600, justifyContent: 'center' }}>
      <Splitter
        axis="x"
        direction={-1}
        value={300}
        bounds={{ min: 280, max: 320, initial: 290 }}
        onChange={onChange}
        label="Resize the right panel"
        forRegion="panel"
      />
      <div id="target" style={{ position: 'fixed', left: 0, top: 0, width: 2, height: 2 }} />
    </div>,
  );
  const splitter = page.getByRole('separator', { name: 'Resize the right panel' });
  const { left, width } = splitter.element().getBoundingClientRect();
  await userEvent.dragAndDrop(splitter, host.querySelector('#target')!);
  const [size] = onChange.mock.lastCall!;
  // The target's centre is at x = 1 and the direction is -1, so moving left by left + width / 2 -
  // 1 adds that much to 300. The precision of -1 allows a difference of under 5 px.
  expect(size).toBeCloseTo(300 + left + width / 2 - 1, -1);
  expect(document.documentElement.style.userSelect).toBe('');

  onChange.mockClear();
  await userEvent.click(splitter, { button: 'right' });
  splitter.element().focus();
  await userEvent.keyboard('{ArrowLeft}{Shift>}{ArrowRight}{/Shift}{Home}{End}{ArrowUp}');
  await userEvent.dblClick(splitter);
  // The value stays 300 throughout, as nothing feeds proposals back. Left gives 300 + 8, Shift
  // with right 300 - 80 = 220, below the minimum; Home, End and the double click give the bounds.
  // The right click and ArrowUp, which is off this axis, add nothing.
  const proposals = onChange.mock.calls.map(([proposed]) => proposed);
  expect(proposals).toEqual([308, 220, 280, 320, 290]);
});

test('a floating panel folds by its header, moves by its grip, and follows the search', async () => {
  const panel = (searchQuery: string) => (
    <div style={{ position: 'relative', margin: 50, height: 300 }}>
      <FloatingPanel title="Assets" defaultPosition={{ x: 20, y: 30 }} searchQuery={searchQuery}>
        <input aria-label="Name" />
      </FloatingPanel>
    </div>
  );
  const host = mount(panel(''));
  const header = page.getByRole('button', { name: 'Assets' });
  const grip = host.querySelector('header > span')!;
  const box = () => page.getByRole('region', { name: 'Assets' }).element().getBoundingClientRect();
  const before = box();
  await userEvent.dragAndDrop(grip, host, { targetPosition: { x: 300, y: 200 } });
  expect(box().left).toBeGreaterThan(before.left + 100);
  // Dragging the grip must not count as a click that folds the panel.
  await expect.element(header).toHaveAttribute('aria-expanded', 'true');

  await header.click();
  await expect.element(header).toHaveAttribute('aria-expanded', 'false');
  // Takes the first panel away, so that the query below can only find the second.
  host.remove();
  mount(panel('scripts'));
  await expect.element(page.getByRole('region', { name: 'Assets' })).not.toBeInTheDocument();
});
