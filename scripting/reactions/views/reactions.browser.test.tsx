/*
 * Drives the reactions panel in a real browser against the real stores and checks both what it
 * shows and what it writes. Each test starts from the same small project, loaded afresh, and then
 * adds, opens or collapses reactions by mouse or keyboard. The fixture is full of edge cases:
 * layers that share an id, a layer without a source and a uniform without a type. Several checks
 * compare manifests by identity, so an edit that changes nothing must keep the same object.
 */
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { FilterManifest } from '../../../document/filterManifest';
import type { ProjectAsset } from '../../../document/projectRecord';
import { useProjectStore } from '../../../document/store/projectStore';
import { useToastStore } from '../../../ui/notices/toastStore';
import { mount } from '../../../ui/testing/mount';
import { useShellUi } from '../../../workbench/shellUi';
import { useScriptEditorRequest } from '../../editor/scriptEditorRequest';
import { ReactionsPanel } from './ReactionsPanel';

/**
 * Kept as a function: each store() call reads the current state, where a saved result would go
 * stale after an edit.
 */
const store = useProjectStore.getState;
/**
 * manifestKey ties this file to the manifest's hat entry. The two ids differ on purpose in the
 * checks: the selection names asset:hat, the store selects hat-file.
 */
const hat: ProjectAsset = {
  id: 'hat-file',
  type: 'model',
  name: 'hat.glb',
  originalPath: 'assets/hat.glb',
  manifestKey: 'hat',
  metadata: {},
};

/**
 * Two layers share the id "same", so only their place tells them apart. The third has no source,
 * and the pass "plain" declares no float, which makes both of them targets that can't be chosen.
 */
const manifest = {
  type: 'game',
  metadata: {},
  assets: {
    hat: { type: 'model3d', file: 'assets/hat.glb' },
    clip: { type: 'sequence', folder: 'clip' },
  },
  layers: [
    { type: 'media', id: 'same', source: 'clip' },
    { type: 'media', id: 'same', source: 'photo' },
    { type: 'media', id: 'empty' },
  ],
  chain: {
    passes: [
      { id: 'plain', shader: '', uniforms: [{ name: 'untyped' }] },
      { id: 'glow', shader: '', uniforms: [{ name: 'amount', type: 'float' }] },
    ],
  },
} as unknown as FilterManifest;

beforeEach(() => {
  // In one go: an edit of its own would become one undo step with what a test does right after.
  const record = { version: '1.0', name: 'party', created: 0, modified: 0 } as const;
  store().loadProject({ ...record, manifest, assets: [hat] });
  // The shell and toast stores outlive a test, so what one test selected or collapsed has to be
  // reset here.
  useShellUi.setState({
    selection: null,
    tab: 'files',
    panelOverlayOpen: false,
    reactionsCollapsed: false,
  });
  useToastStore.getState().clear();
});

const row = (name: string | RegExp) => page.getByRole('option', { name });

// Walks through the sheet by keyboard alone, including a step back and an attempt on a disabled
// row.
test('a reaction is added by keyboard, opens where it is set, and is undone in one step', async () => {
  mount(<ReactionsPanel />);
  await expect.element(page.getByText('1 will not fire')).toBeVisible();
  const add = page.getByRole('button', { name: 'Add reaction' });
  (add.element() as HTMLElement).focus();
  await userEvent.keyboard('{Enter}');
  await expect.element(row(/^Reveal a material/)).toHaveFocus();

  // Two steps down from the first kind reach the third, the one for media layers.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{Enter}');
  await expect.element(row(/^clip/)).toHaveFocus();
  // Shift+Tab twice leaves the rows for a control before them, and Enter there goes back a step.
  // Focus must return to the kind chosen earlier, not to the first one.
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}{Shift>}{Tab}{/Shift}{Enter}');
  await expect.element(row(/^Show, fade or play/)).toHaveFocus();
  // Taken before the disabled row is tried. toBe compares identity, so even an equal copy would
  // fail, here and after the undo.
  const before = store().project?.manifest;
  await userEvent.keyboard('{Enter}{End}{Enter}');
  await expect.element(row(/^Media layer has no picture/)).toHaveAttribute('aria-disabled', 'true');
  expect(store().project?.manifest).toBe(before);

  await userEvent.keyboard('{Home}{Enter}');
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  const { layers, triggers, metadata } = store().project!.manifest;
  // Only the first of the two layers called "same" gets the trigger, so the write goes by place
  // and not by id.
  expect(layers?.map((layer) => layer.triggers)).toEqual([
    [{ when: 'same_reaction', do: { kind: 'sequence', op: 'playPause' } }],
    undefined,
    undefined,
  ]);
  expect(triggers).toHaveProperty('same_reaction');
  expect(metadata?.faceTrackingRequired).toBe(true);
  expect(useShellUi.getState()).toMatchObject({
    tab: 'layers',
    panelOverlayOpen: true,
    selection: { id: 'layer:same#1', kind: 'video', detail: '/layers/0/triggers/0' },
  });
  // The layer's trigger, the named trigger and the face tracking flag must all go with this single
  // undo.
  store().undo();
  expect(store().project?.manifest).toBe(before);
});

