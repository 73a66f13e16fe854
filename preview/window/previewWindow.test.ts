/*
 * Checks how an editor's project and filter package reach the floating window: reviving a
 * snapshot, joining package pieces in order, and mirroring store changes through a stubbed host.
 * In the mirror test, `load` plays the window asking for everything and `answer` settles the
 * pending state query. Within a test the steps build on each other, so their order matters.
 */
import { expect, test, vi } from 'vitest';
import { useProjectStore } from '../../document/store/projectStore';
import { mirrorPreviewWindow } from './mirrorPreviewWindow';
import { reviveProjectSnapshot } from './previewWindowMessage';
import { WindowPackages } from './windowPackages';

test('a project comes through with its bytes, whatever form they took on the way', () => {
  const bytes = Uint8Array.of(1, 2);
  const revive = (asset: object) =>
    reviveProjectSnapshot({ name: 'a', assets: [asset] })?.assets[0];
  expect(revive({ id: 'x', data: bytes.buffer })).toEqual({ id: 'x', data: bytes });
  expect(revive({ frames: [new DataView(bytes.buffer), null] })).toEqual({
    data: new Uint8Array(),
    frames: [bytes, new Uint8Array()],
  });
  expect(revive({ frames: 3 })).toMatchObject({ frames: 3 });
  expect(reviveProjectSnapshot({ name: 'a' })).toEqual({ name: 'a', assets: [] });
  expect(reviveProjectSnapshot('text')).toBeNull();
});

test('a preview waits for the first package, but not for ever', async () => {
  vi.useFakeTimers();
  const packages = new WindowPackages();
  const late = packages.next();
  // The rejection is awaited from here, before the clock moves, so that it never goes unhandled
  // when the 15 000 ms limit fires.
  const refusal = expect(late).rejects.toThrow('No filter from the editor yet.');
  await vi.advanceTimersByTimeAsync(15_000);
  await refusal;
  const waiting = packages.next();
  const receive = (text: string, start: number, size: number) =>
    packages.receive({ packageBytes: new TextEncoder().encode(text), start, size });
  // These 3 bytes of 5 only fill `arriving`; the next piece starts at 3, reaches 5 and settles the
  // waiting promise.
  receive('abc', 0, 5);
  receive('de', 3, 5);
  expect(await (await waiting).text()).toBe('abcde');
  expect(packages.hasNews).toBe(false);
  // Start 2 keeps "ab" of the latest package, so this makes "abx", 3 bytes of 4, and there is no
  // news until "y" completes it.
  receive('x', 2, 4);
  expect(packages.hasNews).toBe(false);
  receive('y', 3, 4);
  expect(packages.hasNews).toBe(true);
  expect(await (await packages.next()).text()).toBe('abxy');
  expect(packages.hasNews).toBe(false);
  vi.useRealTimers();
});

test('the window gets each thing once, the newest last, and all of it when it loads', async () => {
  const pushed: string[] = [];
  let answer = () => {};
  let load = () => {};
  vi.stubGlobal('window', {
    hostApi: {
      previewPushState: (message: object) =>
        pushed.push('manifest' in message ? 'project' : Object.keys(message)[0]!),
      previewGetState: () => new Promise<void>((resolve) => (answer = resolve)),
      onPreviewRequestState: (callback: () => void) => {
        load = callback;
        return () => {};
      },
    },
  });
  const { createNewProject, renameLayer, selectAsset } = useProjectStore.getState();
  createNewProject('hat');
  const stop = mirrorPreviewWindow();
  const hears = async (...messages: string[]) => {
    await vi.waitFor(() => expect(pushed).toEqual(messages));
    pushed.length = 0;
  };
  load();
  await hears('project', 'previewSource', 'packageBytes');
  // The state query is still unanswered, so both renames are held back and then arrive as one
  // project and one package.
  renameLayer('pass', 'Glow');
  renameLayer('pass', 'Shine');
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(pushed).toEqual([]);
  answer();
  await hears('project', 'packageBytes');
  answer();
  selectAsset('x');
  await hears('project');
  answer();
  load();
  await hears('project', 'previewSource', 'packageBytes');
  stop();
});
