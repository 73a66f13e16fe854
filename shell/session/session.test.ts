/*
 * Tests opening, saving, reverting and recovering a project against a disk in memory. The stubbed
 * window offers a host whose reads and writes go to a map of files, and a confirm that says yes
 * unless a test queues another answer. Tests hold back the access of one path to make two
 * operations overlap, then release it and compare the store, the current path and the files. Each
 * test starts with the project a opened from its file, and the store, the files and the timers are
 * reset after it.
 */
import { randomBytes } from 'node:crypto';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { readProjectFile, writeProjectFile } from '../../document/projectFile/projectFile';
import { readRecoverySnapshot } from '../../document/projectFile/recoverySnapshot';
import type { ProjectAsset, SpringBoneConfig } from '../../document/projectRecord';
import { currentPath, setCurrentPath } from '../../document/session/openProject';
import { registerSessionPart } from '../../document/session/sessionParts';
import { useProjectStore } from '../../document/store/projectStore';
import { autosaveIntervalMs, startAutosave } from './autosave';
import { openProjectFile, revertToFile } from './openProjectFile';
import { offerRecovery } from './recovery';
import { askToDiscard, startProject } from './replaceProject';
import { saveProject } from './saveProject';

const store = useProjectStore.getState;
const project = () => store().project!;
const describe = (description: string) =>
  store().updateManifest({ ...project().manifest, description });

/** A disk whose next access of a path can be held back. */
const files = new Map<string, Uint8Array>();
const gates = new Map<string, Promise<void>>();
const host = {
  getPath: async () => '/data',
  readFile: async (path: string) => {
    await gates.get(path);
    const bytes = files.get(path);
    if (!bytes) throw new Error(`No such file: ${path}`);
    return bytes;
  },
  writeFile: vi.fn(async (path: string, bytes: Uint8Array) => {
    await gates.get(path);
    files.set(path, bytes);
    return true;
  }),
  saveFile: vi.fn(async (): Promise<string | null> => null),
};
const confirm = vi.fn((_: string) => true);

/**
 * Takes effect for accesses that begin after this call. The returned function removes the gate
 * before it opens it, so that the access held back goes on and later ones do not wait.
 */
function hold(path: string): () => void {
  let open = () => {};
  gates.set(path, new Promise<void>((resolve) => (open = resolve)));
  return () => {
    gates.delete(path);
    open();
  };
}

const model: ProjectAsset = {
  id: 'hair',
  type: 'model',
  name: 'hair.glb',
  originalPath: 'assets/hair.glb',
  data: new Uint8Array(),
  metadata: {},
};

/**
 * Every file gets the same project id, so the tests tell projects apart by name and path.
 */
async function putFile(path: string, name: string, assets: ProjectAsset[] = []) {
  const manifest = { type: 'effect', name };
  files.set(path, Buffer.concat(await writeProjectFile({ id: 'same', name, manifest, assets })));
}

const savedDescription = async (path: string) =>
  (await readProjectFile(files.get(path)!)).manifest.description;

const consent = () => askToDiscard('?')!;

beforeEach(async () => {
  vi.stubGlobal('window', { hostApi: host, confirm });
  await putFile('/a.kelvraproj', 'a', [model]);
  await putFile('/b.kelvraproj', 'b');
  await openProjectFile('/a.kelvraproj');
});

afterEach(() => {
  store().clearProject();
  files.clear();
  vi.clearAllMocks();
  vi.useRealTimers();
});

test('of two overlapping opens the last one asked for wins, with its own path', async () => {
  // The read of a is held until b is open. When it goes on, its result is out of date: it must
  // resolve to false without touching name or path.
  const release = hold('/a.kelvraproj');
  const slow = openProjectFile('/a.kelvraproj');
  const quick = openProjectFile('/b.kelvraproj');
  expect(await quick).toBe(true);
  release();
  expect(await slow).toBe(false);
  expect([project().name, currentPath()]).toEqual(['b', '/b.kelvraproj']);
});

