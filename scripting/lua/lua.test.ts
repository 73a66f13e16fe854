/*
 * Checks the tools that read Lua as text: the language a file name stands for, what remains once
 * comments and strings are blanked, what the linter reports, and which text slots a script writes.
 * No Lua is run here. The line breaks in the sample scripts matter, because most expected findings
 * carry a line number.
 */
import { expect, test } from 'vitest';
import type { FilterManifest } from '../../document/filterManifest';
import { findHudTextSlots } from './findHudTextSlots';
import { lintLuaGameScript } from './lintLuaGameScript';
import { blankLuaCommentsAndStrings, scriptLanguageOf } from './luaSource';

/**
 * Put after a script so that the missing step adds no warning of its own. It comes last, so the
 * script's line numbers stay as they are.
 */
const step = '\nfunction onUpdate(dt) end';
const lint = (text: string, manifest?: unknown) =>
  lintLuaGameScript(text + step, manifest as FilterManifest).map(
    ({ line, message }) => `${line}: ${message}`,
  );

test('files are known by their extension', () => {
  expect(['a.LUA', 'b.frag', 'lua', 'c.txt', ''].map(scriptLanguageOf)).toEqual([
    'lua',
    'glsl',
    'lua',
    'plain',
    'plain',
  ]);
});

test('only code is left, each character in its place', () => {
  // In order: a long comment ends at a bracket of its own level; three dashes begin a line
  // comment, not a long one; an escaped quote does not end a string; an open string ends at the
  // line break; a literal in long brackets stays as code.
  const cases = [
    ['a --[==[ x ]] \n y ]==] b', 'a \n b'],
    ['a ---[[ x\nb', 'a \nb'],
    ["a = 'it\\'s -- no' .. b -- yes", 'a = .. b '],
    ['a = "open\nb', 'a = \nb'],
    ['[[ code ]]', '[[ code ]]'],
  ] as const;
  for (const [source, left] of cases) {
    const blanked = blankLuaCommentsAndStrings(source);
    // Runs of spaces are collapsed to keep the cases readable; the length check then shows that no
    // character was lost.
    expect(blanked.replace(/ +/g, ' ')).toBe(left);
    expect(blanked).toHaveLength(source.length);
  }
  expect(blankLuaCommentsAndStrings('a = "x" -- y', true).trim()).toBe('a = "x"');
});

test('calls and callbacks that the runtime does not know are reported by rule, then by place', () => {
  const script = `function onUpdat(dt) end
-- kelvra.nothing.here()
kelvra.log("kelvra.nope") kelvra.apiVersion()
kelvra.ui.setScor(1) local ui = kelvra.ui
kelvra.constructor() kelvra.sprit.create()
local function onTab(x, y) end`;
  expect(lint(script)).toEqual([
    '4: kelvra.ui.setScor does not exist — did you mean setScore?',
    '5: kelvra.constructor is not part of the API',
    '5: kelvra.sprit is not part of the API — did you mean kelvra.sprite?',
    '1: onUpdat() is never called by the runtime — did you mean onUpdate()?',
    '6: onTab() is never called by the runtime — did you mean onTap()?',
  ]);
  // The first four are not close enough to a callback to count as misspelt, M.onTab belongs to a
  // table, and OnUpdate does not begin with a small "on".
  const own = ['onPause', 'onResume', 'onHit', 'onStop', 'M.onTab', 'OnUpdate'];
  expect(lint(own.map((name) => `function ${name}() end`).join('\n'))).toEqual([]);
});

test('a script without a step warns; an empty one has nothing to say', () => {
  // Lua tells capitals from small letters, so OnUpdate is no step.
  expect(lintLuaGameScript('function OnUpdate() end')).toEqual([
    { severity: 'warning', message: expect.stringContaining('never simulate') },
  ]);
  expect(lintLuaGameScript(' \n')).toEqual([]);
});

test('sprites need declared textures', () => {
  const script = `kelvra.sprite.create("brid", {})
kelvra.sprite.acquire('brid')
kelvra.sprite.setAsset(self.sprite, "pipe")
kelvra.particles.emit(pool[1], "brid2")`;
  const assets = {
    bird: { type: 'texture' },
    head: { type: 'model3d' },
    pipe: { type: 'texture' },
  };
  // "brid" is used twice but reported once, and "pipe" is declared. "brid2" goes unreported
  // because pool[1] is not the plain argument that may stand before the name.
  expect(lint(script, { assets })).toEqual([
    '1: "brid" is not a texture in this package, so the sprite is never created and nothing draws. Declared textures: bird, pipe.',
  ]);
  expect(lint(script, { assets: { head: { type: 'model3d' } } })).toEqual([]);
});

test('a model that the head moves takes no position from the script', () => {
  const model = (headAnchor: object, gameWorld = true) => ({
    type: 'model3d',
    headAnchor,
    gameWorld,
  });
  // Just the first one is moved by the head: guide is in reference mode, the anchor of prop is
  // off, and plain is not in the game world. The open bracket in the first key would break a
  // pattern built from it.
  const assets = {
    'hat (1': model({ enabled: true }),
    guide: model({ enabled: true, mode: 'reference' }),
    prop: model({ enabled: false }),
    plain: model({ enabled: true }, false),
  };
  const calls = Object.keys(assets).map(
    (key) => `kelvra.model.setTransform("${key}", { rotX = 1, x = 2, posY=3 })`,
  );
  expect(lint(calls.join('\n'), { assets })).toEqual([
    expect.stringMatching(/^1: "hat \(1" is head-anchored.* writes x\/posY\./),
  ]);
  expect(lint('kelvra.model.setTransform("hat (1", { rotX = 1, maxx = 2 })', { assets })).toEqual(
    [],
  );
});

test('text slots are found at their first call', () => {
  const script = `-- kelvra.ui.setCounter(1)
kelvra.render.setText("scoreText", "3")
kelvra.render.setText(name, "3")
kelvra.ui.setScore(1)
kelvra.ui.setStatus("hi") kelvra.ui.clearStatus()
kelvra.render.setText ( 'lives', 2)`;
  expect(findHudTextSlots(script)).toEqual([
    { slot: 'scoreText', via: 'kelvra.ui.setScore()', line: 4 },
    { slot: 'statusText', via: 'kelvra.ui.setStatus()', line: 5 },
    { slot: 'lives', via: 'kelvra.render.setText()', line: 6 },
  ]);
});
