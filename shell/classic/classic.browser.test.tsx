/*
 * Runs parts of the classic editor in a real browser against the real stores, with the host's file
 * access replaced by a small fake. A test usually builds a project through the store, mounts one
 * or two components, acts as the author would and then reads the manifest, the notices or the
 * page. The stores and localStorage outlive a single test, so the hooks around each one set up the
 * host and empty what was filled. Since the interface updates with a delay, checks of the page
 * poll, while checks of the store mostly read at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { HostApi } from '../../bridge/channels';
import { showsWrittenShader } from '../../document/manifest/backdrop';
import { assetText } from '../../document/parameters/textFiles';
import type { ProjectAsset } from '../../document/projectRecord';
import { contentsToRecover, isAnyEditorUnsaved } from '../../document/session/sessionParts';
import { useProjectStore } from '../../document/store/projectStore';
import { useViewportStore } from '../../scene/viewport/viewportStore';
import { validateAsShipped } from '../../shader/validate/validateAsShipped';
import { TextInput } from '../../ui/controls/TextInput';
import { useToastStore } from '../../ui/notices/toastStore';
import { mount } from '../../ui/testing/mount';
import { addRecentProject } from '../recents/recentProjects';
import { reloadRecentProjects, setClassicWindow } from './classicWindow';
import { DockPortal } from './dock/DockPortal';
import { DockWorkspace } from './dock/DockWorkspace';
import { dockLayoutStorageKey } from './dock/savedLayout';
import { exportFilter } from './file/exportFilter';
import { saveFilter } from './file/fileCommands';
import { HeaderBar } from './file/HeaderBar';
import { StartScreen } from './file/StartScreen';
import { PropertiesPanel } from './properties/PropertiesPanel';
import { useClassicKeys } from './useClassicKeys';

/**
 * This is the getter, not a state. Each `store()` reads afresh, which matters because a state
 * taken before an action would still show the old project.
 */
const store = useProjectStore.getState;
/**
 * Joins title and detail into one string. A notice without a detail ends in " / ", because join
 * writes an undefined part as nothing.
 */
const notices = () =>
  useToastStore.getState().items.map(({ title, detail }) => [title, detail].join(' / '));
/**
 * With a string the whole name has to match, so "New" doesn't find a longer label. A pattern is
 * used where the label goes on after the part that counts.
 */
const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
/**
 * Both assertions hold only once a project with metadata exists, so call it after such a project
 * has been set up.
 */
const metadata = () => store().project!.manifest.metadata!;

/**
 * Shared by the whole file, outside the hooks, so that tests can set its answer and count its
 * calls. By default it answers null, which gives the caller no path to save to.
 */
const saveFile = vi.fn(async (): Promise<string | null> => null);

// Reading fails on purpose, which is what the test of a vanished recent file needs. Writing
// succeeds and keeps nothing.
beforeEach(() => {
  window.hostApi = {
    readFile: async () => {
      throw new Error('It is gone.');
    },
    saveFile,
    writeFile: async () => {},
  } as unknown as HostApi;
});

// Undoes what a test leaves in shared places. The window state is reset in just the two fields
// named here, so a test that changes another one has to put it back itself.
afterEach(() => {
  localStorage.clear();
  store().clearProject();
  useToastStore.getState().clear();
  setClassicWindow({ searchQuery: '', recentProjects: [] });
  delete window.hostApi;
  // Forgets the recorded calls, so that a check for "not called" isn't upset by an earlier test.
  saveFile.mockClear();
  vi.restoreAllMocks();
});

/**
 * Uses the name as the id, so tests can select an asset by its file name. `more` is spread last
 * and can replace the id, as two records with one name need.
 */
const asset = (name: string, type: ProjectAsset['type'], more?: Partial<ProjectAsset>) => ({
  id: name,
  type,
  name,
  metadata: {},
  ...more,
});

