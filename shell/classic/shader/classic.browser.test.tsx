/*
 * Runs the shader editor, its reference drawers, the stage view and the background lint in a real
 * browser. The editor tests go through a small zustand store that plays the filter: `edit` fills
 * it and mounts the editor, onApply and onRemove write to it, and the new pass flows back as
 * `existing`. That closes the loop the editor depends on, so undo or an edit from elsewhere is
 * just a setState on the store. The spy `applied` records each pass handed over.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { create } from 'zustand';
import type { ChainPass } from '../../../document/filterManifest';
import { passthroughShaderText } from '../../../document/manifest/defaultManifest';
import { isAnyEditorUnsaved } from '../../../document/session/sessionParts';
import { validateFragmentShader } from '../../../shader/validate/validateFragmentShader';
import { mount } from '../../../ui/testing/mount';
import { CustomPassEditor } from './CustomPassEditor';
import { lintBackgroundShader, starterBackgroundShader } from './lintBackgroundShader';
import { PipelineStageView } from './PipelineStageView';
import { findPassError } from './passError';
import { landmarkArray, landmarkIndexGroups } from './passReference';

/**
 * Matches the whole name, so that a button whose name merely contains the word is not taken.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const checkbox = (name: RegExp) => page.getByRole('checkbox', { name });
const text = (words: string | RegExp) => page.getByText(words);

/**
 * Shared by the tests, so those that look at its calls reset it first.
 */
const applied = vi.fn();

const filter = create<{ readonly pass?: ChainPass }>()(() => ({}));

/**
 * The store is filled before mounting, as the editor takes its first draft from `existing`. Called
 * without a pass, it writes undefined over the one that an earlier test left.
 */
function edit(pass?: ChainPass): void {
  filter.setState({ pass });
  mount(<Edited />);
}

/**
 * Stands in for the parent: it reads the store, so each write draws the editor again with the new
 * pass.
 */
function Edited() {
  const { pass } = filter();
  return (
    <CustomPassEditor
      existing={pass}
      assets={[{ id: 'a', name: 'art/frame.png', type: 'texture' }]}
      parameterNames={[]}
      blendshapesRequired={false}
      onRequireBlendshapes={() => undefined}
      findError={(next) => findPassError({}, next)}
      onApply={(next) => {
        applied(next);
        // Hands back a new object, as a real store would, so the editor has to recognise its own
        // result by content and not by identity.
        filter.setState({ pass: { ...next, id: 'custom_shader' } });
      }}
      onRemove={() => filter.setState({ pass: undefined })}
    />
  );
}

test('a pass reaches the filter only when it is applied', async () => {
  applied.mockReset();
  edit();
  // The shader is still blank, which keeps the button disabled.
  await expect.element(button('Apply pass')).toHaveAttribute('aria-disabled', 'true');
  await checkbox(/^Apply after 3D/).click();
  await checkbox(/^Enable feedback/).click();
  await page.getByRole('button', { name: 'asset' }).click();
  await button('Insert passthrough').click();
  // Options, an input and the shader text have changed by now, all of them in the draft alone.
  expect(applied).not.toHaveBeenCalled();
  await button('Apply pass').click();
  // The source is 'frame' because the picture 'art/frame.png' has no manifestKey, so the stem of
  // its file name is used.
  expect(applied).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({
      shader: passthroughShaderText,
      after3D: true,
      inputs: expect.arrayContaining([
        { type: 'asset', uniformName: 'u_texture', source: 'frame' },
      ]),
    }),
  );
  await expect.element(text('Applied · feedback · after 3D')).toBeVisible();

  const source = page.getByRole('textbox', { name: 'Fragment shader' });
  // Entering and leaving the field with nothing typed must not store again; the count stays at
  // one.
  await source.click();
  await userEvent.tab();
  expect(applied).toHaveBeenCalledOnce();
  // The name inside a GLSL comment is enough here: the box for the flag is never ticked, yet the
  // stored pass declares the uniform. Leaving the field does the storing, without a click on the
  // button.
  await userEvent.fill(source, `${passthroughShaderText}// mirrorInputX`);
  await userEvent.tab();
  await expect.element(text(/· mirror flag$/)).toBeVisible();
});

test('what the editor cannot show of a pass is kept', async () => {
  applied.mockReset();
  // An input type for which the editor has no button. Like `order` and `extra`, it has to survive
  // the way through the draft and back.
  const earlier = { type: 'previous_pass', uniformName: 'u_before' } as const;
  const pass = { id: 'custom_shader', shader: 'x', inputs: [earlier], order: 4, extra: 1 };
  edit(pass);
  await button('Apply pass').click();
  expect(applied.mock.calls[0]![0]).toMatchObject({ order: 4, extra: 1 });
  expect(applied.mock.calls[0]![0].inputs).toContainEqual(earlier);
});

