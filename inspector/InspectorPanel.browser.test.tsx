/*
 * Drives the inspector in a browser against a real project store, checking the manifest that
 * results as well as what is on screen. Each test starts from a fresh project with the sound
 * `boom` selected and the panel mounted. Tests then select other rows or change the store
 * directly, and the open panel has to follow.
 */
import { flushSync } from 'react-dom';
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { FilterManifest } from '../document/filterManifest';
import type { ProjectAsset } from '../document/projectRecord';
import { useProjectStore } from '../document/store/projectStore';
import { openManifest, openTestProject } from '../document/store/testing';
import { LayersPanel } from '../layers/panel/LayersPanel';
import { mount } from '../ui/testing/mount';
import { InspectorPanel } from './InspectorPanel';
import { select } from './testing';

/**
 * Its 2048 bytes appear as "2 KB" in the panel.
 */
const boom: ProjectAsset = {
  id: 'boom',
  type: 'audio',
  name: 'boom.wav',
  originalPath: 'assets/boom.wav',
  data: new Uint8Array(2048),
  metadata: {},
};

/**
 * `hiss` is listed among the assets but has no loaded file, and must still be offered as a sound.
 * The volume of 0.333 would reveal a control that rounds its value merely on being focused or
 * left.
 */
const manifest = {
  metadata: {
    backgroundSegmentation: { mode: 'custom', customShader: 'void main() { /* mine */ }' },
  },
  assets: {
    boom: { type: 'audio', file: 'assets/boom.wav' },
    hiss: { type: 'music', file: 'assets/hiss.wav' },
  },
  audio: { tracks: [{ asset: 'boom', volume: 0.333 }] },
} as unknown as FilterManifest;

beforeEach(() => {
  openTestProject({ type: 'effect', ...manifest }, [boom]);
  select('asset:boom');
  mount(<InspectorPanel />);
});

test.each(['asset:boom', 'meta:backgroundSegmentation'])(
  'tabbing through the settings of %s changes nothing',
  async (id) => {
    select(id);
    // Kept for comparison by identity: even a write of equal values would fail if it made a new
    // manifest object.
    const before = openManifest();
    await userEvent.keyboard('{Tab}');
    for (let stop = 0; stop < 12; stop += 1) await userEvent.keyboard('{Tab}');
    expect(openManifest()).toBe(before);
    // An undo step would mean that an edit was recorded, although nothing was changed.
    expect(useProjectStore.getState().canUndo()).toBe(false);
  },
);

test('a sound is edited, pointed elsewhere and taken off its track', async () => {
  await expect.element(page.getByText('boom.wav · 2 KB')).toBeInTheDocument();
  await page.getByRole('switch', { name: 'Starts with the filter' }).click();
  await page.getByRole('slider', { name: 'Master volume' }).click();
  // Home takes the slider to its minimum, 0. The track's own volume has to stay at 0.333.
  await userEvent.keyboard('{Home}');
  expect(openManifest().audio).toEqual({
    tracks: [{ asset: 'boom', volume: 0.333, autoplay: false }],
    masterVolume: 0,
  });
  // Takes away the track but not the asset, so the sound stays selected and can be given a new
  // track.
  await page.getByRole('button', { name: 'Remove' }).click();
  expect(openManifest().audio).toMatchObject({ tracks: [] });
  await page.getByRole('button', { name: 'Give it its own track' }).click();
  await page.getByRole('button', { name: /^Which sound/ }).click();
  await page.getByRole('option', { name: 'hiss.wav' }).click();
  expect(openManifest().audio).toMatchObject({ tracks: [{ asset: 'hiss' }] });
  // The track now plays `hiss`, which leaves `boom` without one, so the offer is back.
  await expect.element(page.getByText('Give it its own track')).toBeInTheDocument();
});