// The first New happens without a project and the first Close on a changed one, so the two cases
// of asking and not asking are both met.
test('New and Close ask only when there is something to lose, and heed the answer', async () => {
  mount(<HeaderBar />);
  const confirm = vi.spyOn(window, 'confirm').mockReturnValue(false);
  await button('New').click();
  await expect.element(button('Close')).toBeVisible();
  expect(store().project?.manifest).toMatchObject({ name: 'untitled', displayName: 'Untitled' });
  // A new project counts as unchanged, so the flag is set by hand to give Close something to lose.
  store().setDirty(true);
  await button('Close').click();
  expect(store().project?.name).toBe('untitled');
  // Compares the full list of calls: the one entry also shows that New didn't ask. The project is
  // still there because the answer was no.
  expect(confirm.mock.calls).toEqual([
    ['Close this filter?\n\nThis project has unsaved changes. They will be lost.'],
  ]);
  // The same click with the other answer, which now closes the project.
  confirm.mockReturnValue(true);
  await button('Close').click();
  expect(store().project).toBeNull();
});

// The file fails to open because the fake host throws on reading, and the message of that error
// has to turn up in the notice.
test('a recent file that is gone leaves the list, with a notice', async () => {
  addRecentProject('/far/away/hats/party.kelvraproj', 'party', 1);
  // Brings the entry just added into the window state, from which the start screen is expected to
  // list it.
  reloadRecentProjects();
  mount(<StartScreen />);
  await expect.element(page.getByText('…/hats/party.kelvraproj')).toBeVisible();
  await button(/^party/).click();
  await expect.element(page.getByText('No recent projects')).toBeVisible();
  // The host's message is part of the title here and there is no detail, hence the bare separator
  // at the end.
  expect(notices()).toEqual(['Failed to open project: It is gone. / ']);
});

// The entry takes its name from the chosen path: the project was made as "hat" but is listed as
// "top".
test('a filter that was just saved is among the recent ones', async () => {
  store().createNewProject('hat');
  // Answers one save with a path; later calls fall back to null.
  saveFile.mockResolvedValueOnce('/hats/top.kelvraproj');
  expect(await saveFilter()).toBe(true);
  mount(<StartScreen />);
  await expect.element(button(/^top/)).toBeVisible();
});

// The refusal has to come before the save dialog, so the author doesn't pick a place for a file
// that can't be written.
test('an export that the engine would refuse never asks where to', async () => {
  store().createNewProject('x');
  // Points to a shader file that the project doesn't hold. Two such passes make sure that there is
  // more than one problem to count.
  const broken = { id: 'a', shaderFile: 'gone.frag' };
  const passes = [broken, { ...broken, id: 'b' }];
  store().updateManifest({ ...store().project!.manifest, chain: { passes } });
  await exportFilter();
  // Expects one notice with the number of problems in its title and a detail that ends in a count
  // of further ones.
  expect(notices()).toEqual([expect.stringMatching(/^\d problems stop this export \/ .+ more\)$/)]);
  expect(saveFile).not.toHaveBeenCalled();
});

/**
 * A hook has to run inside a component, so this one exists to install the keys and renders
 * nothing.
 */
function Keys() {
  useClassicKeys();
  return null;
}

// Changes the project through the store alone, with no drag involved, then goes one step back and
// one forward by keyboard.
test('the undo keys take back the latest change, dragged or not', async () => {
  mount(<Keys />);
  store().createNewProject('x');
  store().setManifestType('game');
  await userEvent.keyboard('{Control>}z{/Control}');
  expect(store().project!.manifest.type).not.toBe('game');
  await userEvent.keyboard('{Control>}y{/Control}');
  expect(store().project!.manifest.type).toBe('game');
});

