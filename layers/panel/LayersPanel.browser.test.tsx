/*
 * Mounts the whole panel in a real browser, drives it with keys, clicks and drags, and checks the
 * drawn rows, the focus, the selection and the manifest in the store. Each test starts from a
 * freshly opened project with nothing selected. Rows are found by their accessible name, which is
 * the layer's title. Moves and removals hand on the focus in an animation frame, so those checks
 * poll or wait for one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { FilterManifest } from '../../document/filterManifest';
import { useProjectStore } from '../../document/store/projectStore';
import { openManifest, openTestProject } from '../../document/store/testing';
import { mount } from '../../ui/testing/mount';
import { handOverTypedText } from '../../ui/typedText';
import { useShellUi } from '../../workbench/shellUi';
import { LayersPanel } from './LayersPanel';

/**
 * The passes grain, glow and tint have rising orders and are listed the other way round, with Tint
 * on top. The pass with after3D stands in another stage, above the model. Both text layers lie in
 * the hud group.
 */
const manifest = {
  type: 'effect',
  metadata: { studioGroups: { hud: { kind: 'text', name: 'HUD' } } },
  assets: { hat: { type: 'model3d', file: 'assets/hat.glb' } },
  layers: [
    { id: 'score', type: 'text', studioParent: 'hud' },
    { id: 'title', type: 'text', studioParent: 'hud' },
  ],
  chain: {
    passes: [
      { id: 'grain', shader: 's', order: 0 },
      { id: 'glow', shader: 's', order: 1 },
      { id: 'tint', shader: 's', order: 2 },
      { id: 'over', shader: 's', after3D: true },
    ],
  },
} as unknown as FilterManifest;

const row = (name: string) => page.getByRole('treeitem', { name, exact: true });
const rowNames = () =>
  page
    .getByRole('treeitem')
    .elements()
    .map((element) => element.getAttribute('aria-label'));
const focused = () => document.activeElement?.getAttribute('aria-label');
const selectedId = () => useShellUi.getState().selection?.id;

beforeEach(() => {
  openTestProject(manifest);
  useShellUi.getState().select(null);
  mount(<LayersPanel />);
});

test('the tree is walked with the arrows and only Enter selects', async () => {
  expect(rowNames()).toEqual([
    'HUD',
    'Title',
    'Score',
    'Over',
    '3D model layer',
    'Hat',
    'Tint',
    'Glow',
    'Grain',
    'Camera',
  ]);
  // HUD holds two text layers and the later one is listed first, so Score is at level 2 and second
  // of 2.
  const score = row('Score').element();
  const place = ['level', 'posinset', 'setsize'].map((name) => score.getAttribute(`aria-${name}`));
  expect(place).toEqual(['2', '2', '2']);
  // The whole tree is a single stop for Tab, and the arrows lead on from there.
  expect(document.querySelectorAll('[role="treeitem"][tabindex="0"]')).toHaveLength(1);

  await row('HUD').click();
  // Down from HUD leads to Title, then to Score. The focus moves, but the selection stays on the
  // group until Enter.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}');
  expect([focused(), selectedId()]).toEqual(['Score', 'group:hud']);
  await userEvent.keyboard('{Enter}');
  expect(selectedId()).toBe('layer:score');
  // The first press goes from Score to its parent HUD, the second folds HUD and takes its rows out
  // of the tree.
  await userEvent.keyboard('{ArrowLeft}{ArrowLeft}');
  expect(rowNames()).not.toContain('Score');
  await userEvent.keyboard('{End}');
  expect(focused()).toBe('Camera');
});

test('the row that the Inspector shows is marked, wherever it was chosen', async () => {
  await row('HUD').click();
  // With HUD folded, Score is not drawn when it is selected from outside the panel, so the group
  // has to be unfolded first.
  await userEvent.keyboard('{ArrowLeft}');
  await expect.element(row('Score')).not.toBeInTheDocument();
  await row('Tint').click();
  const { select, selection } = useShellUi.getState();
  select({ ...selection!, id: 'layer:score' });
  await expect.element(row('Score')).toHaveAttribute('aria-selected', 'true');
  await expect.element(row('Tint')).toHaveAttribute('aria-selected', 'false');
});

test('keys and presses on what lies in a row are not the row’s', async () => {
  await row('Tint').click();
  await page.getByRole('button', { name: 'Hide HUD' }).click();
  expect(openManifest().layers).toMatchObject([{ enabled: false }, { enabled: false }]);
  await expect.element(row('HUD')).toHaveAccessibleDescription(/^hidden/);
  await expect.element(row('HUD')).not.toHaveAttribute('aria-disabled');
  // The focus is still on the eye button, so the space presses it again and both layers come back,
  // instead of the row being selected.
  await userEvent.keyboard(' ');
  expect(openManifest().layers).toMatchObject([{ enabled: true }, { enabled: true }]);
  await page.getByRole('button', { name: 'More for Glow' }).click();
  await page.getByRole('menuitem', { name: 'Rename layer' }).click();
  // These keys edit the box: Backspace makes Glow into Glo, Delete finds nothing to its right, and
  // the rest gives "Glo x". On the row itself, Delete and Backspace would remove the layer.
  await userEvent.keyboard('{End}{Backspace}{Delete} x');
  handOverTypedText();
  expect(openManifest().metadata?.studioLayerNames).toEqual({ 'pass:glow': 'Glo x' });
  // The name was saved while the box stayed open, so typing goes on. The y is taken back and the
  // last space is trimmed, which leaves the same name for Enter.
  await userEvent.keyboard('y{Backspace} {Enter}');
  expect(openManifest().metadata?.studioLayerNames).toEqual({ 'pass:glow': 'Glo x' });
  // Enter puts the focus on the renamed row, while Tint, clicked at the start, is still selected.
  expect([focused(), selectedId()]).toEqual(['Glo x', 'pass:tint']);
});

