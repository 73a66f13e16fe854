/*
 * Runs the Beauty panel in a real browser against the real project store. The tests compare two
 * outcomes of an edit: the beauty block in the project's manifest, and the state handed to a
 * preview callback registered before each test. Some also change the manifest from outside, to see
 * that the panel picks up the new values. One test drives the editing object without any panel.
 */
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { useProjectStore } from '../../../document/store/projectStore';
import { useEnginePreview } from '../../../engine/useEnginePreview';
import { InspectorPanel } from '../../../inspector/InspectorPanel';
import { mount } from '../../../ui/testing/mount';
import { useShellUi } from '../../../workbench/shellUi';
import '../../../ui/testing/patience';
import type { BeautyState } from '../beautyState';
import { BeautyPanel } from './BeautyPanel';
import { BeautyEditing } from './beautyEditing';

const project = () => useProjectStore.getState();
/**
 * Undefined when the manifest holds no beauty block, which is how a full reset is recognised.
 */
const beauty = () => project().project?.manifest.metadata?.beauty;
const role = (name: string, label: string) =>
  page.getByRole(name as 'button', { name: label, exact: true });
const showTab = (label: string) => role('tab', label).click();
/**
 * Replaces the whole block behind the panel's back; it needs an open project, which beforeEach
 * provides.
 */
const setBeauty = (block: object) => {
  const { manifest } = project().project!;
  project().updateManifest({
    ...manifest,
    metadata: { ...manifest.metadata, beauty: { ...block } },
  });
};

let shown: BeautyState | undefined;

beforeEach(() => {
  project().createNewProject('face');
  shown = undefined;
  const release = useEnginePreview.getState().registerBeauty((state) => {
    shown = state;
  });
  // Vitest runs a function returned from beforeEach as cleanup, so the preview callback is
  // released after each test.
  return release;
});

test('edits go on from what others did to the settings', async () => {
  mount(<BeautyPanel />);
  const smoothing = role('slider', 'Smoothing');
  smoothing.element().focus();
  await userEvent.keyboard('{PageUp}');
  expect(beauty()).toEqual({ skinSmoothing: 0.1 });
  expect(shown?.skin.smoothing).toBe(0.1);

  setBeauty({ skinSmoothing: 0.5, eyeColor: { intensity: 0.7, rgb: [1, 0, 0] } });
  // Waits until the slider has followed the outside change, since the next key press must start
  // from 0.5.
  await expect.element(smoothing).toHaveAttribute('aria-valuenow', '0.5');
  await userEvent.keyboard('{PageUp}');
  // The step adds 0.1 to the outside value and must leave the eye colour as it was.
  expect(beauty()).toEqual({ skinSmoothing: 0.6, eyeColor: { intensity: 0.7, rgb: [1, 0, 0] } });

  // The new project has no beauty block, so the same focused slider starts from 0 again.
  project().createNewProject('other');
  await userEvent.keyboard('{PageUp}');
  expect(beauty()).toEqual({ skinSmoothing: 0.1 });
});

test('what the package does not hold is no edit', async () => {
  mount(<BeautyPanel />);
  setBeauty({ lipstick: { style: 'matte' } });
  const before = project().project;
  await role('radio', 'Off').click();
  await showTab('Eyes');
  await showTab('Reshape');
  await role('radio', 'Classic').click();
  expect(shown).toMatchObject({ compare: 'off', reshapeEngine: 1 });
  // The classic engine locks Cheekbones but leaves Lip size usable.
  await expect.element(role('slider', 'Cheekbones')).toHaveAttribute('aria-disabled', 'true');
  await expect.element(role('slider', 'Lip size')).not.toHaveAttribute('aria-disabled');
  // Compares by identity: even a rewrite with equal contents would fail.
  expect(project().project).toBe(before);
});

test('a panel that closes while it hides beauty brings it back', () => {
  const editing = new BeautyEditing();
  const close = editing.open();
  editing.change((state) => ({ ...state, compare: 'off' }));
  expect(shown?.compare).toBe('off');
  close();
  // Closing must reach the preview too, or the face would stay bare with no panel left to change
  // it.
  expect(shown?.compare).toBe('on');
});

test('makeup is chosen with the arrow keys, round and round', async () => {
  mount(<BeautyPanel />);
  await showTab('Makeup');
  page.getByRole('option', { name: 'Lipstick' }).element().focus();
  // Lipstick is third of five, so the third step down passes the end and lands on the first,
  // Eyelashes.
  for (const name of ['Blush', 'Eyebrows', 'Eyelashes']) {
    await userEvent.keyboard('{ArrowDown}');
    await expect.element(page.getByRole('option', { name })).toHaveFocus();
  }
  await userEvent.keyboard('{ArrowUp}');
  await role('switch', 'Eyebrows on').click();
  await role('button', 'Auburn').click();
  // Opening the tint picker and leaving it with Escape must keep Auburn as palette colour 4 and
  // not turn it into a tint.
  await page.getByRole('button', { name: /^Eyebrows tint/ }).click();
  await userEvent.keyboard('{Escape}');
  expect(beauty()).toEqual({ eyebrow: { style: 0, color: 4, intensity: 0.5 } });
});

test('a reset takes two presses, and the panel stays when its layer is empty', async () => {
  setBeauty({ skinSmoothing: 0.4 });
  useShellUi.getState().select({
    id: 'meta:beauty',
    name: 'Beauty',
    anchor: 'none',
    technicalName: 'beauty',
  });
  mount(<InspectorPanel />);
  const smoothing = role('slider', 'Smoothing');
  await expect.element(smoothing).toBeInTheDocument();
  await role('button', 'Reset Beauty').click();
  // Moving focus away disarms the button, so the next press only arms it again and the 0.4
  // survives.
  smoothing.element().focus();
  await role('button', 'Reset Beauty').click();
  expect(beauty()).toEqual({ skinSmoothing: 0.4 });
  await role('button', 'Reset skin, makeup, lenses and reshape?').click();
  expect(beauty()).toBeUndefined();
  // With the block gone the slider must still be there and able to start a new one.
  smoothing.element().focus();
  await userEvent.keyboard('{PageUp}');
  expect(beauty()).toEqual({ skinSmoothing: 0.1 });
});
