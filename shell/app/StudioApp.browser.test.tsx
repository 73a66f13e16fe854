/*
 * Mounts the whole app in a real browser against a fake host and checks how home, editor,
 * shortcuts, menu, preview and closing act on the shared stores. A test works from two sides: it
 * clicks and types like a user, and it calls the handlers that the page has subscribed at the
 * host. Stores and host are module-wide, so `afterEach` empties the stores after each test, while
 * members that a test has put on `host` stay for the tests after it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { HostApi } from '../../bridge/channels';
import type { FilterLayer } from '../../document/filterManifest';
import {
  clearRecoverySnapshot,
  recoverySettled,
} from '../../document/projectFile/recoverySnapshot';
import { setCurrentPath } from '../../document/session/openProject';
import { registerSessionPart } from '../../document/session/sessionParts';
import { claimUndo } from '../../document/session/undoOwner';
import { useProjectStore } from '../../document/store/projectStore';
import { useEnginePreview } from '../../engine/useEnginePreview';
import { InspectorText } from '../../inspector/fields/InspectorText';
import { useToastStore } from '../../ui/notices/toastStore';
import { mount } from '../../ui/testing/mount';
import { AppSurfaceStore } from '../../workbench/appSurface';
import { useShellUi } from '../../workbench/shellUi';
import { StudioApp } from './StudioApp';
import { runSaveMenuAction } from './saveCommands';

const store = useProjectStore.getState;
const surface = () => AppSurfaceStore.getState().surface;
/**
 * Goes through the store like an edit in the app, so it marks the project as dirty and can be
 * undone.
 */
const edit = (description: string) =>
  store().updateManifest({ ...store().project!.manifest, description });
const notices = () => useToastStore.getState().items.map(({ title }) => title);

/** A host that keeps every handler the page subscribes, by method name. */
const handlers: Record<string, (...args: unknown[]) => unknown> = {};
/**
 * Members that a test has put on the target come first. Other names yield a function: if the name
 * starts with "on" it keeps its argument as the handler and returns the unsubscriber, otherwise it
 * resolves to the entry in `answers`, or to null.
 */
const host = new Proxy({} as HostApi, {
  get: (own, method: string) =>
    Reflect.get(own, method) ??
    ((argument: never) => {
      // `answers` is declared further down, which works because it is read only when a method is
      // called, after the module has run.
      if (!method.startsWith('on')) return Promise.resolve(answers[method] ?? null);
      handlers[method] = argument;
      return () => delete handlers[method];
    }),
});

/** What the host says to those who rely on an answer. */
const answers: Readonly<Record<string, unknown>> = {
  getPath: '',
  previewGetState: { open: false, alwaysOnTop: true },
  livePreviewStartServer: { success: true },
  livePreviewGetStatus: { isRunning: true, connectedDevices: 0 },
};

beforeEach(() => {
  window.hostApi = host;
});

