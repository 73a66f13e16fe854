/*
 * Takes the tools that open, change and export projects through whole sequences of calls in a
 * browser. The tests look at the project store and the manifest after a call as well as at its
 * answer, because a tool may report success only if the project really changed. Consent is played
 * by a spy on window.confirm, and the host's file system by a map in memory.
 */
import { createElement } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { decryptKelvraPackage } from '../../document/package/kelvraCodec';
import { useProjectStore } from '../../document/store/projectStore';
import { openProject, startImporting } from '../../import/testing';
import { InspectorPanel } from '../../inspector/InspectorPanel';
import { select } from '../../inspector/testing';
import { mount } from '../../ui/testing/mount';
import { AppSurfaceStore } from '../../workbench/appSurface';
import { call, file, openManifest, startEditing } from './testing';

beforeEach(() => {
  startImporting();
  startEditing();
});
// Gives window.confirm back, so one test's answer can't decide another.
afterEach(() => vi.restoreAllMocks());

test('unsaved work goes only with its author’s consent', async () => {
  // Makes the project dirty; there has to be unsaved work for the refusals below.
  await call('set_beauty', { smoothing: 1 });
  const kept = openProject();
  const ask = vi.spyOn(window, 'confirm').mockReturnValue(false);
  expect((await call('new_project', { name: 'Next' })).error).toContain('stays open');
  // The id is found despite its capitals, since the answer is the refusal and not an unknown
  // template. Further down the same template is opened by its name.
  expect((await call('open_template', { id: 'CAT_EARS' })).error).toContain('stays open');
  // Compares identity: after a refusal it is still the very same record, not an equal copy.
  expect(openProject()).toBe(kept);
  ask.mockReturnValue(true);
  expect(await call('open_template', { id: 'Cat Ears' })).toMatchObject({ opened: 'Cat Ears' });
  // An opened template hasn't been saved anywhere, so it counts as unsaved work itself.
  expect(useProjectStore.getState().isDirty).toBe(true);
});

test('from the home screen, the next call already finds the new filter', async () => {
  useProjectStore.getState().clearProject();
  AppSurfaceStore.getState().setSurface('home');
  // A name of blanks is treated like none.
  expect(await call('new_project', { name: ' ' })).toEqual({ ok: true, created: 'Untitled' });
  expect((await call('set_beauty', { smoothing: 1 })).ok).toBe(true);
  expect((await call('open_template', { id: 'nope' })).error).toMatch(/^No template "nope". Ids: /);
});

test('what the author types meanwhile counts, though another layer is selected', async () => {
  startEditing({ layers: [{ id: 'title', type: 'text', text: 'Hi' }] });
  select('layer:title');
  mount(createElement(InspectorPanel));
  // The field is filled but not left, so the tool call below comes while the author is still
  // typing.
  await page.getByRole('spinbutton', { name: 'Font size' }).fill('80');
  await call('set_beauty', { smoothing: 1 });
  expect(openManifest().layers).toMatchObject([{ fontSize: 80 }]);
  // One undo takes back the typed size and leaves the beauty, so the two are separate steps and
  // the size is the later one.
  useProjectStore.getState().undo();
  expect(openManifest()).toMatchObject({
    layers: [{ id: 'title', type: 'text', text: 'Hi' }],
    metadata: { beauty: { skinSmoothing: 1 } },
  });
  // toMatchObject passes over extra fields, so the missing one needs its own check.
  expect(openManifest().layers?.[0]).not.toHaveProperty('fontSize');
});

test('a game comes with its texts, and the next one takes its place', async () => {
  // The title holds quotes, a backslash and a line break, each of which could end a Lua string or
  // comment early.
  const made = await call('write_game', { title: 'Say "hi"\\\nos.exit()', summary: 'Blink' });
  expect(made).toMatchObject({
    textSlots: ['statusText', 'scoreText'],
    textLayers: 2,
    warnings: [],
  });
  const source = new TextDecoder().decode(openProject().assets.at(-1)!.data);
  // The line break has to arrive as the two characters \n inside the string.
  expect(source).toContain('local title = "Say \\"hi\\"\\\\\\nos.exit()"');
  // In the heading comment the line break becomes a space; otherwise os.exit() would stand on a
  // line of its own and run as code.
  expect(source.split('\n')[0]).toMatch(/^-- Say "hi"\\ os.exit\(\)/);
  expect(openManifest()).toMatchObject({ type: 'game', game: { script: 'scripts/main.lua' } });

  const files = openProject().assets.length;
  const lua = 'function onStart()\n  kelvra.ui.setScore(0)\nend';
  const { warnings, textLayers } = await call('write_game', { lua });
  expect(warnings).toEqual(['line ?: No onUpdate(dt) — the game will render but never simulate.']);
  expect(textLayers).toBe(0);
  // The same number of files as before: the second script replaced the first instead of joining
  // it.
  expect(openProject().assets).toHaveLength(files);
  expect((await call('read_code')).gameScript).toMatchObject({ source: lua });

  const broken = await call('write_game', { lua: `${lua.replace('setScore', 'setPoints')} end` });
  expect(broken.diagnostics).toEqual([
    "line 3: <eof> expected near 'end'",
    expect.stringMatching(/^line 2: kelvra.ui.setPoints/),
  ]);
});

test('of two scripts, the one that runs is rewritten', async () => {
  // The script that runs is second, so a tool that takes the first one it finds would fail here.
  const scripts = [
    file('scripts/old.lua', 'script', 'old'),
    file('scripts/run.lua', 'script', 'run'),
  ];
  startEditing({ type: 'game', game: { script: 'scripts/run.lua' } }, scripts);
  await call('write_game', { title: 'New' });
  const textOf = (name: string) =>
    new TextDecoder().decode(openProject().assets.find((asset) => asset.name === name)!.data);
  expect(textOf('old.lua')).toBe('old');
  expect(textOf('run.lua')).toContain('onUpdate');
});

test('an export opens again, and lands in the downloads whatever its name says', async () => {
  const written = new Map<string, Uint8Array>();
  window.hostApi = {
    getPath: async () => '/downloads',
    // Map.set returns the map, which is truthy, so each write is reported as done.
    writeFile: async (path: string, bytes: Uint8Array) => Boolean(written.set(path, bytes)),
  } as never;
  await call('set_beauty', { smoothing: 1 });
  // Folders go, the colon becomes an underscore, and the capitals of the extension stay without a
  // second one being added.
  const done = await call('export_package', { fileName: '../../etc/mine: 1.KELVRA' });
  expect(done).toMatchObject({
    path: '/downloads/mine_ 1.KELVRA',
    type: 'beauty_effect',
    validated: true,
  });
  const { manifest } = await decryptKelvraPackage(written.get('/downloads/mine_ 1.KELVRA')!);
  expect(manifest.metadata?.beauty).toEqual({ skinSmoothing: 1 });

  // The manifest names a texture that has no file. The bar in the pattern shows that several
  // reasons are joined into one message.
  startEditing({ name: '', assets: { gone: { type: 'texture', file: 'gone.png' } } });
  expect((await call('export_package')).error).toMatch(/^The package would not load: .* \| /);
});
