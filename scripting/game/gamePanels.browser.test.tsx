/*
 * Drives the two game panels in a browser against the shared project store and checks what their
 * edits leave in the manifest. Each test starts from a new project of type game. Edits go in
 * through controls found by role and name, and the results are read back from the store.
 */
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { FilterManifest } from '../../document/filterManifest';
import { useProjectStore } from '../../document/store/projectStore';
import { mount } from '../../ui/testing/mount';
import { GameSettingsPanel } from './GameSettingsPanel';
import { GameWorldPanel } from './GameWorldPanel';

const store = useProjectStore.getState;
const manifest = () => store().project!.manifest;

beforeEach(() => {
  store().createNewProject('game');
  store().setManifestType('game');
});

const box = (name: string) => page.getByRole('textbox', { name });
/**
 * Tabs out afterwards, since a box reports its value when it is left.
 */
async function type(name: string, text: string) {
  await userEvent.fill(box(name), text);
  await userEvent.tab();
}

test('a game’s settings are limited, and passing through them writes nothing', async () => {
  // 1,310,720 bytes are 1.25 MB, between two stops of the 0.5 MB slider, so a value snapped in
  // passing would show up as an edit.
  const game = { script: 'scripts/gone.lua', memoryLimitBytes: 1_310_720 };
  const layers = [{ id: 'hud', type: 'text', text: '$PARAM(a) $PARAM( a )' }];
  store().updateManifest({ ...manifest(), game, layers } as unknown as FilterManifest);
  const before = manifest();
  mount(<GameSettingsPanel assets={[]} />);
  await expect
    .element(page.getByText(/Import the .lua file or the package will fail/))
    .toBeVisible();
  for (const title of ['Simulation', 'Sandbox Limits', 'UI Text Layers']) {
    await page.getByRole('button', { name: title }).click();
  }
  await box('Fixed step').click();
  for (let stop = 0; stop < 14; stop += 1) await userEvent.tab();
  // Identity, not equality: a write that put equal values into a new manifest would fail, too.
  expect(manifest()).toBe(before);

  await type('Physics substeps', '4.6');
  await type('Max bodies', '900');
  await type('Lua memory', '1.7');
  await type('Instruction limit', '123');
  await type('Gravity X', '2');
  // 4.6 substeps are rounded to 5, and 900 bodies are held at the maximum of 512. 1.7 MB and 123k
  // are off their sliders' steps, yet are kept as typed and scaled to the stored unit. Gravity is
  // stored as a pair, so an edit of X has to carry Y along.
  expect(manifest().game).toMatchObject({
    physicsSubsteps: 5,
    maxBodies: 512,
    memoryLimitBytes: Math.round(1.7 * 1024 * 1024),
    instructionLimit: 123_000,
    gravity: [2, -9.8],
  });
  await page.getByRole('button', { name: /^Score/ }).click();
  // The layer is named twice because its text mentions the parameter twice, once with spaces
  // inside the brackets.
  await page.getByRole('option', { name: 'a (in hud, hud)' }).click();
  expect(manifest().game?.ui).toEqual({ scoreText: 'a' });
});

function World() {
  // Read from the store, so that the panel is drawn again with the result of one click before the
  // next.
  const entry = useProjectStore(({ project }) => project?.manifest.assets?.hat);
  return (
    <GameWorldPanel
      assetId="hat"
      assetName="Hat"
      headAnchor={entry?.headAnchor as never}
      gameWorld={entry?.gameWorld === true}
    />
  );
}

test('a model’s relation to the head keeps the settings of the other one', async () => {
  store().addAsset({ id: 'hat', type: 'model', name: 'hat.glb', manifestKey: 'hat', metadata: {} });
  store().updateManifest({ ...manifest(), assets: { hat: { type: 'model3d' } } });
  mount(<World />);
  const inWorld = page.getByRole('checkbox', { name: 'Render in the game world' });
  const relation = (name: RegExp) => page.getByRole('radio', { name });
  await inWorld.click();
  await relation(/^Driven/).click();
  await type('Yaw (turning)', '0.5');
  await relation(/^Head reference/).click();
  await type('Y (up/down)', '20');
  // The gain set under Driven is still there after the switch, beside the point of the new
  // relation.
  expect(manifest().assets?.hat?.headAnchor).toEqual({
    enabled: true,
    mode: 'reference',
    followRotation: true,
    rotationGain: [1, 0.5, 1],
    point: [0, 20, 0],
  });
  await inWorld.click();
  // Leaving the game world drops the anchor as well, so coming back starts at Independent.
  expect(manifest().assets?.hat).toEqual({ type: 'model3d' });
  await inWorld.click();
  await expect.element(relation(/^Independent/)).toBeChecked();
});
