/*
 * Runs script templates in a real Lua engine and checks their behaviour through the calls they
 * make. The helper play sets up a kelvra table that notes calls, loads the filled template and
 * calls onStart; the tests then send taps, face events and time, and read what was noted. The
 * engine and the list of calls are shared between a test and the helpers, and start anew before
 * each test. The later tests look at text and needs alone: lint, preview, appending, and the check
 * against a manifest.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type LuaEngine, LuaFactory } from 'wasmoon';
import type { FilterManifest } from '../../document/filterManifest';
import { appendLuaText, findCallbackCollisions } from './appendLuaText';
import { fillLuaTemplate, previewLuaTemplate } from './fillLuaTemplate';
import { lintLuaGameScript } from './lintLuaGameScript';
import { luaTemplates, type SlotValues } from './luaTemplates';
import { checkRecipeNeeds, defaultRecipeValues } from './recipeNeeds';

const templateOf = (id: string) => luaTemplates.find((template) => template.id === id)!;
const step = 1 / 60;

let lua: LuaEngine;
let calls: unknown[][];
beforeEach(async () => {
  lua = await new LuaFactory().createEngine();
  calls = [];
});
// Each engine holds a Lua state of its own, which has to be released by hand.
afterEach(() => lua.global.close());

/** Runs a template against a runtime that notes every call. */
async function play(id: string, values?: SlotValues, sprite: number | null = 1) {
  // Makes a function that notes its arguments and returns a fixed answer. For create that is the
  // sprite number, or nothing when the test passes null.
  const note =
    (name: string, answer?: unknown) =>
    (...given: unknown[]) => {
      calls.push([name, ...given]);
      return answer;
    };
  // Has just some of the runtime's functions; calling another one would be a call of nil, which
  // Lua raises as an error.
  lua.global.set('kelvra', {
    log: note('log'),
    render: { setFloat: note('setFloat'), setBool: note('setBool') },
    sprite: {
      create: note('create', sprite ?? undefined),
      setVisible: note('setVisible'),
      setOpacity: note('setOpacity'),
    },
    ui: {
      setScore: note('setScore'),
      setStatus: note('setStatus'),
      clearStatus: note('clearStatus'),
    },
    game: { emit: note('emit') },
  });
  // Running the text defines the callbacks as globals, which are then looked up by name for each
  // call.
  await lua.doString(fillLuaTemplate(templateOf(id), values));
  const call = (name: string, ...given: unknown[]) => lua.global.get(name)(...given);
  call('onStart');
  const run = (seconds: number) => {
    // Counts whole steps, as taking 1/60 off the time again and again would gather rounding
    // errors: 0.5 seconds make 30 calls.
    for (let left = Math.round(seconds / step); left > 0; left -= 1) call('onUpdate', step);
  };
  return { call, run };
}

/**
 * The last argument is the value written; a sprite or parameter name may stand before it.
 */
const valuesOf = (name: string) =>
  calls.filter(([call]) => call === name).map((call) => call.at(-1));

test('a tap fades the image in and another one out; without the texture nothing happens', async () => {
  const { call, run } = await play('tap-show-hide');
  expect(calls[0]?.slice(0, 2)).toEqual(['create', 'sparkle']);
  call('onTap', 0.5, 0.5);
  run(0.5);
  expect(valuesOf('setOpacity').at(-1)).toBe(1);
  call('onTap', 0.5, 0.5);
  run(0.5);
  expect(valuesOf('setOpacity').at(-1)).toBe(0);
  expect(valuesOf('setVisible').at(-1)).toBe(false);

  // The second run uses the same engine, so its definitions replace the first ones. The list is
  // emptied to count its calls alone: one attempt to create the sprite, and nothing after it.
  calls = [];
  const missing = await play('tap-show-hide', {}, null);
  missing.run(0.1);
  expect(calls).toHaveLength(1);
});

test('taps step a value in a circle, and every ramp stops at its step', async () => {
  const { call, run } = await play('tap-value', { param: 'glow' });
  // Four taps go round once, up by three steps and back to 0. One second is enough for each ramp
  // to finish.
  const reached = [1, 2, 3, 4].map(() => {
    call('onTap', 0, 0);
    run(1);
    return valuesOf('setFloat').at(-1);
  });
  expect(reached).toEqual([0.35, 0.7, 1, 0]);
  // Looks at the values on the way, too: a ramp must not overshoot 1 before it settles.
  expect(Math.max(...(valuesOf('setFloat') as number[]))).toBe(1);
  expect(calls[0]).toEqual(['setFloat', 'glow', 0]);
});

test('a value follows the presence of a face', async () => {
  const { call, run } = await play('face-presence');
  call('onFaceFound');
  // Nine steps bring the value half way; the comparison allows for rounding in their sum.
  run(0.15);
  expect(valuesOf('setFloat').at(-1)).toBeCloseTo(0.5);
  run(1);
  expect(valuesOf('setFloat').at(-1)).toBe(1);
  call('onFaceLost');
  run(1);
  expect(valuesOf('setFloat').at(-1)).toBe(0);
});