test('rows move among their peers and keep the focus', async () => {
  await row('Grain').click();
  await userEvent.keyboard('{Alt>}{ArrowUp}{/Alt}');
  // arrayContaining ignores the order, so that is checked on its own below.
  await expect.poll(rowNames).toEqual(expect.arrayContaining(['Tint', 'Grain', 'Glow']));
  const order = () => rowNames().filter((name) => ['Tint', 'Grain', 'Glow'].includes(name ?? ''));
  expect(order()).toEqual(['Tint', 'Grain', 'Glow']);
  await expect.poll(focused).toBe('Grain');
  // Grain is second, so the first press takes it to the top of its peers and the next one changes
  // nothing.
  await userEvent.keyboard('{Alt>}{ArrowUp}{ArrowUp}{/Alt}');
  await expect.poll(order).toEqual(['Grain', 'Tint', 'Glow']);

  // Over belongs to another stage, so the drop is refused and the order stays.
  await row('Glow').dropTo(row('Over'));
  expect(order()).toEqual(['Grain', 'Tint', 'Glow']);
  // Dragged upwards, Glow lands in front of the row it is dropped on.
  await row('Glow').dropTo(row('Grain'));
  await expect.poll(order).toEqual(['Glow', 'Grain', 'Tint']);
});

function scrollingPanel(): HTMLElement {
  // A low panel makes the list overflow; otherwise no row could leave the view.
  const panel = document.querySelector<HTMLElement>('[role="tree"]')!.parentElement!;
  Object.assign(panel.style, { height: '160px', overflow: 'auto' });
  return panel;
}

test('a row that is moved by keyboard stays in view, clear of the header', async () => {
  const panel = scrollingPanel();
  await row('Grain').click();
  await userEvent.keyboard('{Alt>}{ArrowUp}{ArrowUp}{/Alt}');
  const header = panel.querySelector('header')!;
  // Lying inside the panel is not enough, since the header may cover the row: its top has to be at
  // or below the header's bottom edge.
  const isClear = () =>
    row('Grain').element().getBoundingClientRect().top >= header.getBoundingClientRect().bottom;
  await expect.poll(rowNames).toEqual(expect.arrayContaining(['Grain', 'Tint', 'Glow']));
  await expect.poll(isClear).toBe(true);
});

test('a layer whose settings take it to another group stays marked and in view', async () => {
  scrollingPanel();
  await row('Grain').click();
  const [grain, ...others] = manifest.chain!.passes!;
  // The pass goes to the later stage and back. Its id and the selection stay the same, so the
  // change of group alone has to bring it into view again.
  for (const after3D of [true, false]) {
    const chain = { passes: [{ ...grain!, after3D }, ...others] };
    useProjectStore.getState().updateManifest({ ...manifest, chain } as FilterManifest);
    await expect.element(row('Grain')).toBeInViewport();
    await expect.element(row('Grain')).toHaveAttribute('aria-selected', 'true');
  }
});

test('a removed row hands the focus on, and one undo brings everything back', async () => {
  const confirm = vi.spyOn(window, 'confirm').mockReturnValue(true);
  await row('HUD').click();
  await userEvent.keyboard('{Delete}');
  // Title and Score go along with HUD, so the nearest row below that is left is Over.
  await expect.poll(focused).toBe('Over');
  expect(selectedId()).toBeUndefined();
  expect(openManifest().layers).toEqual([]);
  expect(confirm.mock.calls[0]?.[0]).toContain('OK also removes the 2 text layers inside it.');
  useProjectStore.getState().undo();
  expect(openManifest()).toEqual(manifest);

  // When the question is declined, only the group goes: its layers stay and lose their
  // studioParent.
  confirm.mockReturnValue(false);
  await row('HUD').click();
  await userEvent.keyboard('{Backspace}');
  expect(openManifest().layers).toEqual([
    { id: 'score', type: 'text' },
    { id: 'title', type: 'text' },
  ]);
  confirm.mockRestore();
});

test('a row that stays keeps the focus, so that pressing Delete again spares the next one', async () => {
  // The focus is handed on in an animation frame, so a wrong move would show only after one has
  // passed.
  const drawn = () => new Promise((resolve) => requestAnimationFrame(resolve));
  const confirm = vi.spyOn(window, 'confirm').mockReturnValue(false);
  for (const name of ['3D model layer', 'Camera']) {
    await row(name).click();
    await userEvent.keyboard('{Delete}');
    await drawn();
    expect(focused()).toBe(name);
  }
  // Of the two presses, only one leads to a question.
  expect(confirm).toHaveBeenCalledOnce();
  confirm.mockRestore();
});

test('a model is copied beside its original', async () => {
  await row('Hat').click();
  // The copy gets a key of its own, hat_2, and a position 2 along the first axis, while the
  // original has none set.
  await userEvent.keyboard('{Control>}d{/Control}');
  expect(openManifest().assets?.hat_2).toMatchObject({ position: [2, 0, 0] });
});
