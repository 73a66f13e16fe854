/*
 * Runs the layout canvas in a real browser against the real project, shell and preview stores. A
 * test loads a project, mounts the canvas, acts on it through pointer, keyboard or store, and then
 * reads the stores or the page. Pointer drags are sent by hand through press, so that a test can
 * look at the state in the middle of a drag or let time pass there. The stores outlive a single
 * test, which is why the state that matters is set again before each one.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { FilterLayer, FilterManifest, MediaLayer } from '../../../document/filterManifest';
import type { ProjectAsset } from '../../../document/projectRecord';
import { useProjectStore } from '../../../document/store/projectStore';
import { usePreviewSource } from '../../../engine/previewSource';
import { InspectorPanel } from '../../../inspector/InspectorPanel';
import { mount } from '../../../ui/testing/mount';
import { useShellUi } from '../../../workbench/shellUi';
import { useTypedFirst } from '../../../workbench/useTypedFirst';
import type { StageTool } from '../rail/stageTools';
import { LayoutCanvas } from './LayoutCanvas';

/**
 * Centre and size are fractions of the frame, so a drag by a tenth of the canvas should add 0.1 to
 * a position. The fit is set, which keeps the automatic proportions away from this layer.
 */
const photo: MediaLayer = {
  id: 'photo',
  type: 'media',
  name: 'Photo',
  source: 'photo',
  fit: 'contain',
  transform: { position: [0.5, 0.5], size: [0.4, 0.2] },
};

const store = () => useProjectStore.getState();
/**
 * Read afresh on each call, since an edit puts a new manifest in the store. The cast also covers
 * texts, of which the tests read just the fields they have.
 */
const layers = () => store().project!.manifest.layers as MediaLayer[];
const placeOf = (index: number) => layers()[index]!.transform!;

/**
 * The project is loaded before the mount, so the layers are there at the first render. The wrapper
 * has a fixed size, which gives the canvas room to take its aspect.
 */
function openCanvas(
  shown: readonly FilterLayer[],
  assets: readonly ProjectAsset[] = [],
  tool?: StageTool,
): void {
  const manifest: FilterManifest = { layers: shown };
  store().loadProject({ version: '1.0', name: 'Test', created: 0, modified: 0, manifest, assets });
  mount(
    <div style={{ position: 'relative', width: 900, height: 700 }}>
      <LayoutCanvas tool={tool} />
    </div>,
  );
}

/** A pointer that has gone down on the element and is moved by hand. */
function press(element: Element) {
  const { left, top, width, height } = element.getBoundingClientRect();
  // Offsets count from the centre that the element had when it was pressed; it is measured once,
  // so the drag moving the element does not shift them.
  const at = (dx: number, dy: number) => ({
    clientX: left + width / 2 + dx,
    clientY: top + height / 2 + dy,
    buttons: 1,
    bubbles: true,
  });
  // The browser knows no such pointer.
  element.setPointerCapture = () => {};
  element.dispatchEvent(new PointerEvent('pointerdown', at(0, 0)));
  return {
    // Moves and release go to the window, so they still arrive when the pressed element has moved
    // away or is gone.
    move: (dx: number, dy: number) =>
      window.dispatchEvent(new PointerEvent('pointermove', at(dx, dy))),
    release: () => window.dispatchEvent(new PointerEvent('pointerup', { ...at(0, 0), buttons: 0 })),
  };
}

// Tests leave a selection, a hidden stage or a square frame behind, and these would leak into the
// next one.
beforeEach(() => {
  useShellUi.setState({ stageView: 'layout', selection: null });
  usePreviewSource.setState({ targetAspect: '9:16' });
});

