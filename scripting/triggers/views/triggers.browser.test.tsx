/*
 * Drives the trigger editors and the range meter in a browser, finding controls by role and name
 * and reading the text on the page. The editors keep no trigger of their own, so small wrapper
 * components hold it, merge or replace it on each change and pass it back as props. Each render
 * also copies the state into a module variable, which the tests read to see what would be stored.
 * The meter takes plain props and needs no wrapper.
 */
import { useState } from 'react';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { PassUniform } from '../../../document/filterManifest';
import { mount } from '../../../ui/testing/mount';
import type { FaceSignalTrigger } from '../faceSignalTrigger';
import { PassTriggersEditor } from './PassTriggersEditor';
import { SignalRangePreview } from './SignalRangePreview';
import { TriggerBindingEditor } from './TriggerBindingEditor';

/**
 * Holds the state of whichever `Edited` rendered last, so it is only meaningful while one is
 * mounted; the test that mounts two reads the page instead.
 */
let stored: FaceSignalTrigger | undefined;

/**
 * Starts without a trigger unless given one. Spreading undefined adds nothing, so the first patch
 * alone becomes the trigger.
 */
function Edited({ initial }: { readonly initial?: FaceSignalTrigger }) {
  const [trigger, setTrigger] = useState(initial);
  const [blendshapes, setBlendshapes] = useState(false);
  stored = trigger;
  return (
    <TriggerBindingEditor
      trigger={trigger}
      target="the clip"
      blendshapesRequired={blendshapes}
      onRequireBlendshapes={setBlendshapes}
      onPatch={(patch) => setTrigger({ ...trigger, ...patch })}
    />
  );
}

const text = (words: string | RegExp) => page.getByText(words);

test('the whole editor works by keyboard, and passing through it changes nothing', async () => {
  mount(<Edited />);
  await expect.element(text('keeps whatever value it already had')).toBeVisible();
  await expect.element(text('Signal')).not.toBeInTheDocument();

  await userEvent.tab();
  // Enter opens the list of bindings, End moves to its last choice and Enter takes it. Only the
  // binding is stored, though the other controls now show values too.
  await userEvent.keyboard('{Enter}{End}{Enter}');
  expect(stored).toEqual({ binding: 'event' });
  await expect.element(text('how long the blink must be held to count')).toBeVisible();

  // Through every control and out at the end.
  for (let stop = 0; stop < 14; stop += 1) await userEvent.tab();
  // `toEqual` ignores keys that are undefined, so this proves that no control stored a value when
  // focus left it.
  expect(stored).toEqual({ binding: 'event' });

  await userEvent.fill(page.getByRole('textbox', { name: 'Hold', exact: true }), '100');
  await expect.element(text(/A hold under ~250 ms/)).toBeVisible();
  // A negative hold is not stored while it is being typed, so 100 stays; leaving the field brings
  // -5 up to 0.
  await userEvent.fill(page.getByRole('textbox', { name: 'Hold', exact: true }), '-5');
  expect(stored?.holdMs).toBe(100);
  await userEvent.tab();
  expect(stored?.holdMs).toBe(0);
});

test('a trigger from elsewhere shows what it does, however it is spelt', async () => {
  const initial = { binding: 'Event', gesture: 'WINK', mode: 'pingpong' };
  // The cast lets through spellings that the type may not allow, as stored data could contain
  // them.
  mount(<Edited initial={initial as unknown as FaceSignalTrigger} />);
  for (const choice of [/^Event — a gesture/, /^Wink — never/, /^Ping-pong — in/]) {
    await expect.element(text(choice)).toBeVisible();
  }
});

test('a costly signal can be swapped for a free one, cleared, or declared', async () => {
  mount(<Edited initial={{ binding: 'event', gesture: 'wink', signal: 'eyeBlinkLeft' }} />);
  // Enabling sets only the wrapper's flag. The request to declare goes away, but the free
  // replacement is still offered.
  await page.getByRole('button', { name: 'Enable blendshapes' }).click();
  await expect.element(text('Declare it.')).not.toBeInTheDocument();
  await expect.element(page.getByRole('button', { name: 'Use blinkLeft instead' })).toBeVisible();
  await page.getByRole('button', { name: 'Clear the signal' }).click();
  // Clearing stores an empty string and leaves the key in place.
  expect(stored?.signal).toBe('');
  await expect.element(text('switches the blendshape model on')).not.toBeInTheDocument();
  // No signal needs no explanation.
  await expect.element(text(/is derived from|No signal preview/)).not.toBeInTheDocument();
});

