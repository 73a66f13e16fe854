/*
 * Drives the editing panels in a real browser, through roles and names as a user would, and checks
 * what they write. Panels that work on a store are read back from that store. Those that only
 * report through onChange are wrapped in Holder, which feeds each report back as the next value. A
 * fresh project with one model asset is made before each test, while the lights and playback
 * stores are reset by the tests that use them.
 */
import { type ReactNode, useState } from 'react';
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { JsonObject } from '../../base/json';
import { useProjectStore } from '../../document/store/projectStore';
import { mount } from '../../ui/testing/mount';
import type { MaterialRules } from '../materialFx';
import type { MorphBindings } from '../rig/morphBindings';
import { MorphBindingEditor } from './blendshapes/MorphBindingEditor';
import { LightingEditor } from './lighting/LightingEditor';
import { useLightsEditorStore } from './lighting/lightsEditorStore';
import { MaterialFxPanel } from './material/MaterialFxPanel';
import { PhysicsPanel } from './physics/PhysicsPanel';
import { AnimationTimeline } from './playback/AnimationTimeline';
import { type AnimationSettings, AnimationTriggerConfig } from './playback/AnimationTriggerConfig';
import { useAnimationPlaybackStore } from './playback/playbackStore';

const store = useProjectStore;

interface HolderProps<Value> {
  readonly initial: Value;
  readonly onChange: (value: Value) => void;
  /**
   * Gets the current value and the callback to report the next one, so any controlled editor can
   * be placed inside.
   */
  readonly children: (value: Value, onChange: (value: Value) => void) => ReactNode;
}

/** Keeps what an editor reports, as its host would. */
function Holder<Value>({ initial, onChange, children }: HolderProps<Value>) {
  // Takes the initial value at mount only; after that the value changes through reports alone.
  const [value, setValue] = useState(initial);
  return children(value, (next) => {
    // The test hears of the value first, then the editor is rendered with it. Without setValue
    // each further step of a test would start from the initial value again.
    onChange(next);
    setValue(next);
  });
}

/**
 * Subscribes to the hat's config, so the panel is rendered again with whatever it has just
 * written. The non-null assertions hold because beforeEach has made the project and its first
 * asset.
 */
function HatPhysics() {
  const config = store(({ project }) => project!.assets[0]!.physicsConfig);
  return <PhysicsPanel assetId="hat" config={config} availableBones={['Head', 'Ear.L']} />;
}

// The hat must be the project's first asset: the physics test looks it up at index 0.
beforeEach(() => {
  store.getState().createNewProject('Panels');
  store.getState().addAsset({ id: 'hat', type: 'model', name: 'Hat.glb', metadata: {} });
});

test('bones are typed, clicked and kept apart by chain', async () => {
  const physics = () => store.getState().project!.assets[0]!.physicsConfig;
  mount(<HatPhysics />);
  await page.getByRole('checkbox', { name: /Enable runtime physics/ }).click();
  await page.getByRole('button', { name: 'Add Chain' }).click();
  await page.getByRole('textbox', { name: /Affected bones/ }).fill('');
  // Typed key by key, unlike fill, so each half-finished list passes through the parser. The blank
  // entry between the two commas gives no bone.
  await userEvent.keyboard('Ear.L, , EarTip.L');
  // No chain is picked first: Add Chain has already selected the new one, so the card's bone goes
  // to its end.
  await page.getByRole('button', { name: 'Head', exact: true }).click();
  expect(physics()!.boneGroups).toEqual([
    { name: 'Chain 1', bones: ['Ear.L', 'EarTip.L', 'Head'] },
  ]);
  await page.getByRole('button', { name: 'Remove Head' }).click();
  // Focus must land on a neighbouring chip's button when the focused one goes, so that a keyboard
  // user does not lose their place.
  await expect.element(page.getByRole('button', { name: 'Remove EarTip.L' })).toHaveFocus();
  // Passing through fields whose values are missing writes none.
  const before = physics();
  // The tabs start at the chip's button and run on through the chain's number inputs, which show
  // fallbacks for values the chain does not hold.
  for (let i = 0; i < 8; i++) await userEvent.keyboard('{Tab}');
  expect(physics()).toBe(before);
});