test('a shader reaction needs a float, and a material one frees a static dissolve', async () => {
  mount(<ReactionsPanel />);
  const add = page.getByRole('button', { name: 'Add reaction' });
  await add.click();
  await row(/^Drive a shader value/).click();
  await expect.element(row(/^plain/)).toHaveAttribute('aria-disabled', 'true');
  await row(/^glow/).click();
  await expect.element(row(/^A long blink Drive amount/)).toBeVisible();

  // glowWidth is there to show that freeing the dissolve keeps its other settings: static turns
  // from true to false, enabled is added, and 2 stays 2.
  const dissolve = { static: true, glowWidth: 2 };
  const withRule = { ...store().project!.manifest };
  store().updateManifest({
    ...withRule,
    assets: { hat: { ...withRule.assets?.hat, material: { '*': { dissolve } } } },
  });
  await add.click();
  await row(/^Reveal a material/).click();
  await row(/^A long blink Reveal every material on hat.glb/).click();
  expect(useShellUi.getState().selection).toMatchObject({
    id: 'asset:hat',
    kind: 'object',
    anchor: 'face',
    material: '*',
  });
  expect(store().selectedAssetId).toBe('hat-file');
  expect(store().project?.manifest.assets?.hat).toMatchObject({
    material: { '*': { dissolve: { static: false, enabled: true, glowWidth: 2 } } },
  });
});

test('what the filter cannot take is not offered, and says why', async () => {
  // Leaves one pass without a float and one layer without a source, so these kinds have no target
  // left.
  const plain = manifest.chain!.passes![0];
  const layers = [{ type: 'media', id: 'empty' }];
  store().updateManifest({ ...manifest, layers, chain: { passes: [plain] } } as FilterManifest);
  mount(<ReactionsPanel />);
  await page.getByRole('button', { name: 'Add reaction' }).click();
  // The reason is matched as part of the option's name, so it has to be readable from the row
  // itself.
  for (const reason of [
    /^Drive a shader value.*No shader pass declares a float/,
    /^Show, fade or play.*No media layer has a picture/,
    /^Play an animation clip.*switch on Autoplay/,
  ]) {
    await expect.element(row(reason)).toHaveAttribute('aria-disabled', 'true');
  }
});

// The fixture has no script file, so the script's row is the one that can't be opened.
test('what cannot be opened says so on its own row, and automatic rows can only be read', async () => {
  mount(<ReactionsPanel />);
  const missing = row(/scripts\/main.lua is missing/);
  await missing.click();
  await expect.element(page.getByText(/There is nothing to open for this one/)).toBeVisible();
  // Still zero: the failed attempt must not have asked the script editor for anything.
  expect(useScriptEditorRequest.getState().openRequest).toBe(0);
  // Goes from the last configured row to the first automatic one, across the caption between the
  // groups.
  await userEvent.keyboard('{ArrowDown}');
  await expect.element(row(/^Face tracking is lost/)).toHaveFocus();
  await userEvent.keyboard('{Enter}');
  expect(useShellUi.getState().selection).toBeNull();

  // Collapsing removes the rows, but the header keeps its warning.
  await page.getByRole('button', { name: 'Collapse the reactions' }).click();
  await expect.element(missing).not.toBeInTheDocument();
  await expect.element(page.getByText('1 will not fire')).toBeVisible();
});

test('reactions that stand on media layers are not denied', async () => {
  // The only reaction sits on a media layer, so the list is empty although something does react.
  const layer = { type: 'media', id: 'sticker', triggers: [{ when: 'wink' }] };
  store().updateManifest({ layers: [layer] } as unknown as FilterManifest);
  mount(<ReactionsPanel />);
  await expect.element(page.getByText('Only media layers react')).toBeVisible();
  // Read at once, without waiting, so it has to follow the check above, which proves that the
  // panel has rendered.
  expect(page.getByText('Nothing reacts to anything yet.').elements()).toEqual([]);
});