// Covers both sides of one shortcut: it yields to an editor that handles the key itself, and works
// when no such editor has the focus.
test('the search box has its key, but not that of an editor with a search of its own', async () => {
  store().createNewProject('x');
  const root = mount(<PropertiesPanel />);
  const search = page.getByRole('searchbox').element() as HTMLInputElement;
  const editor = root.appendChild(document.createElement('textarea'));
  // Plays an editor with its own search by cancelling the browser's default for Ctrl combinations.
  // Focus staying in it shows that the panel's shortcut gave way.
  editor.addEventListener('keydown', (event) => event.ctrlKey && event.preventDefault());
  editor.focus();
  await userEvent.keyboard('{Control>}f{/Control}');
  expect(document.activeElement).toBe(editor);
  // Takes the focus away, so the next key press no longer passes through the textarea and its
  // listener.
  editor.blur();
  await userEvent.keyboard('{Control>}f{/Control}');
  expect(document.activeElement).toBe(search);
  await userEvent.keyboard('tail');
  expect(search.value).toBe('tail');
  await userEvent.keyboard('{Escape}');
  // Escape does two things at once: it empties the box and gives up the focus, which falls back to
  // the body.
  expect([search.value, document.activeElement]).toEqual(['', document.body]);
});

test('a game has its settings, however its type is spelt', async () => {
  store().createNewProject('game');
  store().setManifestType('game');
  // Writes the capitalised spelling straight into the manifest, as a hand-edited file might have
  // it, past the setter used just above.
  store().updateManifest({ ...store().project!.manifest, type: 'Game' });
  mount(<PropertiesPanel />);
  await expect.element(button('Game Script')).toBeVisible();
  await expect.element(page.getByText('Game — Lua / Box2D')).toBeVisible();
});

// Both records share one path and the manifest has one entry for it. Editing through the first
// record must find that entry and not create another.
test('of a model that an older project has twice, either record edits the one entry', async () => {
  const wing = { type: 'model3d', file: 'wing.glb', position: [1, 2, 3], scale: 100 } as const;
  const assets = ['first', 'second'].map((id) =>
    asset('wing.glb', 'model', { id, originalPath: 'assets/wing.glb' }),
  );
  const manifest = { assets: { wing } };
  store().loadProject({ version: '1.0', name: 'wing', created: 1, modified: 1, manifest, assets });
  useViewportStore.getState().setSelectedModelAssetId('first');
  mount(<PropertiesPanel />);
  // Changes X alone, so Y and Z have to come through the save as they were: [1, 2, 3] becomes [7,
  // 2, 3].
  await page.getByRole('textbox', { name: 'Position (cm) X' }).fill('7');
  await button('Save to Manifest').click();
  // The hint about values not yet in the filter has to go, which shows that the edit was applied
  // and isn't still pending.
  await expect.element(page.getByText('are not in the filter yet')).not.toBeInTheDocument();
  // An exact comparison, so a second entry for the same file would fail it. The rotation was
  // absent before and is written by the save.
  expect(store().project!.manifest.assets).toEqual({
    wing: { ...wing, position: [7, 2, 3], rotation: [0, 0, 0] },
  });
});

// The anchor is set on the copy alone. Looking at the original first, then at the copy, shows that
// the panel follows the selected record.
test("a copy of a model shows its own relation to the head, not the original's", async () => {
  store().createNewProject('game');
  store().setManifestType('game');
  const hat = { type: 'model3d', file: 'hat.glb', gameWorld: true };
  store().updateManifest({ ...store().project!.manifest, assets: { hat } });
  store().addAsset(asset('hat.glb', 'model'));
  // The result is the id of the copy, used below both to set its anchor and to select it.
  const copy = store().duplicateAsset('hat.glb')!;
  store().setAssetHeadAnchor(copy, { enabled: true, mode: 'reference' });
  mount(<PropertiesPanel />);
  const isReference = page.getByRole('radio', { name: /^Head reference point/ });
  useViewportStore.getState().setSelectedModelAssetId('hat.glb');
  await expect.element(isReference).not.toBeChecked();
  useViewportStore.getState().setSelectedModelAssetId(copy);
  await expect.element(isReference).toBeChecked();
});