test('shapes are bound by name, weighed and let go', async () => {
  // The last bindings reported; it stays empty until the editor reports something, as the initial
  // value does not pass through onChange.
  let stored: MorphBindings = {};
  mount(
    <Holder<MorphBindings>
      initial={{ Smile: ['mouthSmileLeft'] }}
      onChange={(bindings) => {
        stored = bindings;
      }}
    >
      {(bindings, onChange) => (
        <MorphBindingEditor
          morphNames={['Smile', 'Jaw_Open', 'Ears']}
          bindings={bindings}
          onChange={onChange}
        />
      )}
    </Holder>,
  );
  // The count is 1 because Smile is bound already and, of the other two, only Jaw_Open finds a
  // source.
  await page.getByRole('button', { name: 'Auto-bind 1' }).click();
  await page.getByRole('textbox', { name: 'Weight of jawOpen' }).fill('0.5');
  // A weight other than 1 turns the entry into an object with source and weight; back at 1 it
  // shrinks to the plain name again.
  expect(stored.Jaw_Open).toEqual([{ source: 'jawOpen', weight: 0.5 }]);
  await page.getByRole('textbox', { name: 'Weight of jawOpen' }).fill('1');
  expect(stored.Jaw_Open).toEqual(['jawOpen']);
  await page.getByRole('button', { name: 'Remove mouthSmileLeft' }).click();
  // Removing a shape's last source drops its key as well, rather than leaving an empty list
  // behind.
  expect(stored).toEqual({ Jaw_Open: ['jawOpen'] });
});

test('material rules follow their target, and keeping one of two ends a conflict', async () => {
  // Every report is kept in order, so at(-1) is the newest. Undefined is a valid report and stands
  // for no rules at all.
  const changes: (MaterialRules | undefined)[] = [];
  mount(
    <Holder<MaterialRules | undefined>
      initial={{ '*': {}, Glass: { preset: 'ghost' } }}
      onChange={(config) => changes.push(config)}
    >
      {(config, onChange) => (
        <MaterialFxPanel
          assetName="Hat.glb"
          materialNames={['Glass']}
          config={config}
          onChange={onChange}
          blendshapesRequired={false}
          onRequireBlendshapes={() => undefined}
        />
      )}
    </Holder>,
  );
  await page.getByRole('button', { name: 'Material', exact: true }).click();
  // The conflict comes from the initial value, where both '*' and Glass have a rule. The named
  // material beats the wildcard.
  await expect.element(page.getByText('Glass (wins)')).toBeVisible();
  await page.getByRole('button', { name: 'Keep only Glass' }).click();
  // Only the '*' entry goes; the preset of the rule that is kept must survive.
  expect(changes.at(-1)).toEqual({ Glass: { preset: 'ghost' } });
  await page.getByRole('checkbox', { name: 'Material FX on this target' }).click();
  // With the last rule switched off the whole config becomes undefined, not an empty object.
  expect(changes.at(-1)).toBeUndefined();
});

