/*
 * Runs the whole editor shell in a real browser and checks how its parts act on each other through
 * the shared stores. Before each test the shell state is put back and a project with one text
 * layer is loaded; a test then mounts the shell, acts through visible controls or the stores, and
 * reads the result from the page or from store state. Viewport sizes matter, since some parts
 * exist only in a narrow or only in a wide window. Stores outlive a test, so whatever the setup
 * does not reset must be set by the test that depends on it.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { FilterLayer } from '../../document/filterManifest';
import { defaultManifest } from '../../document/manifest/defaultManifest';
import { useProjectStore } from '../../document/store/projectStore';
import { usePreviewSource } from '../../engine/previewSource';
import { useEnginePreview } from '../../engine/useEnginePreview';
import { NumberField } from '../../ui/controls/NumberField';
import { SearchField } from '../../ui/controls/SearchField';
import { ToastStack } from '../../ui/notices/ToastStack';
import { mount } from '../../ui/testing/mount';
import { useShellUi } from '../../workbench/shellUi';
import { StudioShell } from './StudioShell';

const title: FilterLayer = { id: 'title', type: 'text', text: 'Hello' };
const shell = () => useShellUi.getState();
/**
 * Taken at import, before any test has changed the store. It holds the actions as well as the
 * values, so it can stand in for the whole state.
 */
const initial = shell();

beforeEach(() => {
  // `true` replaces the state instead of merging into it, so a member that a test added goes too.
  useShellUi.setState(initial, true);
  useEnginePreview.setState({ windowOpen: false });
  const project = { version: '1.0', name: 'Party', created: 0, modified: 0, assets: [] } as const;
  useProjectStore.getState().loadProject({ ...project, manifest: { layers: [title] } });
});

/**
 * Mounts the shell over the full window, since its layout depends on having a size, and returns
 * the spies for tests that check a callback. The toasts are mounted beside it so that a failure
 * notice can be found on the page.
 */
function openShell() {
  const actions = {
    onBack: vi.fn(),
    onSave: vi.fn(),
    onSaveMenu: vi.fn(),
    onExport: vi.fn(),
    onAddLayer: vi.fn(),
    buildPreviewPackage: vi.fn(),
  };
  mount(
    <div style={{ position: 'fixed', inset: 0 }}>
      <StudioShell {...actions} />
      <ToastStack />
    </div>,
  );
  return actions;
}