test('a layer is selected, dragged and nudged, and a drag is one step back', async () => {
  openCanvas([photo]);
  const canvas = page.getByRole('region', { name: 'Media layout canvas' }).element();
  const item = page.getByRole('button', { name: 'Photo' });
  const { width, height } = canvas.getBoundingClientRect();
  expect(width / height).toBeCloseTo(9 / 16, 2);

  const pointer = press(item.element());
  expect(useShellUi.getState().selection).toMatchObject({ id: 'layer:photo', kind: 'video' });
  // A press that moves by nothing must not count as an edit.
  pointer.move(0, 0);
  expect(store().isDirty).toBe(false);
  // Only the clock of Date is faked. Five seconds pass between two moves of one drag, and still a
  // single undo must take back both.
  vi.useFakeTimers({ toFake: ['Date'] });
  pointer.move(width / 20, 0);
  vi.advanceTimersByTime(5000);
  pointer.move(width / 10, height / 10);
  pointer.release();
  vi.useRealTimers();
  // After the release this move must change nothing: the position stays at 0.5 + 0.1 = 0.6 both
  // ways.
  pointer.move(300, 300);
  expect(placeOf(0).position).toEqual([expect.closeTo(0.6, 3), expect.closeTo(0.6, 3)]);
  store().undo();
  expect(placeOf(0).position).toEqual([0.5, 0.5]);
  expect(store().canUndo()).toBe(false);

  const handle = page.getByRole('button', { name: 'Resize from tl' });
  await expect.element(handle).toBeVisible();
  // A press on a handle takes the focus to it.
  (handle.element() as HTMLElement).focus();
  // Up takes the fine step, 0.5 - 0.0025 = 0.4975, and right with Shift the coarse one, 0.5 + 0.01
  // = 0.51.
  await userEvent.keyboard('{ArrowUp}{Shift>}{ArrowRight}{/Shift}');
  expect(placeOf(0).position).toEqual([expect.closeTo(0.51), expect.closeTo(0.4975)]);
  await userEvent.keyboard('{Escape}');
  expect(useShellUi.getState().selection).toBeNull();
  await item.click();
  expect(useShellUi.getState().selection).not.toBeNull();
  // The parent of the canvas lies outside every layer button, so a press there clears the
  // selection.
  press(canvas.parentElement!);
  expect(useShellUi.getState().selection).toBeNull();
});

/**
 * The hook under test is mounted together with the inspector, whose fields take the typing.
 */
function Settings() {
  useTypedFirst();
  return <InspectorPanel />;
}

test('what was typed counts for the press that follows, and is a step of its own', async () => {
  const title: FilterLayer = { id: 'title', type: 'text', text: 'Hi', position: [0.5, 0.5] };
  openCanvas([title]);
  mount(<Settings />);
  const text = page.getByRole('button', { name: 'Hi', exact: true });
  const { height } = page
    .getByRole('region', { name: 'Media layout canvas' })
    .element()
    .getBoundingClientRect();
  await text.click();
  await page.getByRole('spinbutton', { name: 'Font size' }).fill('80');
  // Pressing beside the canvas both deselects the text and has to keep the 80 still standing in
  // the field. The comparison after it also shows that no other field of the layer was touched.
  await userEvent.click(document.querySelector('section')!.parentElement!, {
    position: { x: 5, y: 5 },
  });
  expect(useShellUi.getState().selection).toBeNull();
  expect(layers()[0]).toEqual({ ...title, fontSize: 80 });

  await text.click();
  vi.useFakeTimers({ toFake: ['Date'] });
  // The first value is left in the field without Enter, the second is confirmed with it; both must
  // end up as a step apart from the drag that follows. A second passes on the faked clock before
  // each round.
  for (const across of ['0.3', '0.4']) {
    vi.advanceTimersByTime(1000);
    await page.getByRole('spinbutton', { name: 'Across' }).fill(across);
    if (across === '0.4') await userEvent.keyboard('{Enter}');
    const pointer = press(text.element());
    pointer.move(0, height / 10);
    pointer.release();
  }
  vi.useRealTimers();
  const places = [layers()[0]?.position];
  for (let step = 0; step < 4; step += 1) {
    store().undo();
    places.push(layers()[0]?.position);
  }
  // Read from the newest state back: drag, typing, drag, typing. A text counts its height from the
  // bottom, so dragging down by a tenth takes 0.5 to 0.4 and then to 0.3, while typing changes
  // just the first number.
  expect(places).toEqual([
    [0.4, expect.closeTo(0.3, 3)],
    [0.4, expect.closeTo(0.4, 3)],
    [0.3, expect.closeTo(0.4, 3)],
    [0.3, 0.5],
    [0.5, 0.5],
  ]);
});

test('a drag does what the tool says', async () => {
  const title: FilterLayer = { id: 'title', type: 'text', text: 'Hi', position: [0.5, 0.9] };
  openCanvas([photo, title], [], 'resize');
  await expect.element(page.getByText(/^Drag to resize/)).toBeVisible();
  for (const name of ['Photo', 'Hi']) {
    const pointer = press(page.getByRole('button', { name }).element());
    pointer.move(40, 40);
    pointer.release();
  }
  // The picture began 0.4 wide. The text keeps its place and gains a font size that it did not
  // have before.
  expect(placeOf(0).size![0]).toBeGreaterThan(0.42);
  expect(layers()[1]).toMatchObject({ position: [0.5, 0.9], fontSize: expect.any(Number) });
});

test('a picture goes by the name that its author gave it in the list', async () => {
  openCanvas([photo]);
  store().renameLayer('layer:photo', 'Party hat');
  await expect.element(page.getByRole('button', { name: 'Party hat' })).toBeVisible();
});