test('a file that would fill the memory is opened only on request', async () => {
  // Random bytes do not compress, so the packed entry stays near 4 MiB. A claim of 3 GiB is 768
  // times as much, which deflate can reach, so the size cannot be dismissed as impossible.
  await putFile('/b.kelvraproj', 'b', [{ ...model, data: randomBytes(2 ** 22) }]);
  const archive = files.get('/b.kelvraproj')!;
  // The directory claims as much as so many packed bytes can hold.
  const entry = Buffer.from(archive).lastIndexOf(model.originalPath!) - 46;
  new DataView(archive.buffer, archive.byteOffset).setUint32(entry + 24, 3 * 1024 ** 3, true);
  confirm.mockReturnValueOnce(false);
  expect(await openProjectFile('/b.kelvraproj')).toBe(false);
  expect(confirm.mock.calls.at(-1)?.[0]).toContain('3.00 GB');
  expect(project().name).toBe('a');
});

test('a file that is no project is refused as such, and the open project stays', async () => {
  files.set('/b.kelvraproj', Buffer.from('Not an archive, though longer than an end record.'));
  await expect(openProjectFile('/b.kelvraproj')).rejects.toThrow(
    'Not a Kelvra project file (missing project.json)',
  );
  expect(project().name).toBe('a');
});

test('what is edited while a file loads is not lost without a question', async () => {
  const release = hold('/b.kelvraproj');
  const opening = openProjectFile('/b.kelvraproj');
  // The project was clean when the open began, so the question can come only from a check made
  // after that.
  describe('new');
  confirm.mockReturnValueOnce(false);
  release();
  expect(await opening).toBe(false);
  expect(confirm).toHaveBeenCalledTimes(1);
  expect([project().manifest.description, currentPath()]).toEqual(['new', '/a.kelvraproj']);
});

test('a save that ends after another project was opened leaves that one alone', async () => {
  describe('edit of a');
  const release = hold('/a.kelvraproj');
  const saving = saveProject();
  await vi.waitFor(() => expect(host.writeFile).toHaveBeenCalled());
  await startProject(consent(), 'b');
  host.saveFile.mockResolvedValueOnce('/b.kelvraproj');
  // This call waits for the save of a. That save belongs to another opening, so its outcome is no
  // answer, and the dialog is shown for b.
  const savingNext = saveProject();
  release();
  expect(await saving).toEqual({ status: 'saved', path: '/a.kelvraproj' });
  expect(currentPath()).toBeNull();
  expect(await savingNext).toEqual({ status: 'saved', path: '/b.kelvraproj' });
  expect(await savedDescription('/a.kelvraproj')).toBe('edit of a');
});

test('a save never mixes two projects, and a revert reads what a save under way writes', async () => {
  const leave = registerSessionPart({
    revision: () => null,
    // Reads the project at the time of the call, so a mask gathered after a switch would carry the
    // wrong name.
    addTo: (contents) => ({ ...contents, faceMaskDoc: `mask of ${project().name}` }),
  });
  describe('saved');
  const saving = saveProject();
  // Started before the file is written: without waiting for the save, the revert would bring back
  // the project without its new description.
  const reverting = revertToFile();
  await saving;
  expect(await reverting).toBe(true);
  expect(project().manifest.description).toBe('saved');

  const mixed = saveProject();
  // Replaces the project while the save waits in its first stage, before the contents are
  // gathered.
  store().createNewProject('b');
  expect(await mixed).toMatchObject({ status: 'failed' });
  leave();
  const { faceMaskDoc } = await readProjectFile(files.get('/a.kelvraproj')!);
  expect(faceMaskDoc).toBe('mask of a');
});

test('an edit during a save stays unsaved, and the next save takes it', async () => {
  describe('first');
  const release = hold('/a.kelvraproj');
  const saving = saveProject();
  await vi.waitFor(() => expect(host.writeFile).toHaveBeenCalled());
  describe('second');
  // It waits for the first save, finds the project still unsaved after it, and so writes the
  // second text itself.
  const again = saveProject();
  release();
  await saving;
  expect(store().isDirty).toBe(true);
  await again;
  expect([store().isDirty, await savedDescription('/a.kelvraproj')]).toEqual([false, 'second']);

  const last = saveProject();
  // The edit comes right after the save took its mark. A change of an asset's settings must count
  // as much as one of the manifest.
  store().setAssetSpringBoneConfig(model.id, { chains: [{}] } as unknown as SpringBoneConfig);
  await last;
  expect(store().isDirty).toBe(true);
});