// Follows a shader from typing to saving. Until it is applied it lives in the editor, outside the
// project, so it has to be counted as unsaved and recovered separately.
test('a pass that is still being typed counts as unsaved, and saving applies it', async () => {
  store().createNewProject('x');
  saveFile.mockResolvedValue('/x.kelvraproj');
  // Saves once up front, so that the project starts clean and whatever is unsaved later comes from
  // the typing.
  await saveFilter();
  mount(<PropertiesPanel />);
  await button('Custom Shader Pass').click();
  const pass = { id: 'custom_shader', shader: 'void main() {}' };
  expect(isAnyEditorUnsaved()).toBe(false);
  await page.getByRole('textbox', { name: 'Fragment shader' }).fill(pass.shader);
  // The project itself is still clean while an editor is not. Looking at `isDirty` alone would
  // miss the typed text.
  expect([store().isDirty, isAnyEditorUnsaved()]).toEqual([false, true]);
  // What would be recovered already holds the typed pass, although the project in the store
  // doesn't have it yet.
  const { manifest } = await contentsToRecover(store().project!);
  expect(manifest.chain?.passes).toContainEqual(expect.objectContaining(pass));

  expect(await saveFilter()).toBe(true);
  // Saving and recovery have to agree: the chain that the save leaves in the project equals the
  // one computed for recovery before it.
  expect(store().project?.manifest.chain).toEqual(manifest.chain);
  // After the save neither the project nor an editor has anything left to lose.
  expect([store().isDirty, isAnyEditorUnsaved()]).toEqual([false, false]);
});

// Export has to apply open edits first. The header and the panel are mounted together because the
// button is in one and the unsaved text in the other.
test('an export holds what is typed and not applied yet', async () => {
  store().createNewProject('x');
  mount(
    <>
      <HeaderBar />
      <PropertiesPanel />
    </>,
  );
  await button('Custom Shader Pass').click();
  await page.getByRole('textbox', { name: 'Fragment shader' }).fill('void main() {}');
  await page.getByRole('checkbox', { name: /^Apply after 3D/ }).click();
  await button('Export').click();
  const pass = { id: 'custom_shader', after3D: true };
  // Polls the store, since the click returns before the pending pass has been applied.
  await vi.waitFor(() =>
    expect(store().project?.manifest.chain?.passes).toContainEqual(expect.objectContaining(pass)),
  );
  // The cleanup hook doesn't reset this field, so the dialog would otherwise still count as open
  // in the next test.
  setClassicWindow({ exportDialogOpen: false });
});

// Walks one project through several grades in turn. Each step builds on the metadata left by the
// one before, so the order of the steps matters.
test('a generated grade is on at once, with paint where there is some, until another is typed', async () => {
  store().createNewProject('x');
  // Holds just the size header of a LUT. That is enough here, as the test looks at the metadata
  // and not at a graded picture.
  const data = new TextEncoder().encode('LUT_3D_SIZE 2\n');
  store().addAsset(asset('warm.cube', 'lut', { data, originalPath: 'assets/warm.cube' }));
  mount(<PropertiesPanel />);
  await button('Colour LUT').click();
  await button(/^LUT asset/).click();
  await page.getByRole('option', { name: 'warm.cube' }).click();
  await button('Generate LUT shader').click();
  // For the whole frame no person has to be told from the background, so segmentation is on but
  // not required.
  expect(metadata()).toMatchObject({
    backgroundSegmentation: { enabled: true, fullFrame: true, lutCombine: false },
    backgroundSegmentationRequired: false,
  });
  // Limiting the grade to the person turns both values round: no longer full frame, and
  // segmentation becomes required.
  await page.getByRole('radio', { name: 'Person' }).click();
  await button('Generate LUT shader').click();
  expect(metadata()).toMatchObject({
    backgroundSegmentation: { enabled: true, fullFrame: false, lutCombine: false },
    backgroundSegmentationRequired: true,
  });
  // Chooses a background preset, so there is some paint for the next generated shader to combine
  // with.
  await button('Background').click();
  await page.getByText(/^Preset — colour/).click();
  await page.getByRole('radio', { name: 'Both' }).click();
  await button('Generate LUT shader').click();
  // The same button now sets `lutCombine`, which was false in both earlier steps without paint.
  expect(metadata().backgroundSegmentation).toMatchObject({ lutCombine: true });
  await page.getByRole('radio', { name: 'Silhouette' }).click();
  // Choosing a silhouette means that the written shader is no longer what is shown, even though
  // one was generated before.
  expect(showsWrittenShader(metadata().backgroundSegmentation!)).toBe(false);
  // Typing a shader replaces the generated one and clears `lutCombine`. The text is stored even
  // though it has no `main`, and the panel reports that as an error.
  await page.getByRole('textbox', { name: 'Background Shader' }).fill('void');
  expect(metadata().backgroundSegmentation).toMatchObject({
    lutCombine: false,
    customShader: 'void',
  });
  await expect.element(page.getByText('⛔ Missing "void main()" entry point.')).toBeVisible();
});