test('a drag ends when another layer has taken the place of its own', () => {
  openCanvas([photo, { ...photo, id: 'other', name: 'Other' }]);
  const pointer = press(page.getByRole('button', { name: 'Photo' }).element());
  // The pressed layer was at index 0, where the other one now stands. A drag that went by the
  // index alone would move the wrong layer.
  store().updateManifest({ ...store().project!.manifest, layers: [layers()[1]!] });
  pointer.move(50, 50);
  expect(placeOf(0).position).toEqual([0.5, 0.5]);
});

test('a new picture takes its proportions, which is no edit of the author', async () => {
  const picture = (id: string, width: number, height: number): ProjectAsset => ({
    id,
    type: 'texture',
    name: `${id}.png`,
    manifestKey: id,
    metadata: { width, height },
  });
  // Without a fit the layer counts as not yet sized by the author, so its proportions are still
  // open to correction.
  const unfitted = (id: string) => ({ ...photo, id, source: id, fit: undefined });
  openCanvas(
    [unfitted('photo'), unfitted('ribbon')],
    [picture('photo', 1000, 500), picture('ribbon', 90_000, 10)],
  );
  const height = () => placeOf(0).size![1];
  // In a 9:16 frame a picture twice as wide as high needs 0.4 × 9/16 ÷ 2 = 0.1125 of the height.
  // The ribbon would come out far thinner than a handle can grip and is held at 0.02.
  await vi.waitFor(() => expect(height()).toBeCloseTo(0.1125));
  expect(placeOf(1).size).toEqual([0.4, 0.02]);

  // The same width in a square frame needs 0.4 ÷ 2 = 0.2, so a new aspect fits the picture again.
  // Neither fit may mark the project as changed or leave an undo step.
  usePreviewSource.setState({ targetAspect: '1:1' });
  await vi.waitFor(() => expect(height()).toBeCloseTo(0.2));
  expect([store().isDirty, store().canUndo()]).toEqual([false, false]);
});

test('layers that show the same file share one address for it', async () => {
  const create = vi.spyOn(URL, 'createObjectURL');
  const revoke = vi.spyOn(URL, 'revokeObjectURL');
  const data = new Uint8Array(1);
  openCanvas(
    [photo, { ...photo, id: 'twin', name: 'Twin' }],
    [{ id: 'photo', type: 'texture', name: 'photo.png', data, metadata: {} }],
  );
  await vi.waitFor(() => expect(document.querySelectorAll('img[src^="blob:"]')).toHaveLength(2));
  expect(create).toHaveBeenCalledTimes(1);
  store().updateManifest({ ...store().project!.manifest, layers: [photo] });
  await expect.element(page.getByRole('button', { name: 'Twin' })).not.toBeInTheDocument();
  // The remaining layer still shows the file, so its address must outlive the twin.
  expect(revoke).not.toHaveBeenCalled();
  // Hiding the canvas lets the last user of the address go, and it is then revoked once.
  useShellUi.setState({ stageView: 'preview' });
  await vi.waitFor(() => expect(revoke).toHaveBeenCalledTimes(1));
  vi.restoreAllMocks();
});

test('sequences play at their rate and stop where they should; hidden pictures are let go', async () => {
  const create = vi.spyOn(URL, 'createObjectURL');
  const revoke = vi.spyOn(URL, 'revokeObjectURL');
  openCanvas(
    [photo, { ...photo, id: 'lost', source: 'lost', name: 'Lost' }],
    [
      {
        id: 'photo',
        type: 'sequence',
        name: 'photo',
        manifestKey: 'photo',
        frames: [new Uint8Array(1), new Uint8Array(1), new Uint8Array(1)],
        fps: 8,
        loop: false,
        metadata: {},
      },
    ],
  );
  const item = page.getByRole('button', { name: 'Photo' }).element();
  const picture = () => item.querySelector('img')?.src;
  const first = picture();
  await expect.element(page.getByText('Missing media')).toBeInTheDocument();
  // By now the three frames have their addresses, and the latest one made belongs to the last
  // frame.
  const last = create.mock.results.at(-1)?.value;
  await vi.waitFor(() => expect(picture()).toBe(last));
  expect(first).not.toBe(last);
  // At 8 frames a second a frame lasts 125 ms, so this wait covers two more. A sequence that
  // looped would have left its last frame by then.
  await new Promise((resolve) => setTimeout(resolve, 250));
  expect(picture()).toBe(last);

  useShellUi.setState({ stageView: 'preview' });
  // One address for each of the three frames; the lost layer has none to give back.
  await vi.waitFor(() => expect(revoke).toHaveBeenCalledTimes(3));
});