test('taps are counted, announced, and the message goes away', async () => {
  const { call, run } = await play('tap-counter', { label: '' });
  expect(calls[0]).toEqual(['setScore', 0, '']);
  call('onTap', 0, 0);
  expect(calls.slice(-3).map(([name]) => name)).toEqual(['setScore', 'setStatus', 'emit']);
  // The message outlasts the first second and is cleared within the next.
  run(1);
  expect(calls.at(-1)?.[0]).toBe('emit');
  run(1);
  expect(calls.at(-1)?.[0]).toBe('clearStatus');
  run(1);
  // The third second adds no clearing; a script that cleared on each step after the end would
  // leave many more.
  expect(valuesOf('clearStatus')).toHaveLength(2);
});

test('the timer keeps its remainder', async () => {
  const { call } = await play('timer');
  call('onUpdate', 2.9);
  expect(valuesOf('setBool')).toEqual([false]);
  // 2.9 and 6.2 make 9.1 seconds, past the marks at 3, 6 and 9, so one long step switches three
  // times and leaves 0.1 over.
  call('onUpdate', 6.2);
  expect(valuesOf('setBool')).toEqual([false, true, false, true]);
  // With the 0.1 left over this makes 2.9, still short of 3; the next 0.2 reach 3.1 and switch
  // again.
  call('onUpdate', 2.8);
  expect(valuesOf('setBool')).toHaveLength(4);
  call('onUpdate', 0.2);
  expect(valuesOf('setBool')).toHaveLength(5);
});

test('whatever an author types stays a text of the script', async () => {
  // Holds what could break out of a string or upset the filling: a quote, a backslash, a line
  // break, a replacement pattern and a slot mark. The last two have to come out as typed, not
  // filled in again.
  const typed = `a"\\)\nkelvra.log("gone") --[[ $& \${texture}`;
  await play('tap-show-hide', { texture: typed });
  // With create as the one call, the typed log line cannot have run as code.
  expect(calls).toEqual([['create', typed, expect.anything()]]);
});

test('no template has faults of its own', () => {
  for (const template of luaTemplates) {
    // No manifest is passed, so the rules on textures and head models are left out, while a
    // missing onUpdate would still be reported.
    expect(lintLuaGameScript(fillLuaTemplate(template))).toEqual([]);
  }
});

test('the preview shows the beginning of the code', () => {
  expect(previewLuaTemplate(templateOf('empty'))).toEqual({
    lines: ['function onStart()', '  kelvra.log("script started")', 'end', 'function onUpdate(dt)'],
    truncated: true,
  });
});

test('an addition goes to the end, and names what it would define again', () => {
  expect(appendLuaText(' \n', 'new\n')).toBe('new\n');
  expect(appendLuaText('old\n\n\n', 'new\n')).toBe('old\n\nnew\n');
  // Only the first is a global definition, and its indentation does not matter. The local function
  // and the one in a table replace nothing of the template's.
  const script =
    '\t function onUpdate (dt) end\nlocal function onStart() end\nfunction m.onTap() end';
  expect(findCallbackCollisions(templateOf('tap-value'), script)).toEqual(['onUpdate']);
});

test('needs are checked against the project, and what it has fills the slots', () => {
  const check = (id: string, manifest: unknown) =>
    checkRecipeNeeds(templateOf(id), manifest as FilterManifest);
  const pass = {
    id: 'a',
    uniforms: [
      { name: 'glow', type: 'Float' },
      { name: 'on', type: 'bool' },
    ],
  };
  const ready = {
    type: 'game',
    chain: { passes: [{}, pass] },
    game: { ui: { scoreText: 'points', statusText: '' } },
    layers: [
      { type: 'text', text: 'P $PARAM( points )' },
      { type: 'text', text: '$PARAM(scoreText)' },
    ],
  };
  // The uniform is found in the second pass although its type is written with a capital, and the
  // bool is not offered. The need counts as met even though the parameter is undeclared; the note
  // tells the author.
  expect(check('tap-value', ready)[1]).toMatchObject({
    met: true,
    options: [{ value: 'glow', note: 'not declared — the app cannot set it' }],
  });
  expect(defaultRecipeValues(templateOf('tap-value'), ready as never)).toEqual({ param: 'glow' });
  // Without a project there is no uniform to choose, so the template's own text is taken.
  expect(defaultRecipeValues(templateOf('tap-value'), null)).toEqual({ param: 'glowAmount' });
  expect(check('tap-counter', ready).map(({ met }) => met)).toEqual([true, true, false, true]);
  expect(check('empty', { type: 'effect' })[0]?.detail).toContain('this package is "effect"');
  expect(check('empty', {})[0]?.detail).toContain('this package is untyped');
});