test('ranges that cannot work are explained', async () => {
  // The first editor has equal ends, which already count as a range that cannot work. The second
  // sets no off threshold, so its complaint comes from the value used in its absence.
  mount(
    <>
      <Edited initial={{ binding: 'continuous', signal: 'headYaw', inputLo: 0.8, inputHi: 0.8 }} />
      <Edited initial={{ binding: 'event', onThreshold: 0.35 }} />
    </>,
  );
  await expect.element(text(/resolves to a constant 0.50 every frame/)).toBeVisible();
  await expect.element(text(/^Input low is not below input high/)).toBeVisible();
  await expect.element(text(/^Off threshold must sit below/)).toBeVisible();
});

test('the meter follows the clip and says when it never reaches the upper end', async () => {
  // The score lies midway between the ends: (0.475 - 0.15) / (0.8 - 0.15) = 0.5. The clip's
  // highest value, 0.7, stays under the upper end of 0.8, which brings up the warning.
  const clip = { score: 0.475, range: { min: 0, max: 0.7 } };
  const shared = { signal: 'blinkLeft', source: 'eyeBlinkLeft', isProxy: true, clip, lo: 0.15 };
  mount(<SignalRangePreview {...shared} hi={0.8} isContinuous />);
  await expect.element(text('eyeBlinkLeft (stand-in for blinkLeft)')).toBeVisible();
  await expect.element(text(/→ 0.50/)).toBeVisible();
  await expect.element(text(/input high \(0.8\) is above anything/)).toBeVisible();
});

/**
 * Must be set before `EditedPass` is mounted, which takes it as its first state and then
 * overwrites it at each render.
 */
let pass: { triggers: readonly FaceSignalTrigger[]; uniforms: readonly PassUniform[] };

function EditedPass() {
  const [lists, setLists] = useState(pass);
  pass = lists;
  return (
    <PassTriggersEditor
      {...lists}
      onChange={(triggers, uniforms) => setLists({ triggers, uniforms })}
      shader="uniform float glow;"
      parameterNames={['glow']}
      blendshapesRequired
      onRequireBlendshapes={() => {}}
    />
  );
}

test('floats of a pass keep their triggers through renaming, removing and declaring again', async () => {
  const colour = { name: 'tint', type: 'vec3', value: [1, 1, 1] };
  pass = {
    triggers: [
      { binding: 'none', uniform: 'glow' },
      { binding: 'none', uniform: 'glow' },
    ],
    uniforms: [colour, { name: 'glow', type: 'float' }, { name: 'fade', type: 'float' }],
  };
  mount(<EditedPass />);
  // Both triggers drive `glow`, so the warnings can appear once for each; `first()` keeps the
  // locator from matching several elements.
  await expect.element(text(/^Another trigger on this pass/).first()).toBeVisible();
  await expect.element(text(/^glow is also exposed/).first()).toBeVisible();

  // The first name box belongs to `glow`, although `tint` comes first in the list: the vec3 gets
  // no box here, yet its name still counts as taken.
  const name = page.getByRole('textbox', { name: 'Uniform name' }).first();
  await userEvent.fill(name, 'tint');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('alert')).toHaveTextContent('already has a uniform');
  await userEvent.keyboard('{Escape}');
  await expect.element(name).toHaveValue('glow');
  await userEvent.fill(name, 'fade2');
  await userEvent.tab();
  expect(pass.triggers.map(({ uniform }) => uniform)).toEqual(['fade2', 'fade2']);
  // `toBe` compares identity: renaming a float must pass the other uniforms on as the same
  // objects.
  expect(pass.uniforms[0]).toBe(colour);

  // Removing the uniform leaves its triggers pointing at the missing name, and a single
  // declaration settles both.
  await page.getByRole('button', { name: 'Remove uniform' }).first().click();
  await expect.element(text('fade2 — not declared').first()).toBeVisible();
  await page.getByRole('button', { name: 'Declare float fade2' }).first().click();
  await expect.element(text('fade2 — not declared')).not.toBeInTheDocument();
  await page.getByRole('button', { name: 'trigger', exact: true }).click();
  expect(pass.triggers.at(-1)).toMatchObject({ uniform: 'fade', binding: 'continuous' });
});