test('saving under a new name renames the project and moves its path, unless it fails', async () => {
  store().updateManifest({ ...project().manifest, displayName: 'Loki Magic' });
  host.saveFile.mockResolvedValue('C:\\work\\Party Hat.KELVRAPROJ');
  // The first write notes what is about to be saved.
  host.writeFile.mockResolvedValueOnce(true).mockRejectedValueOnce(new Error('disk full'));
  expect(await saveProject({ asNewFile: true })).toEqual({ status: 'failed', error: 'disk full' });
  expect([project().name, store().isDirty, currentPath()]).toEqual([
    'Party Hat',
    true,
    '/a.kelvraproj',
  ]);
  const { path } = (await saveProject({ asNewFile: true })) as { path: string };
  expect([store().isDirty, currentPath()]).toEqual([false, path]);
  // The file says the same as the screen, also of a template with a name of its own.
  expect(await readProjectFile(files.get(path)!)).toMatchObject({
    name: 'Party Hat',
    manifest: { name: 'Party Hat', displayName: 'Party Hat' },
  });
  // Cancels the dialog, and also puts back the default answer, since clearing the mocks forgets
  // only their calls.
  host.saveFile.mockResolvedValue(null);
  store().renameProject('Trick/Treat?');
  expect(await saveProject({ asNewFile: true })).toEqual({ status: 'cancelled' });
  expect(host.saveFile).toHaveBeenLastCalledWith('Trick_Treat_.kelvraproj', expect.anything());
});

test('a failed revert keeps the work and its unsaved mark', async () => {
  describe('precious');
  files.delete('/a.kelvraproj');
  await expect(revertToFile()).rejects.toThrow('No such file');
  expect([store().isDirty, project().manifest.description]).toEqual([true, 'precious']);
  await putFile('/a.kelvraproj', 'a');
  confirm.mockClear();
  expect(await revertToFile()).toBe(true);
  expect([store().isDirty, confirm.mock.calls.length]).toEqual([false, 1]);
});

test('a new project has no file, whoever opened it', async () => {
  await startProject(consent(), 'fresh');
  expect(currentPath()).toBeNull();
  setCurrentPath('/c.kelvraproj');
  // A project made directly in the store, without startProject, must not inherit the path set
  // above; otherwise a save would write over that file.
  store().createNewProject('by a tool');
  expect(currentPath()).toBeNull();
});

test('a recovery copy under way when a save ends does not outlive it', async () => {
  // Only the interval is faked, so the test can bring on an autosave at will while promises and
  // other timers run as usual.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const stop = startAutosave();
  describe('unsaved');
  const release = hold('/data/recovery.kelvraproj');
  vi.advanceTimersByTime(autosaveIntervalMs);
  const isWriting = () => host.writeFile.mock.calls.some(([path]) => path.includes('recovery'));
  await vi.waitFor(() => expect(isWriting()).toBe(true));
  // The save ends while the write of the copy is still held. Once released, that older copy must
  // not come back as unsaved work.
  await saveProject();
  release();
  expect(await readRecoverySnapshot()).toBeUndefined();
  stop();
});

test('unsaved work is kept at once when nobody looks after it any more', async () => {
  const stop = startAutosave();
  describe('signed out');
  // The interval has not passed: stopping itself must write the copy.
  stop();
  await vi.waitFor(async () => expect((await readRecoverySnapshot())?.meta.name).toBe('a'));
});

test('unsaved work comes back with its file, and stays recoverable until it is saved', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const stop = startAutosave();
  describe('crashed');
  vi.advanceTimersByTime(autosaveIntervalMs);
  await vi.waitFor(() => expect(files.get('/data/recovery.json')?.length).toBeGreaterThan(0));
  confirm.mockClear();
  expect(await offerRecovery(() => true)).toBe(false);
  expect(confirm).not.toHaveBeenCalled();

  // Stands for a restart: the store is empty, while the recovery files are still on the disk.
  store().clearProject();
  expect(await offerRecovery(() => true)).toBe(true);
  expect(confirm.mock.calls[0]?.[0]).toContain('"a" was autosaved less than a minute ago');
  expect([currentPath(), store().isDirty]).toEqual(['/a.kelvraproj', true]);
  // What else is kept for a project goes by its id.
  expect(project().id).toBe('same');
  expect(await readRecoverySnapshot()).toBeDefined();
  await saveProject();
  expect(await readRecoverySnapshot()).toBeUndefined();
  stop();
});