test('looking at a pass changes nothing, and one that changes elsewhere shows anew', async () => {
  applied.mockReset();
  // Builds a new object at each call, so the prop differs by identity even where the content is
  // the same. The feedback uniform has a name of its own to show that it is kept.
  const pass = (shader: string): ChainPass => ({
    id: 'custom_shader',
    shader,
    inputs: [{ type: 'feedback', uniformName: 'u_trail' }],
    enableFeedback: true,
  });
  const source = page.getByRole('textbox', { name: 'Fragment shader' });
  edit(pass('one'));
  await source.click();
  await userEvent.tab();
  expect(applied).not.toHaveBeenCalled();
  // The draft still equals 'one', so the change from outside is taken over.
  filter.setState({ pass: pass('two') });
  await expect.element(source).toHaveValue('two');
  // Typed but not stored, as the field keeps the focus. The next change from outside must
  // therefore leave it alone.
  await userEvent.fill(source, 'mine');
  filter.setState({ pass: pass('three') });
  await expect.element(source).toHaveValue('mine');
  await button('Apply pass').click();
  // Looks at the last call, since the click first takes the focus from the field, and that can
  // store the draft by itself.
  expect(applied.mock.lastCall![0].inputs).toContainEqual({
    type: 'feedback',
    uniformName: 'u_trail',
  });
});

test('a shader that is left half-typed is kept, and runs once it is sound and applied', async () => {
  edit({ id: 'custom_shader', shader: passthroughShaderText });
  const source = page.getByRole('textbox', { name: 'Fragment shader' });
  // Reads the store at each call, so it gives the pass as it is after the latest step.
  const pass = () => filter.getState().pass;
  // Cuts the closing brace at the end, which leaves a shader that can't compile.
  await userEvent.fill(source, passthroughShaderText.replace(/}\s*$/, ''));
  await userEvent.tab();
  expect(pass()?.enabled).toBe(false);
  await expect
    .element(text(/^Switched off, because the shader has errors\. Line \d+:/))
    .toBeVisible();
  await userEvent.fill(source, passthroughShaderText);
  await userEvent.tab();
  // The corrected text is stored on leaving the field, but the pass stays off, because a pending
  // pass keeps the `enabled: false` of the stored one.
  expect(pass()).toMatchObject({ enabled: false, shader: passthroughShaderText });
  await button('Apply pass').click();
  // The field is gone altogether, not set to true: applying drops it, and a pass without errors
  // doesn't get it back.
  expect(pass()).not.toHaveProperty('enabled');
  await expect.element(text(/^Switched off/)).not.toBeInTheDocument();
});

test('a removed pass leaves nothing to apply behind, and is back whole after undo', async () => {
  const pass = { id: 'custom_shader', shader: passthroughShaderText, enableFeedback: true };
  edit(pass);
  // Leaves an edit that is not applied, so that Remove has something to discard besides the pass.
  await checkbox(/^Apply after 3D/).click();
  expect(isAnyEditorUnsaved()).toBe(true);
  await button('Remove').click();
  // Remove has reset the draft to the defaults, which equal a filter without a pass.
  expect(isAnyEditorUnsaved()).toBe(false);
  const source = page.getByRole('textbox', { name: 'Fragment shader' });
  await expect.element(source).toHaveValue('');
  // Plays the undo by putting the very same pass back. The draft is untouched since the removal,
  // so it follows.
  filter.setState({ pass });
  await expect.element(source).toHaveValue(passthroughShaderText);
  await expect.element(checkbox(/^Enable feedback/)).toBeChecked();
  // The tick made before the removal was part of the discarded draft and must not return with the
  // pass.
  await expect.element(checkbox(/^Apply after 3D/)).not.toBeChecked();
});