/**
 * Exact, because a loose name would match too much: "Save" is also part of "More save options",
 * and "Undo" of "Undo — nothing to undo".
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });

test('a narrow window folds its regions once, when it becomes narrow', async () => {
  await page.viewport(1600, 900);
  openShell();
  const panel = page.getByRole('region', { name: 'Layers, files and AI' });
  await expect.element(panel).toBeVisible();

  // Crossing the breakpoint folds the reactions and removes the panel. Both are then opened by
  // hand, and going from 1200 to 1100 must leave them open, since the window was narrow already.
  await page.viewport(1200, 800);
  await expect.element(panel).not.toBeInTheDocument();
  expect(shell().reactionsCollapsed).toBe(true);
  await button('Show the right panel').click();
  shell().setReactionsCollapsed(false);
  await page.viewport(1100, 800);
  await expect.element(panel).toBeVisible();
  expect(shell().reactionsCollapsed).toBe(false);

  // Back in a wide window the panel has a place of its own: it shows although the flag for the
  // floating one is reset to false.
  await page.viewport(1600, 900);
  await expect.element(button('Hide the right panel')).not.toBeInTheDocument();
  await expect.element(panel).toBeVisible();
  expect(shell().panelOverlayOpen).toBe(false);
});

test('the keyboard goes into the floating panel, and back out with Escape', async () => {
  await page.viewport(1200, 800);
  openShell();
  await button('Show the right panel').click();
  await expect.element(page.getByRole('tab', { name: 'Layers' })).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  await expect.element(button('Show the right panel')).toHaveFocus();

  // Focus is on the button again, so Enter opens the panel a second time without the mouse.
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByRole('tab', { name: 'Layers' })).toHaveFocus();
  // The last control of the reactions lies beneath the panel.
  const beneath = button('Add reaction');
  // Focus that moves to a covered control must close the panel, and must stay on that control
  // instead of jumping to the button as it does after Escape.
  (beneath.element() as HTMLElement).focus();
  await expect.element(button('Show the right panel')).toBeVisible();
  await expect.element(beneath).toHaveFocus();
});

test('the settings of another layer start at their top', async () => {
  await page.viewport(1600, 900);
  // Both layers are texts and so have the same settings. Only the scroll position can then tell
  // whether the second one starts at its top.
  const layers = [title, { ...title, id: 'subtitle' }];
  useProjectStore.getState().updateManifest({ layers });
  openShell();
  const select = (id: string) =>
    shell().select({ id: `layer:${id}`, name: id, anchor: 'none', technicalName: id });
  select('title');
  const removal = button('Delete this text');
  await expect.element(removal).toBeInTheDocument();
  // Scrolls the settings down to a control that is out of view at the top. After the switch, the
  // same control must be out of view again.
  removal.element().scrollIntoView();
  await expect.element(removal).toBeInViewport();

  select('subtitle');
  await expect.element(removal).not.toBeInViewport();
});

test('a manifest with a member of the wrong make still shows', async () => {
  openShell();
  const { project, loadProject } = useProjectStore.getState();
  // Breaks one member at a time, so each round tests a single bad value among good ones. The frame
  // gives the shell time to render it, and the member's name is the message of a failing check.
  for (const member of Object.keys(defaultManifest)) {
    loadProject({ ...project!, manifest: { ...defaultManifest, [member]: { a: [{}] } } });
    await new Promise(requestAnimationFrame);
    expect(button('Save').query(), member).not.toBeNull();
  }
  // An object cannot be shown as a title, so the name of the project, "Party", takes its place.
  loadProject({ ...project!, manifest: { displayName: {} as string } });
  await expect.element(page.getByText('Party', { exact: true })).toBeVisible();
});

test('a letter picks a tool, except while the author types or another editor has the keys', async () => {
  openShell();
  shell().select({
    id: 'layer:title',
    name: 'Title',
    kind: 'text',
    anchor: 'none',
    technicalName: 'title',
  });
  const resize = button('Resize');
  await expect.element(resize).toBeInTheDocument();
  // Stands outside the shell's own tree, as another editor's element would. It holds an input
  // first, then each of the two markers that keep the tool keys quiet.
  const host = document.body.appendChild(document.createElement('div'));
  host.innerHTML = '<input>';
  host.querySelector('input')?.focus();
  await userEvent.keyboard('s');
  for (const holder of ['<p data-shortcuts="off">', '<p data-kelvra-overlay>']) {
    host.innerHTML = holder;
    await userEvent.keyboard('s');
  }
  host.innerHTML = '';
  // With Control held, the letter belongs to a shortcut. The check after it covers all the presses
  // so far: had one of them picked Resize, Select would no longer be pressed.
  await userEvent.keyboard('{Control>}s{/Control}');
  await expect.element(button('Select')).toHaveAttribute('aria-pressed', 'true');
  host.remove();
  // With the host gone nothing claims the keys, and the capital letter picks the tool just as the
  // small one would.
  await userEvent.keyboard('S');
  await expect.element(resize).toHaveAttribute('aria-pressed', 'true');
});

test('a tool leads to the view where it works, and is not there where it would do nothing', async () => {
  openShell();
  const hat = { type: 'model3d', file: 'hat.glb' };
  const store = useProjectStore.getState;
  const hatRow = (selection: object) =>
    shell().select({ id: 'asset:hat', name: 'Hat', kind: 'object', ...selection } as never);
  store().updateManifest({ layers: [title], assets: { hat } });
  hatRow({ anchor: 'face', technicalName: 'hat' });
  await button('Rotate').click();
  expect(shell().stageView).toBe('scene');
  await button('Pin to face').click();
  await expect.element(page.getByRole('button', { name: /^Face point/ })).toHaveFocus();
  // Changes only the manifest and leaves the selection as it is. The two can then disagree, which
  // shows that the manifest decides: a hat selected with anchor "face" loses the pin once its hand
  // anchor is on, and one selected with "hand" gets it back once that is off.
  const wear = (enabled: boolean) =>
    store().updateManifest({ assets: { hat: { ...hat, handAnchor: { enabled } } } });
  wear(true);
  await expect.element(button('Pin to face')).not.toBeInTheDocument();
  hatRow({ anchor: 'hand', technicalName: 'hat' });
  wear(false);
  await expect.element(button('Pin to face')).toBeInTheDocument();
  hatRow({ anchor: 'face', technicalName: 'hat' });
  // A disabled asset is not in the scene, so there is nothing for Rotate to turn.
  store().updateManifest({ layers: [title], assets: { hat: { ...hat, enabled: false } } });
  await expect.element(button('Rotate')).not.toBeInTheDocument();

  // A text layer can be moved but not rotated, and its tools work in the layout. The key for Move
  // must therefore change the view too, not just the tool.
  shell().setStageView('preview');
  shell().select({
    ...{ id: 'layer:title', name: 'Title', kind: 'text' },
    ...{ anchor: 'none', technicalName: 'title' },
  });
  await expect.element(button('Move')).toBeInTheDocument();
  expect(button('Rotate').query()).toBeNull();
  await userEvent.keyboard('m');
  expect(shell().stageView).toBe('layout');

  shell().setStageView('preview');
  shell().select(null);
  await button('Select').click();
  expect(shell().stageView).toBe('scene');
});

test('without layers to place, the stage leaves the layout', async () => {
  openShell();
  await page.getByRole('radio', { name: 'Layout' }).click();
  await expect.element(page.getByRole('region', { name: 'Media layout canvas' })).toBeVisible();
  const { project, updateManifest } = useProjectStore.getState();
  // Spreads the current manifest so that the empty layer list is the only change.
  updateManifest({ ...project?.manifest, layers: [] });
  await expect.element(page.getByRole('radio', { name: 'Layout' })).not.toBeInTheDocument();
  expect(shell().stageView).toBe('preview');
});

test('what is typed counts as unsaved before its field is left, but a search does not', async () => {
  openShell();
  // The fields are mounted beside the shell, so typing has to be noticed outside its tree as well.
  // Their `onChange` does nothing, hence the stores never learn the typed value.
  mount(
    <>
      <NumberField aria-label="Size" value={1} onChange={() => {}} />
      <SearchField label="Find" value="" onChange={() => {}} />
    </>,
  );
  await page.getByRole('searchbox', { name: 'Find' }).fill('hat');
  await expect.element(page.getByText('Saved just now')).toBeInTheDocument();
  await page.getByRole('spinbutton', { name: 'Size' }).fill('2');
  await expect.element(page.getByText('Unsaved')).toBeInTheDocument();
  // Leaving the field ends the pending edit. As the project itself has not changed, the state goes
  // back to saved.
  await userEvent.tab();
  await expect.element(page.getByText('Saved just now')).toBeInTheDocument();
});

test('the top bar tells the state of the project and acts on it', async () => {
  // Two frames of 150 × 1024 bytes make 307,200 bytes, which the bar shows as 300 KB. The 9 bytes
  // given as the file size must not count.
  const frame = new Uint8Array(150 * 1024);
  const { project: opened, loadProject } = useProjectStore.getState();
  const clip = { id: 'clip', type: 'sequence', name: 'clip', frames: [frame, frame] } as const;
  // The clip's own file was much smaller than the frames that ship.
  loadProject({ ...opened!, assets: [{ ...clip, metadata: { fileSize: 9 } }] });
  const { onSaveMenu, onExport } = openShell();
  await expect.element(page.getByText('2 layers · 300 KB')).toBeInTheDocument();
  await expect.element(page.getByText('Saved just now')).toBeInTheDocument();
  await expect.element(button('Undo — nothing to undo')).toBeInTheDocument();
  // Read again after the mount, so the update starts from the project that is open now.
  const { project, updateManifest } = useProjectStore.getState();
  updateManifest({ ...project?.manifest, displayName: 'Summer party' });
  await expect.element(page.getByRole('heading', { name: 'Summer party' })).toBeInTheDocument();
  await expect.element(page.getByText('Unsaved')).toBeInTheDocument();
  await button('Undo').click();
  await expect.element(page.getByRole('heading', { name: 'Party' })).toBeInTheDocument();

  await button('More save options').click();
  await page.getByRole('menuitem', { name: 'Revert to last save' }).click();
  expect(onSaveMenu).toHaveBeenCalledWith('revert');
  await button('Export').click();
  expect(onExport).toHaveBeenCalled();
});

test('starting the preview shows it, unless it plays in a window of its own', async () => {
  openShell();
  // With a preview window open, the stage stays on the scene; without one, it turns to the
  // preview. `playing` is reset in each round so that the button offers to start again.
  for (const [windowOpen, view] of [
    [true, 'scene'],
    [false, 'preview'],
  ] as const) {
    useEnginePreview.setState({ windowOpen });
    usePreviewSource.setState({ playing: false });
    shell().setStageView('scene');
    await button('Start preview').click();
    expect(usePreviewSource.getState().playing).toBe(true);
    expect(shell().stageView).toBe(view);
  }
});

test('an imported file feeds the preview; one that cannot be read leaves the source alone', async () => {
  const openFile = vi.fn();
  window.hostApi = { openFile } as unknown as typeof window.hostApi;
  openShell();
  const importFile = async () => {
    await page.getByRole('button', { name: 'Preview source' }).click();
    await page.getByRole('option', { name: /^Import/ }).click();
  };
  // The extension is in capitals, so the type must be found whatever its case.
  openFile.mockResolvedValueOnce({ fileName: 'Clip.MOV', filePath: '', data: new Uint8Array(1) });
  await importFile();
  const source = usePreviewSource.getState;
  await vi.waitFor(() => expect(source().media).toMatchObject({ mime: 'video/quicktime' }));

  openFile.mockRejectedValueOnce(new Error('No such file'));
  await importFile();
  await expect.element(page.getByText('No such file')).toBeInTheDocument();
  // The failed import shows its message, and the clip from the first import is still the source.
  expect(source()).toMatchObject({ kind: 'video', media: { name: 'Clip.MOV' } });
  // The host hangs on the window, where later tests would otherwise find it.
  delete window.hostApi;
});

test('a camera that the author has not allowed yet is only offered as the automatic one', async () => {
  usePreviewSource.setState({ enumerated: false });
  openShell();
  // Waits for the shell's own search for cameras to end; finishing later, it could overwrite the
  // list set below.
  await vi.waitFor(() => expect(usePreviewSource.getState().enumerated).toBe(true));
  // A browser gives an empty `deviceId` as long as the camera is not permitted. That entry gets no
  // option of its own, so two remain: the automatic camera and "Camera desk".
  const devices = ['', 'desk'].map((deviceId) => ({ deviceId, label: `Camera ${deviceId}` }));
  usePreviewSource.setState({ devices });
  await page.getByRole('button', { name: 'Preview source' }).click();
  const cameras = page.getByRole('option', { name: /^Camera/ });
  await expect.element(cameras.last()).toHaveTextContent('Camera desk');
  expect(cameras.elements()).toHaveLength(2);
});