test('a backdrop follows its settings, and black ones are announced', async () => {
  select('meta:backgroundSegmentation');
  // `force` skips the checks that normally come before a click. Going to Image and back must bring
  // the custom shader back unchanged.
  await page.getByRole('radio', { name: 'Image' }).click({ force: true });
  await page.getByRole('radio', { name: 'Shader' }).click();
  expect(openManifest().metadata?.backgroundSegmentation).toEqual(
    manifest.metadata?.backgroundSegmentation,
  );
  await page.getByRole('radio', { name: 'Colour' }).click();
  const colour = page.getByRole('textbox', { name: 'Backdrop colour' });
  // Text that is not a colour comes first; the valid one after it must still be taken, and is
  // stored in lower case.
  await colour.fill('nonsense');
  await userEvent.keyboard('{Enter}');
  await colour.fill('#AABBCC');
  await userEvent.keyboard('{Enter}');
  expect(openManifest().metadata?.backgroundSegmentation).toMatchObject({
    presetOptions: { backgroundColor: '#aabbcc' },
  });
  // Blur puts its own shader into the first pass. Returning to Shader must restore the custom one,
  // which contains "mine".
  await page.getByRole('radio', { name: 'Blur' }).click();
  expect(openManifest().chain?.passes?.[0]?.shader).toContain('sum / count');
  await page.getByRole('radio', { name: 'Shader' }).click();
  expect(openManifest().chain?.passes?.[0]?.shader).toContain('mine');
  await expect.element(page.getByRole('heading', { name: 'Background shader' })).toBeVisible();
});

test('what the face mask’s shader declares is set on its layer', async () => {
  // The current value of a declared setting is its `default`, so that is the field an edit
  // rewrites.
  const tone = { symbol: 'tone', type: 'color', default: [1, 0, 0], displayName: 'Tone' };
  const rings = { symbol: 'rings', type: 'int', default: 2, min: 0, max: 7, displayName: 'Rings' };
  const faceMask = { enabled: true, shaderMode: 'shader', values: [tone, rings] };
  useProjectStore.getState().setFaceMaskConfig(faceMask);
  select('meta:faceMask');
  await page.getByRole('slider', { name: 'Rings' }).click();
  // End takes the slider to the declared maximum, 7. Only `rings` may change; `tone` must come
  // through as it was.
  await userEvent.keyboard('{End}');
  expect(openManifest().metadata?.faceMask?.values).toEqual([tone, { ...rings, default: 7 }]);
  await expect.element(page.getByRole('button', { name: 'Tone, #ff0000' })).toBeVisible();
});

test('the panel rests while something is dragged on the stage', async () => {
  const { setFaceMaskConfig, renameLayer } = useProjectStore.getState();
  setFaceMaskConfig({ enabled: true });
  select('meta:faceMask');
  // `query` looks once and gives null if nothing matches, so absence can be checked without
  // waiting.
  const titled = (name: string) => page.getByRole('heading', { name }).query();
  // The events bubble from the body, so listeners on the document or window receive them as in a
  // real drag.
  const press = (type: string) =>
    document.body.dispatchEvent(new PointerEvent(type, { bubbles: true }));
  await expect.poll(() => titled('Face mask')).not.toBeNull();
  press('pointerdown');
  press('pointermove');
  // `flushSync` makes React render the new name at once. Without it, the old heading might remain
  // merely because the update was still pending.
  flushSync(() => renameLayer('meta:faceMask', 'Glitter'));
  expect(titled('Glitter')).toBeNull();
  // Ending the drag must bring the held-back name in without a further edit.
  press('pointerup');
  await expect.poll(() => titled('Glitter')).not.toBeNull();
});

test('without a row of the selected id the selected file’s row shows', async () => {
  // No row has this id, so the panel starts out empty; selecting the asset afterwards must be
  // enough to fill it.
  select('layer:gone');
  await expect.element(page.getByText('Nothing selected')).toBeInTheDocument();
  useProjectStore.getState().selectAsset('boom');
  await expect.element(page.getByRole('heading', { name: 'Boom' })).toBeInTheDocument();
});

test('where a layer goes with its settings, the layer list has the keyboard', async () => {
  const studioGroups = { hud: { kind: 'text', name: 'HUD' } };
  const layers = [{ id: 'score', type: 'text', studioParent: 'hud' }];
  // Replaces the project from `beforeEach` with a group that holds one text layer.
  openTestProject({ metadata: { studioGroups }, layers } as unknown as FilterManifest);
  mount(<LayersPanel />);
  select('group:hud');
  // Ungrouping removes the selected row and with it the button that had the focus. The focus must
  // move to the layer that was in the group, so that keyboard use can go on from there.
  await page.getByRole('button', { name: 'Ungroup' }).click();
  await expect.element(page.getByText('Nothing selected')).toBeVisible();
  await expect.element(page.getByRole('treeitem', { name: 'Score' })).toHaveFocus();
});