test('lights are added up to the limit, tuned and removed', async () => {
  const lighting = () => store.getState().project!.manifest.lighting as JsonObject;
  // The second argument replaces the state instead of merging into it, so nothing left by an
  // earlier test remains.
  useLightsEditorStore.setState(
    { ...useLightsEditorStore.getInitialState(), panelOpen: true },
    true,
  );
  mount(<LightingEditor />);
  // The click near the left edge gives the slider focus; the End key then takes it to its maximum,
  // which is 4.
  await page.getByRole('slider', { name: 'Light strength' }).click({ position: { x: 1, y: 5 } });
  await userEvent.keyboard('{End}');
  expect(lighting()).toMatchObject({ key: { intensity: 4 } });
  page.getByRole('group', { name: 'Light direction' }).element().focus();
  await userEvent.keyboard('{ArrowLeft}{ArrowLeft}{ArrowDown}');
  expect(lighting()).toMatchObject({ key: { direction: [0.21, 0.82, 0.54] } });
  // Tuning the key light writes to key alone, and the list of lights appears only once one is
  // added.
  expect(lighting().lights).toBeUndefined();
  // Six rounds, for the third to the eighth light: the editor starts out with two.
  for (let count = 3; count <= 8; count++) {
    await page.getByRole('button', { name: '+ Add light' }).click();
  }
  await expect.element(page.getByRole('button', { name: 'Max 8 lights' })).toBeVisible();
  const remove = page.getByRole('button', { name: 'Remove' });
  await remove.click();
  expect(lighting().lights).toHaveLength(7);
  await expect.element(page.getByRole('button', { name: /^Light 8/ })).not.toBeInTheDocument();
  // The button is still there for the light selected next and keeps the focus, so lights can be
  // removed one after another.
  await expect.element(remove).toHaveFocus();
  await expect.element(page.getByText('8 / 8 lit')).not.toBeInTheDocument();
});

test('the timeline seeks, steps and says what it waits for', async () => {
  const playback = useAnimationPlaybackStore;
  playback.setState(playback.getInitialState(), true);
  const host = mount(<AnimationTimeline />);
  expect(host.textContent).toContain('Select a model above');
  await page
    .getByRole('combobox', { name: 'Model' })
    .or(page.getByRole('button', { name: 'Model' }))
    .click();
  await page.getByRole('option', { name: 'Hat.glb' }).click();
  expect(host.textContent).toContain('Loading clips...');
  // Nothing in this test loads a model, so the clips are put into the store by hand to end the
  // waiting.
  playback.getState().setClips([{ name: 'Wave', duration: 2 }]);
  await expect.poll(() => host.querySelector('[data-track]')).not.toBeNull();
  const track = host.querySelector<HTMLElement>('[data-track]')!;
  // Three quarters along the track of a two-second clip is 1.5 seconds. The check allows less than
  // 0.05 either way, enough for rounding to whole pixels.
  await userEvent.click(track, { position: { x: track.clientWidth * 0.75, y: 5 } });
  expect(playback.getState().currentTime).toBeCloseTo(1.5, 1);
  await page.getByRole('button', { name: 'Play' }).click();
  // Play turns into Pause under the user's finger, and focus must not be lost in the change.
  await expect.element(page.getByRole('button', { name: 'Pause' })).toHaveFocus();
  await page.getByRole('button', { name: 'Stop' }).click();
  await page.getByRole('button', { name: 'Step Back' }).click();
  // An exact comparison: a step back after Stop has to end on 0 and not before the start.
  expect(playback.getState().currentTime).toBe(0);
});

test('a clip waits for its first trigger, and starts by itself again without one', async () => {
  const change = vi.fn();
  mount(
    <Holder<AnimationSettings> initial={{ autoplay: true }} onChange={change}>
      {(config, onChange) => (
        <AnimationTriggerConfig config={config} onChange={onChange} onSave={() => undefined} />
      )}
    </Holder>,
  );
  // Matched by how the name begins, so the button is found whatever else its name contains.
  const choose = async (trigger: string) => {
    await page.getByRole('button', { name: /^Trigger/ }).click();
    await page.getByRole('option', { name: trigger }).click();
  };
  await choose('Blink');
  // Choosing a trigger must switch autoplay off in the same report, and going back to none
  // switches it on, so the two do not contradict each other.
  expect(change).toHaveBeenLastCalledWith({ trigger: 'blink', autoplay: false });
  await choose('None (Autoplay)');
  expect(change).toHaveBeenLastCalledWith({ trigger: '', autoplay: true });
});