// The settings live in the audio track, not in the asset entry, so the checkbox has to read from
// there and write back there.
test('a sound plays as its settings say, in its track', async () => {
  store().createNewProject('x');
  store().addAsset(asset('boom.wav', 'audio'));
  // Refers to the sound by its manifest key "boom", while the project's asset is "boom.wav". The
  // panel has to get from one to the other.
  const track = { asset: 'boom', autoplay: true, loop: false };
  const assets = { boom: { type: 'audio', file: 'boom.wav' } };
  store().updateManifest({ ...store().project!.manifest, assets, audio: { tracks: [track] } });
  useViewportStore.getState().setSelectedModelAssetId('boom.wav');
  mount(<PropertiesPanel />);
  const starts = page.getByRole('checkbox', { name: /^Autoplay when/ });
  await expect.element(starts).toBeChecked();
  await starts.click();
  await expect.element(starts).not.toBeChecked();
  // The asset entry must come out unchanged, with the new value in the track alone.
  expect(store().project!.manifest).toMatchObject({
    assets,
    audio: { tracks: [{ asset: 'boom', autoplay: false }] },
  });
});

// The name shown in the editor and the one in the package can differ, and the mask has to store
// the latter.
test('the mask takes the first artwork by the name that the package knows it by', async () => {
  store().createNewProject('x');
  store().addAsset(asset('Sparks (12 frames)', 'sequence'));
  store().addAsset(asset('dots.png', 'texture', { originalPath: 'assets/dots.png' }));
  mount(<PropertiesPanel />);
  await button('Face Mask').click();
  await page.getByRole('checkbox', { name: 'Enable' }).first().click();
  // Turning the mask on picks the first artwork by itself: "Sparks (12 frames)" is stored without
  // its frame count, as "Sparks".
  expect(metadata().faceMask).toMatchObject({ enabled: true, textureFile: 'Sparks' });
  await button(/^Base Texture/).click();
  await page.getByRole('option', { name: 'dots.png' }).click();
  // A single picture is stored by its path in the package, not by its bare name as the sequence
  // was.
  expect(metadata().faceMask).toMatchObject({ textureFile: 'assets/dots.png' });
  await button(/^Base Texture/).click();
  await page.getByRole('option', { name: 'None' }).click();
  // "None" takes the field away altogether and doesn't leave an empty name behind.
  expect(metadata().faceMask).not.toHaveProperty('textureFile');
});