test('text that is still being typed is recovered, also after a save, until it is dropped', async () => {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  const stop = startAutosave();
  const { assets, manifest } = project();
  const script: ProjectAsset = { ...model, id: 'lua', type: 'script', name: 'main.lua' };
  store().updateContents({ manifest, assets: [...assets, script] });
  let text: string | undefined = '-- typed';
  const leave = registerSessionPart({
    revision: () => null,
    // The text is kept out of the saved contents and out of the revision, so the project can be
    // clean while the text is still unsaved.
    addTo: (contents) => contents,
    unsavedText: () => (text === undefined ? undefined : { assetId: 'lua', text }),
  });
  const recovered = async () => {
    const data = (await readRecoverySnapshot())?.assets.find(({ id }) => id === 'lua')?.data;
    return data && new TextDecoder().decode(data);
  };
  vi.advanceTimersByTime(autosaveIntervalMs);
  await vi.waitFor(async () => expect(await recovered()).toBe('-- typed'));
  // The copy under way is from before the save, and would not be offered after it.
  text = '-- typed on';
  vi.advanceTimersByTime(autosaveIntervalMs);
  await saveProject();
  expect(store().isDirty).toBe(false);
  await vi.waitFor(async () => expect(await recovered()).toBe('-- typed on'));
  text = undefined;
  vi.advanceTimersByTime(autosaveIntervalMs);
  await vi.waitFor(async () => expect(await recovered()).toBeUndefined());
  leave();
  stop();
});

test('killed right after its file was replaced, the program has no unsaved work to offer', async () => {
  // With Date faked too, the later step of 1000 puts a full second between the copy and the save.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] });
  const stop = startAutosave();
  describe('older');
  vi.advanceTimersByTime(autosaveIntervalMs);
  await vi.waitFor(() => expect(files.get('/data/recovery.json')?.length).toBeGreaterThan(0));
  vi.advanceTimersByTime(1000);
  describe('newer');
  const disks: Map<string, Uint8Array>[] = [];
  // Copies the disk just before and just after the project file is replaced, as a program killed
  // at either moment would leave it. The call goes through Map.prototype, because files.set would
  // run this mock again.
  const set = vi.spyOn(files, 'set').mockImplementation((path, bytes) => {
    const isProject = path === '/a.kelvraproj';
    if (isProject) disks.push(new Map(files));
    Map.prototype.set.call(files, path, bytes);
    if (isProject) disks.push(new Map(files));
    return files;
  });
  await saveProject();
  set.mockRestore();
  stop();
  const offered = [];
  for (const disk of disks) {
    files.clear();
    for (const [path, bytes] of disk) files.set(path, bytes);
    offered.push((await readRecoverySnapshot())?.manifest.description);
  }
  // Before the replacement the older copy is still offered; after it nothing is, since the save
  // was noted before the file was written.
  expect(offered).toEqual(['older', undefined]);
});

test('a save includes what an open editor still holds, and notices its later changes', async () => {
  let text = 'in the editor';
  const leave = registerSessionPart({
    revision: () => text,
    addTo: (contents) => ({ ...contents, faceMaskDoc: { text } }),
  });
  store().setDirty(true);
  const release = hold('/a.kelvraproj');
  const saving = saveProject();
  await vi.waitFor(() => expect(host.writeFile).toHaveBeenCalled());
  // The contents hold the earlier text by now, but the revision no longer equals the one marked,
  // so the save must leave the project unsaved.
  text = 'later';
  release();
  await saving;
  leave();
  expect(store().isDirty).toBe(true);
  const { faceMaskDoc } = await readProjectFile(files.get('/a.kelvraproj')!);
  expect(faceMaskDoc).toEqual({ text: 'in the editor' });
});
