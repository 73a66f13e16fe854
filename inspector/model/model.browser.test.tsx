/*
 * Runs the whole inspector panel in a browser against a test project with one rigged model, and
 * checks what clicks and keys do to the manifest. Each test starts from the same project,
 * selection and mode, set up before it runs. Edits are read back from the project store and poses
 * from the blendshape clip store, so the tests see what is stored as well as what is shown.
 */
import { beforeEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { useProjectStore } from '../../document/store/projectStore';
import { openManifest, openTestProject } from '../../document/store/testing';
import { useBlendshapeClipStore } from '../../scene/panels/blendshapes/blendshapeClipStore';
import { riggedPlate } from '../../scene/viewport/testing/sampleModels';
import { mount } from '../../ui/testing/mount';
import { type ShellSelection, useShellUi } from '../../workbench/shellUi';
import { InspectorPanel } from '../InspectorPanel';

/**
 * The numbers have more digits than a field is likely to show, so a field that wrote back a
 * rounded value would be caught by the tabbing test.
 */
const wink = {
  binding: 'event',
  gesture: 'wink',
  attackMs: 123.456,
  onThreshold: 0.12345,
} as const;

/**
 * Holds what an editor could easily lose: an uneven scale, long fractions and a `custom` key in
 * the face anchor. Its `when` names the trigger in the manifest, and `Jaw_Open` and `Red` are the
 * shape and material the tests pick.
 */
const ear = {
  type: 'model3d',
  file: 'assets/ear.glb',
  position: [0.12345, 0, 0],
  scale: [2, 3.33333, 2],
  faceAnchor: { preset: 'chin', custom: 'kept' },
  animation: { clip: 2, speed: 9, when: 'wink' },
  springBones: { chains: [{ joints: ['Ear.L'] }] },
  blendshapes: { Jaw_Open: [{ source: 'jawOpen', weight: 0.33333 }] },
  material: {
    Red: {
      opacity: 0.12345,
      rimColor: [0.12345, 0.5, 0.5],
      dissolve: { enabled: true, edgeGain: 1.23456, trigger: { ...wink, inputLo: 0.12345 } },
    },
  },
} as const;

/**
 * The getter itself, not a snapshot: each `store()` call gives the state of that moment.
 */
const store = useProjectStore.getState;
/**
 * Looks the entry up anew on each call, so an assertion after an edit sees the edited one.
 */
const entry = () => openManifest().assets?.ear;
/**
 * `wanted` is spread last, so a test can add a `detail` or `material` or replace a default.
 */
const select = (id: string, wanted: Partial<ShellSelection> = {}) =>
  useShellUi.getState().select({ id, name: id, anchor: 'face', technicalName: id, ...wanted });
const openTab = (name: string) => page.getByRole('radio', { name }).click();

beforeEach(() => {
  // The stores outlive a test, and one test below ends in guided mode, so the mode is set afresh
  // each time.
  useShellUi.getState().setMode('everything');
  const data = riggedPlate();
  const metadata = { convertedFrom: 'fbx' };
  // The project's asset and the manifest's entry share the key `ear`, which ties the model's bytes
  // to the settings above.
  openTestProject(
    {
      type: 'effect',
      assets: { ear },
      triggers: { wink },
      lighting: { ambientIntensity: 0.123, key: { direction: [0.12345, 1, 0] } },
      reflection: { environment: 'hdr_old', iblIntensity: 7 },
    },
    [{ id: 'ear', type: 'model', name: 'ear.glb', manifestKey: 'ear', data, metadata }],
  );
  select('asset:ear');
  mount(<InspectorPanel />);
});

test('whoever comes from a reaction finds its trigger open', async () => {
  select('asset:ear', { detail: '/assets/ear/animation' });
  await expect.element(page.getByRole('radio', { name: 'Motion' })).toBeChecked();
  // A selection that names a material must lead to that material's dissolve trigger, already
  // unfolded.
  select('asset:ear', { material: 'Red' });
  const trigger = page.getByRole('button', { name: 'Dissolve Trigger', exact: true });
  await expect.element(trigger).toHaveAttribute('aria-expanded', 'true');
});

test('tabbing through every part of the editors changes nothing', async () => {
  // Kept as a reference, to be compared by identity at the end.
  const before = openManifest();
  const tabThrough = async () => {
    // Focus enters and leaves each field it reaches, which is when a field might write back its
    // own rounded value.
    for (let stop = 0; stop < 30; stop += 1) await userEvent.keyboard('{Tab}');
  };
  for (const name of ['Transform', 'Materials', 'Motion', 'Shapes', 'Details']) {
    await openTab(name);
    // Folded sections keep their fields out of the tab order, so they are opened first. Opening
    // the colour picker and cancelling it must write nothing either.
    if (name === 'Materials') {
      for (const section of ['Material', 'Dissolve', 'Dissolve Trigger']) {
        await page.getByRole('button', { name: section, exact: true }).click();
      }
      await page.getByRole('button', { name: /^Rim colou?r/ }).click();
      await page.getByRole('button', { name: 'Cancel' }).click();
      await page.getByRole('option', { name: /^Red/ }).click();
    }
    await tabThrough();
  }
  await openTab('Transform');
  // Guided mode shows other fields, among them one size number for the stretched scale, which must
  // not be flattened by merely passing through.
  useShellUi.getState().setMode('guided');
  await tabThrough();
  select('models');
  await tabThrough();
  // `toBe` fails even on an edit that writes equal values, because that would make a new manifest
  // object. The undo check covers the history as well.
  expect(openManifest()).toBe(before);
  expect(store().canUndo()).toBe(false);
});

test('a model is pinned, glued and sized', async () => {
  await page.getByRole('switch', { name: 'Glue to the skin' }).click();
  // Glueing adds its keys beside the stored ones, so `custom` survives.
  expect(entry()?.faceAnchor).toEqual({ ...ear.faceAnchor, glue: true, glueLift: 0.6, glueHug: 0 });
  await page.getByRole('button', { name: /^Face point/ }).click();
  await page.getByRole('option', { name: /^Forehead · / }).click();
  // Choosing another point replaces the anchor as a whole: the glue settings and `custom` are
  // gone.
  expect(entry()?.faceAnchor).toEqual({ preset: 'forehead' });

  await page.getByRole('spinbutton', { name: 'Size Y' }).fill('2');
  await userEvent.keyboard('{Enter}');
  // With Y at 2 the scale [2, 3.33333, 2] becomes even on all axes and is stored as the single
  // number 2.
  expect(entry()?.scale).toBe(2);
  await page.getByRole('button', { name: 'Reset all three' }).click();
  // 100 is the start scale worked out for this sample model, not a general default.
  expect(entry()).toMatchObject({ position: [0, 0, 0], scale: 100 });

  // A trip to the hand and back keeps the face point and leaves the hand anchor in place, but
  // switched off.
  await page.getByRole('radio', { name: 'A hand' }).click();
  await page.getByRole('radio', { name: 'A face' }).click();
  expect(entry()).toMatchObject({
    faceAnchor: { preset: 'forehead' },
    handAnchor: { enabled: false, finger: 'ring' },
  });
});

test('a shape is bound, and tried without a trace in the filter', async () => {
  await openTab('Shapes');
  await page.getByRole('option', { name: /^Jaw_Open/ }).click();
  const before = openManifest();
  await page.getByRole('slider', { name: 'Try Jaw_Open' }).click();
  // End moves the slider to its maximum of 1, and both the shape and its bound expression get that
  // score.
  await userEvent.keyboard('{End}');
  expect(useBlendshapeClipStore.getState().scores).toEqual({ Jaw_Open: 1, jawOpen: 1 });
  expect(openManifest()).toBe(before);
  // Picking another shape ends the try. No clip is loaded here, so the scores go back to empty.
  await page.getByRole('option', { name: /^morph_1/ }).click();
  expect(useBlendshapeClipStore.getState().scores).toEqual({});

  await page.getByRole('button', { name: /^Add an expression/ }).click();
  await page.getByRole('option', { name: 'cheekPuff' }).click();
  await page.getByRole('spinbutton', { name: 'Amount for cheekPuff' }).fill('2');
  await userEvent.keyboard('{Enter}');
  // The new binding carries its weight of 2, and the weight of 0.33333 on `Jaw_Open` comes through
  // untouched.
  expect(entry()?.blendshapes).toEqual({
    ...ear.blendshapes,
    morph_1: [{ source: 'cheekPuff', weight: 2 }],
  });
});

test('the editor opens the material that was chosen elsewhere', async () => {
  // `*` is the key of the rule that holds for every material.
  select('asset:ear', { material: '*' });
  await expect
    .element(page.getByRole('option', { name: /^Every material/ }))
    .toHaveAttribute('aria-selected', 'true');
});

test('an imported environment can be had back after a look at another', async () => {
  select('models');
  const environment = page.getByRole('button', { name: /^Reflection environment/ });
  await environment.click();
  await page.getByRole('option', { name: 'Neutral' }).click();
  await environment.click();
  await page.getByRole('option', { name: 'hdr_old (imported)' }).click();
  // The intensity of 7 must survive the detour too, not just the name.
  expect(openManifest().reflection).toEqual({ environment: 'hdr_old', iblIntensity: 7 });
});

test('an environment whose files are gone is not offered', async () => {
  const { project, updateManifest, undo } = store();
  // Names two environment files that the test project doesn't hold.
  const reflection = {
    environment: 'hdr_new',
    environmentDiffuseFile: 'environments/new_diff.kelvraenv',
    environmentSpecularFile: 'environments/new_spec.kelvraenv',
  };
  updateManifest({ ...project!.manifest, reflection });
  select('models');
  const environment = page.getByRole('button', { name: /^Reflection environment/ });
  await expect.element(environment).toHaveTextContent('hdr_new');
  // Undo takes the whole reflection back to `hdr_old`, so only the list could still remember
  // `hdr_new`.
  undo();
  await expect.element(environment).toHaveTextContent('hdr_old');
  await environment.click();
  // Waits until the list is open. `query()` looks just once, so without this the missing option
  // would prove nothing.
  await expect.element(page.getByRole('option', { name: 'Neutral' })).toBeVisible();
  expect(page.getByRole('option', { name: /hdr_new/ }).query()).toBeNull();
});