// A mask's shader can be kept in a project file or in the mask's own settings. The two halves of
// this test edit the same box in either case.
test("the mask's shader is shown and edited where it is kept", async () => {
  store().createNewProject('x');
  const data = new TextEncoder().encode('void main() {}');
  const originalPath = 'shaders/glow.frag';
  store().addAsset(asset('glow.frag', 'shader', { data, originalPath }));
  // Names the file by its path, which has to match the `originalPath` of the asset added above.
  const faceMask = { enabled: true, shaderMode: 'shader', fragmentShaderFile: originalPath };
  store().setFaceMaskConfig(faceMask);
  mount(<PropertiesPanel />);
  await button('Face Mask').click();
  const box = page.getByRole('textbox', { name: 'Fragment Shader' });
  await expect.element(box).toHaveValue('void main() {}');
  await box.fill('void main() { }');
  // The edit lands in the asset's bytes, and the mask settings stay as they were. A copy of the
  // text in the settings would fail the next check.
  expect(assetText(store().project!.assets[0]!)).toBe('void main() { }');
  expect(metadata().faceMask).toEqual(faceMask);

  // Without a file reference the box starts empty and shows its example as a placeholder.
  store().setFaceMaskConfig({ enabled: true, shaderMode: 'shader' });
  await expect.element(box).toHaveValue('');
  const { placeholder } = box.element() as HTMLTextAreaElement;
  // The example has to pass the same validation as a shipped shader for a face mask, since an
  // author may well start from it.
  expect(validateAsShipped(placeholder, { attachPoint: 'face_mask' })).toMatchObject({
    compiled: true,
    ok: true,
  });
  await box.fill(placeholder);
  // With no file to write to, the text now goes into the mask settings themselves.
  expect(metadata().faceMask).toMatchObject({ fragmentShader: placeholder });
});

/**
 * Gives the dock a fixed size to lay itself out in. The input is uncontrolled, so its text lives
 * in the DOM element and is lost if that element is ever made anew, which the last test relies on.
 */
const Workbench = () => (
  <div style={{ height: 500, width: 900 }}>
    <DockWorkspace />
    <DockPortal panelId="assets" active>
      <TextInput aria-label="Note" defaultValue="" />
    </DockPortal>
  </div>
);

// Three ways for a stored layout to be of no use: JSON that is cut off, a panel whose component
// doesn't exist, and a grid whose root has the wrong type.
test.each(['{"grid":', '{"panels":{"a":{"contentComponent":"gone"}}}', '{"grid":{"root":7}}'])(
  'a layout that does not fit gives the default one: %s',
  async (stored) => {
    // Has to be stored before mounting, so that the workspace finds it when it starts.
    localStorage.setItem(dockLayoutStorageKey, stored);
    mount(<Workbench />);
    await expect.element(page.getByRole('tab', { name: 'Viewport' })).toBeVisible();
    const tabs = page.getByRole('tab').elements();
    // Sorted, because what counts is which panels are there and not the order of their tabs in the
    // page.
    expect(tabs.map((tab) => tab.textContent).sort()).toEqual([
      'Animation / Blendshapes',
      'Assets',
      'Properties',
      'Viewport',
    ]);
  },
);

// Closes the Assets panel and opens it again, looking at the page and at the stored layout after
// each step.
test('a closed panel is nowhere, and comes back as it was; the layout is kept', async () => {
  mount(<Workbench />);
  const note = page.getByRole('textbox', { name: 'Note' });
  await note.fill('typed');
  // The same menu item closes and reopens the panel, so one helper serves both directions.
  const toggleAssets = async () => {
    await button('⊞ Panels').click();
    await page.getByRole('menuitem', { name: 'Assets' }).click();
  };
  await toggleAssets();
  await expect.poll(() => note.elements()).toHaveLength(0);
  // Gives undefined while no layout is stored, so waiting for false below also demands that one
  // has been saved, without the panel in it.
  const isKept = () => localStorage.getItem(dockLayoutStorageKey)?.includes('"assets"');
  await expect.poll(isKept).toBe(false);
  await toggleAssets();
  // The input's default is empty, so finding "typed" shows that the old element came back and
  // wasn't built anew.
  await expect.element(note).toHaveValue('typed');
  await expect.poll(isKept).toBe(true);
});