test('copied landmarks compile, and avoid what crashes phones', async () => {
  // Keeps the test off the real clipboard, which can refuse for want of permission or focus, and
  // records what would have been written.
  const copy = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue();
  edit();
  await button('Uniforms').click();
  await button('textureCoordinate').click();
  await button('Landmarks').click();
  // Opening the landmarks has to close the uniforms, whose text is then out of the document.
  await expect.element(text('Always available')).not.toBeInTheDocument();
  await button('Chin tip').click();
  // Compares the whole list of calls, so a click that only opens a drawer must not copy anything.
  expect(copy.mock.calls).toEqual([
    ['in vec2 textureCoordinate;'],
    ['vec2 kPts[1] = vec2[1](u_landmarks2D[152]);'],
  ]);
  // Each group goes through the compiler inside main, where the copied array belongs. The loop
  // reads as many points as the group has indices, and an index of 478 or more would lie outside
  // the declared array.
  for (const group of landmarkIndexGroups) {
    const source = `#version 300 es
      precision highp float;
      uniform vec2 u_landmarks2D[478];
      out vec4 fragColor;
      void main() {
        ${landmarkArray(group)}
        vec2 sum = vec2(0.0);
        for (int i = 0; i < ${group.indices.length}; i++) sum += kPts[i];
        fragColor = vec4(sum, 0.0, 1.0);
      }`;
    expect(validateFragmentShader(source)).toMatchObject({ compiled: true, diagnostics: [] });
  }
});

test('the lint names each fault, and the starter has none', () => {
  expect(lintBackgroundShader(starterBackgroundShader)).toEqual({ errors: [], warnings: [] });
  expect(validateFragmentShader(starterBackgroundShader).diagnostics).toEqual([]);
  // Blank text is no fault: an editor that is still empty shows neither errors nor warnings.
  expect(lintBackgroundShader(' \n')).toEqual({ errors: [], warnings: [] });
  // Has one opening brace, and its only closing ones stand in a line comment. That is 1 against 0
  // in code, or 1 against 2 with the comment, so the braces are unbalanced either way.
  const old =
    '#version 300 es\nvoid main() { gl_FragColor = texture2D(inputImageTexture, p); // }}';
  const { errors, warnings } = lintBackgroundShader(old);
  // Compares the first 18 characters, which leaves the rest of each message free to change.
  expect(errors.map((message) => message.slice(0, 18))).toEqual([
    'Missing an "out ve',
    'Unbalanced { } bra',
  ]);
  // Takes the first quoted word of each warning, the name it is about. A warning without quotes
  // would give undefined and fail the comparison.
  expect(warnings.map((message) => /"(.*?)"/.exec(message)?.[1])).toEqual([
    'texture2D(',
    'gl_FragColor',
    'u_hasSegmentationMask',
  ]);
});

test('the stages follow the filter', async () => {
  // Together with lutCombine in the config below, these are the values that isCombined asks for.
  // There is no lutOrder, so the default 'beforePaint' applies.
  const lut = { lutAsset: 'warm.cube', lutOptions: {}, presetOptions: { target: 'both' } } as const;
  const config = { enabled: true, mode: 'custom', lutCombine: true, ...lut } as const;
  // Takes in the inner items of the overlay card too, as they are list items as well; the checks
  // therefore search for a title instead of counting.
  const titles = () =>
    page
      .getByRole('listitem')
      .all()
      .map((one) => one.element().textContent);
  const view = (props: Partial<Parameters<typeof PipelineStageView>[0]>) =>
    mount(<PipelineStageView hasModels={false} hasFaceMask {...props} />);

  view({ config, customPass: { id: 'custom_shader', after3D: true, enableFeedback: true } });
  await expect.element(text(/^1\. Colour grade \(LUT\) — camera only/)).toBeVisible();
  // Third because target 'both' yields two paint steps, with the grade ahead of them at 1 and the
  // background at 2.
  await expect.element(text(/^3\. Paint silhouette/)).toBeVisible();
  expect(titles().some((title) => title?.startsWith('3b ·'))).toBe(true);
  expect(titles().some((title) => title?.startsWith('2b ·'))).toBe(false);
  await expect.element(text('3D models — none')).toBeVisible();

  // Without lutOptions the grade is no longer combined, though lutCombine is still true. The
  // shader text that names lutTexture runs in place of the paint, so the grade is step 1 with no
  // paint step before it.
  const alone = { ...config, lutOptions: undefined, customShader: 'lutTexture' };
  view({ config: alone, customPass: { id: 'custom_shader' } });
  await expect.element(text(/^1\. Colour grade \(LUT\) — standalone/)).toBeVisible();
  // Asset and paint options are both still set while not combined, which is the case the warning
  // is for.
  await expect.element(text(/whichever you generate last wins/)).toBeVisible();
  // This pass has no after3D, so it runs before the overlay stage and the sentence gains its extra
  // clause.
  await expect.element(text(/, and this custom pass cannot draw over them\./)).toBeVisible();
});