afterEach(() => {
  localStorage.clear();
  delete window.hostApi;
  store().clearProject();
  useToastStore.getState().clear();
  useEnginePreview.getState().unregister();
  // The burst test leaves its fake clock running and relies on this line. It also covers a test
  // that fails halfway.
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('every opened project brings the editor forward; going home stops the preview', async () => {
  const stop = vi.fn();
  mount(<StudioApp />);
  expect(surface()).toBe('home');
  store().createNewProject('one');
  await vi.waitFor(() => expect(surface()).toBe('editor'));
  const back = page.getByRole('button', { name: 'Back to home' });
  await expect.element(back).toBeVisible();

  edit('dirty');
  // Refuses the first question and agrees to later ones, so the first click on Back has to stay in
  // the editor and the second has to leave it.
  const confirm = vi.spyOn(window, 'confirm').mockReturnValueOnce(false).mockReturnValue(true);
  await back.click();
  expect([surface(), confirm.mock.calls[0]?.[0]]).toEqual([
    'editor',
    'Close this filter?\n\n“one” has unsaved changes. They will be lost.',
  ]);
  // The preview panel loads late, and would take these controls' place.
  await vi.waitFor(() => expect(useEnginePreview.getState().stop).not.toBeNull());
  useEnginePreview.getState().registerControls(async () => {}, stop);
  await back.click();
  // Going home keeps the project in the store. Only signing out, below, empties it.
  expect([surface(), stop.mock.calls.length, store().project?.name]).toEqual(['home', 1, 'one']);
  // What was agreed to on leaving is not asked again.
  confirm.mockClear();
  await page.getByRole('button', { name: 'Sign out' }).click();
  expect([confirm.mock.calls.length, store().project]).toEqual([0, null]);
  store().createNewProject('two');
  await vi.waitFor(() => expect(surface()).toBe('editor'));
});

test('the export key needs a project, and dialogs keep the keys that would replace it', async () => {
  mount(<StudioApp />);
  // Pressed while no project is open. The dialogs are counted only once the editor shows, so an
  // export that was merely delayed would be noticed too.
  await userEvent.keyboard('{Control>}e{/Control}');
  store().createNewProject('hat');
  await expect.element(page.getByRole('button', { name: 'Back to home' })).toBeVisible();
  const dialogs = page.getByRole('dialog');
  expect(dialogs.elements()).toHaveLength(0);
  await userEvent.keyboard('{Control>}e{/Control}');
  await expect.element(page.getByRole('dialog', { name: 'Export' })).toBeVisible();
  // The new-filter dialog must not join the export: the count stays 1 instead of going to 2.
  await userEvent.keyboard('{Control>}n{/Control}');
  expect(dialogs.elements()).toHaveLength(1);
});

test('the menu undoes in the focused text field first, else in the project', async () => {
  store().createNewProject('x');
  const root = mount(<StudioApp />);
  edit('edited');
  // A plain input that React did not render, so the menu has to go by the focus and not by one of
  // the app's own fields.
  const input = root.appendChild(document.createElement('input'));
  input.focus();
  await userEvent.keyboard('abc');
  handlers.onMenuUndo?.();
  // How many letters one native undo takes back is up to the browser, so it is enough that the
  // text changed.
  expect(input.value).not.toBe('abc');
  expect(store().project?.manifest.description).toBe('edited');
  // With the focus gone, the same menu command goes on to the project's history.
  input.blur();
  handlers.onMenuUndo?.();
  expect(store().project?.manifest.description).not.toBe('edited');
  handlers.onMenuRedo?.();
  expect(store().project?.manifest.description).toBe('edited');
});

test('undo belongs to what is in front: an open editor, else the project, unless a dialog covers it', async () => {
  store().createNewProject('x');
  mount(<StudioApp />);
  edit('edited');
  const pressUndo = () => userEvent.keyboard('{Control>}z{/Control}');
  const description = () => store().project?.manifest.description;
  const history = { undo: vi.fn(), redo: vi.fn(), canUndo: () => true, canRedo: () => false };
  const release = claimUndo(history);
  await pressUndo();
  handlers.onMenuUndo?.();
  handlers.onMenuRedo?.();
  // The key and the menu each undo once, which makes 2. Redo was asked for as well, but `canRedo`
  // answers false, so its count stays 0.
  expect([history.undo.mock.calls.length, history.redo.mock.calls.length]).toEqual([2, 0]);
  // Gives undo back to the project. With the claim still in place, the steps below would reach
  // `history` and prove nothing about dialogs.
  release();

  await userEvent.keyboard('{Control>}e{/Control}');
  await expect.element(page.getByRole('dialog', { name: 'Export' })).toBeVisible();
  await pressUndo();
  handlers.onMenuUndo?.();
  expect(description()).toBe('edited');
  await userEvent.keyboard('{Escape}');
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();

  vi.spyOn(window, 'confirm').mockReturnValue(true);
  await page.getByRole('button', { name: 'Back to home' }).click();
  // The project is still in the store on the home screen, but nobody sees it, so the key must
  // leave it unchanged.
  await pressUndo();
  expect(description()).toBe('edited');
});

test('a burst of edits refreshes a running preview once, with one notice for all failures', async () => {
  store().createNewProject('x');
  mount(<StudioApp />);
  // No preview is registered yet, so this edit must not add to the reloads counted below.
  edit('preview is off');
  // The first two reloads fail and later ones succeed, so one notice has to cover both failures
  // and the third reload has to remove it.
  const reload = vi
    .fn(async () => {})
    .mockRejectedValueOnce(new Error('no'))
    .mockRejectedValueOnce(new Error('no'));
  useEnginePreview.getState().register(reload);
  const settled = (calls: number) => vi.waitFor(() => expect(reload).toHaveBeenCalledTimes(calls));
  // From here `vi.waitFor` moves the fake clock on at each check, which is what lets a delayed
  // refresh come due inside `settled`.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] });
  // Three edits with 5 ms between them have to end in a single reload, not in three.
  for (const text of ['a', 'b', 'c']) {
    edit(text);
    vi.advanceTimersByTime(5);
  }
  await settled(1);
  edit('d');
  await settled(2);
  // Both failures have happened by now, and still only one title is in the list.
  await vi.waitFor(() => expect(notices()).toEqual(['Preview could not refresh']));
  edit('e');
  await settled(3);
  await vi.waitFor(() => expect(notices()).toEqual([]));

  const { setHeld } = useEnginePreview.getState();
  setHeld(true);
  edit('f');
  // Five seconds pass without a fourth reload while the preview is held. Letting go is then enough
  // to send the waiting edit, with no further change to the project.
  vi.advanceTimersByTime(5000);
  expect(reload).toHaveBeenCalledTimes(3);
  setHeld(false);
  await settled(4);
});

test('reverting asks once, and only for a filter that has a file', async () => {
  store().createNewProject('x');
  mount(<StudioApp />);
  const confirm = vi.spyOn(window, 'confirm').mockReturnValue(true);
  edit('dirty');
  // Without a path there is nothing to go back to: the notice appears and no question is asked,
  // hence the 0.
  runSaveMenuAction('revert');
  expect([confirm.mock.calls.length, notices()]).toEqual([0, ['This filter has never been saved']]);
  // With a path the question is asked. The fake host has no content to give, so reading fails, and
  // the edited project has to stay open and dirty.
  setCurrentPath('/x.kelvraproj');
  runSaveMenuAction('revert');
  await vi.waitFor(() => expect(notices()).toContain('That project could not be read'));
  expect([confirm.mock.calls.length, store().isDirty]).toEqual([1, true]);
});

test('the close guard tells of unsaved work, and a cancelled save keeps the window open', async () => {
  store().createNewProject('hat');
  mount(<StudioApp />);
  edit('dirty');
  expect(await handlers.onCloseRequest?.('query')).toEqual({ dirty: true, name: 'hat' });
  // The project has no path and the host answers null when asked, so the save ends without a file
  // and must not report success.
  expect(await handlers.onCloseRequest?.('save')).toEqual({ saved: false });
});

test('what is typed in a field that was not left is asked about and saved', async () => {
  store().createNewProject('hat');
  mount(<StudioApp />);
  setCurrentPath('/hat.kelvraproj');
  const root = mount(
    <InspectorText aria-label="Note" value="" onCommit={(description) => edit(description)} />,
  );
  const box = root.querySelector('input')!;
  const notifyDirty = vi.fn();
  // Has to be in place before the typing starts, since the page calls it while the text is being
  // entered.
  Object.assign(host, { notifyDirty });
  // Three letters lead to one call: the host hears that the state changed, not about each key.
  await userEvent.type(box, 'one');
  // The host knows before it asks: a busy page may answer too late.
  expect(notifyDirty.mock.calls).toEqual([[true]]);
  expect(await handlers.onCloseRequest?.('query')).toEqual({ dirty: true, name: 'hat' });
  Object.assign(host, { writeFile: async () => true });
  await userEvent.type(box, 'two');
  // A save that works has to clear older errors, so this title must be missing from the list
  // below.
  useToastStore.getState().push({ severity: 'error', title: 'from before' });
  runSaveMenuAction('save');
  await vi.waitFor(() => expect(notices()).toEqual(['Project saved']));
  // The focus never left the field, so saving itself has to fetch the text. Both parts arrive as
  // "onetwo".
  expect([store().project?.manifest.description, store().isDirty]).toEqual(['onetwo', false]);
});

test('text in an open editor counts as unsaved; a refusal to store it keeps the window open', async () => {
  store().createNewProject('hat');
  mount(<StudioApp />);
  // A `typed` draft can be stored. A `faulty` one stays as it is when asked, and therefore remains
  // unsaved.
  let draft: 'stored' | 'typed' | 'faulty' = 'typed';
  const leave = registerSessionPart({
    revision: () => draft,
    addTo: (contents) => contents,
    isUnsaved: () => draft !== 'stored',
    storeDraft: () => {
      if (draft === 'typed') draft = 'stored';
    },
  });
  setCurrentPath('/hat.kelvraproj');
  const writeFile = vi.fn(async () => true);
  Object.assign(host, { writeFile });
  expect(await handlers.onCloseRequest?.('query')).toEqual({ dirty: true, name: 'hat' });
  expect(await handlers.onCloseRequest?.('save')).toEqual({ saved: true });
  expect(writeFile).toHaveBeenCalled();

  // From here `storeDraft` changes nothing. The part is still unsaved after it was asked to store,
  // and that has to stop the save before a file is written.
  draft = 'faulty';
  writeFile.mockClear();
  expect(await handlers.onCloseRequest?.('save')).toEqual({ saved: false });
  expect(writeFile).not.toHaveBeenCalled();
  expect(notices()).toContain('The project was not saved');
  // The project itself was saved above, so the one question asked here comes from the draft alone.
  const confirm = vi.spyOn(window, 'confirm').mockReturnValue(false);
  await page.getByRole('button', { name: 'Back to home' }).click();
  expect([confirm.mock.calls.length, surface()]).toEqual([1, 'editor']);
  // Without this the faulty draft would count as unsaved work in the tests that follow.
  leave();
});

test('a selection ends with its layer and with its project', async () => {
  mount(<StudioApp />);
  const layer = { id: 'photo', type: 'media' } as const;
  const row = {
    id: 'layer:photo',
    name: 'Photo',
    kind: 'video',
    anchor: 'none',
    technicalName: 'photo',
  } as const;
  const { select } = useShellUi.getState();
  const selected = () => useShellUi.getState().selection?.id;
  const setLayers = (layers: FilterLayer[]) =>
    store().updateManifest({ ...store().project!.manifest, layers });

  store().createNewProject('one');
  setLayers([layer]);
  select(row);
  // The new project has no such layer, and the selection is gone at once, without the wait that
  // the removal of a layer needs below.
  store().createNewProject('two');
  expect(selected()).toBeUndefined();

  setLayers([layer]);
  select(row);
  setLayers([]);
  await vi.waitFor(() => expect(selected()).toBeUndefined());
});

test('the window does not close on a recovery copy that is still to be cleared', async () => {
  mount(<StudioApp />);
  let finishWriting = () => {};
  // The write stays pending until `finishWriting` is called, which holds the clearing at its
  // halfway point.
  const writeFile = vi.fn(() => new Promise<void>((resolve) => (finishWriting = resolve)));
  Object.assign(host, { getPath: async () => '/data', writeFile });
  clearRecoverySnapshot();
  const answered = vi.fn();
  const answer = Promise.resolve(handlers.onCloseRequest?.('query')).then(answered);
  // Once the write has begun, the missing answer shows that the close request waits for it.
  // Without this wait the check could pass before the clearing had even started.
  await vi.waitFor(() => expect(writeFile).toHaveBeenCalled());
  expect(answered).not.toHaveBeenCalled();
  finishWriting();
  await answer;
  expect(answered).toHaveBeenCalledWith({ dirty: false });
});

test('opening a project leaves a recovery copy alone that is still to be offered', async () => {
  let finishReading = () => {};
  // Keeps the recovery copy in the middle of being read, so that the project below opens before
  // anything could be offered.
  const readFile = vi.fn(() => new Promise<void>((resolve) => (finishReading = resolve)));
  const writeFile = vi.fn(async () => true);
  Object.assign(host, { getPath: async () => '/data', readFile, writeFile });
  mount(<StudioApp />);
  await vi.waitFor(() => expect(readFile).toHaveBeenCalled());
  store().createNewProject('x');
  setCurrentPath('/x.kelvraproj');
  finishReading();
  // Recovery has to be through before the check, or the absence of a write would only show that it
  // was too early.
  await recoverySettled();
  expect(writeFile).not.toHaveBeenCalled();
});
