/*
 * Runs the whole preview panel in a real browser against a fake engine. Each test installs a
 * FakeEngine with the answers it needs, mounts the panel and, except where the engine is absent,
 * imports a picture and starts playing through the preview source store. The checks then look at
 * the page, the engine's loop or the recorded taps. Starting and stopping are asynchronous, so
 * most expectations poll. The stores live outside the component and would carry state from one
 * test to the next.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { GameEvent } from '../../bridge/engine/kelvraNative';
import { referenceFaceLandmarks } from '../../face/reshape/faces/referenceFaceLandmarks';
import { useReshape2dEditor } from '../../face/reshape/reshapeEditor';
import { mount } from '../../ui/testing/mount';
import { usePreviewSource } from '../previewSource';
import { FakeEngine } from '../testing/fakeEngine';
import { EnginePreviewPanel } from './EnginePreviewPanel';

const initialSource = usePreviewSource.getState();
/**
 * A blank 400 by 300 canvas encoded as PNG, so that the import gets a picture that can be decoded
 * and has a known ratio of 4 to 3.
 */
const encodedPicture = async () => {
  const picture = Object.assign(document.createElement('canvas'), { width: 400, height: 300 });
  const blob = await new Promise<Blob | null>((resolve) => picture.toBlob(resolve));
  return new Uint8Array(await blob!.arrayBuffer());
};
const buildPackage = async () => new Blob();

afterEach(() => {
  // `true` replaces the whole state instead of merging, which also drops the imported media and
  // the playing flag.
  usePreviewSource.setState(initialSource, true);
  vi.restoreAllMocks();
});

test('without an engine the panel says so', async () => {
  new FakeEngine({ available: async () => ({ available: false, reason: 'none' }) }).install();
  mount(<EnginePreviewPanel buildPackage={buildPackage} />);
  await expect.element(page.getByText('Engine preview unavailable')).toBeVisible();
});

test('a running game takes taps and shows its last events', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const taps: number[][] = [];
  // More events than the panel lists, with data on the last one alone, so that one run covers both
  // the cut and the two ways of writing an event.
  let news: GameEvent[] = Array.from({ length: 60 }, (_, sequence) => ({
    event: `score${sequence}`,
    sequence,
    ...(sequence === 59 && { data: { points: 3 } }),
  }));
  new FakeEngine({
    gameReady: async () => ({ ok: true, ready: true }),
    // splice(0) hands over what is waiting and empties the list, so an event is not reported
    // twice.
    gameDrainEvents: async () => ({ ok: true, events: news.splice(0) }),
    gameTap: async (...place) => {
      taps.push(place);
      return { ok: true };
    },
  }).install();
  const host = mount(<EnginePreviewPanel buildPackage={buildPackage} />);
  host.style.height = '600px';
  usePreviewSource.getState().importMedia('image', 'wall.png', 'image/png', await encodedPicture());
  await expect
    .element(page.getByText('Ready: wall.png. Start it from the Studio top bar.'))
    .toBeVisible();

  usePreviewSource.getState().setPlaying(true);
  await expect.element(page.getByText('score59 {"points":3}')).toBeVisible();
  // Matches `shownEvents` in GameBox: of 60 events the last eight remain.
  expect(page.getByRole('listitem').elements()).toHaveLength(8);
  news = [];

  const canvas = host.querySelector('canvas')!;
  const box = () => canvas.getBoundingClientRect();
  // Wait for the frame to take the picture's shape; a box measured earlier would put the presses
  // in the wrong place.
  await expect.poll(() => box().width / box().height).toBeCloseTo(4 / 3, 2);
  const { left, top, width, height } = box();
  // Takes fractions of the canvas box, so 0.25 and 0.5 mean a quarter across and halfway down.
  const press = (x: number, y: number) =>
    canvas.dispatchEvent(
      new PointerEvent('pointerdown', {
        bubbles: true,
        clientX: left + x * width,
        clientY: top + y * height,
      }),
    );
  press(0.25, 0.5);
  // Lies to the right of the canvas, at 120% of its width, and must not become a tap.
  press(1.2, 0.5);
  await expect.poll(() => taps.length).toBe(1);
  // Two decimals absorb the small error of going through pixel coordinates and back.
  expect(taps[0]?.map((part) => part.toFixed(2))).toEqual(['0.25', '0.50']);

  canvas.focus();
  await userEvent.keyboard('{Enter}');
  // A key has no position, so the tap goes to the middle. Being the second entry, it also proves
  // that the press outside was not recorded.
  await expect.poll(() => taps[1]).toEqual([0.5, 0.5]);
});

test('a graphics crash ends the run with a word, and the next start has a fresh canvas', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const engine = new FakeEngine().install();
  const host = mount(<EnginePreviewPanel buildPackage={buildPackage} />);
  // A snapshot: its actions still work later, but `playing` has to be read from a new getState().
  const source = usePreviewSource.getState();
  source.importMedia('image', 'wall.png', 'image/png', await encodedPicture());
  source.setPlaying(true);
  await expect.poll(() => engine.loop).not.toBeNull();
  const lost = host.querySelector('canvas')!;
  // Dispatched by hand, so the panel's handling is tested without breaking a real graphics
  // context.
  lost.dispatchEvent(new Event('webglcontextlost'));
  await expect.element(page.getByRole('alert')).toHaveTextContent('graphics driver has stopped');
  expect(usePreviewSource.getState().playing).toBe(false);
  await expect.poll(() => engine.loop).toBeNull();
  // A different element, not the old one cleared, shows that React has mounted a new canvas.
  expect(host.querySelector('canvas')).not.toBe(lost);

  source.setPlaying(true);
  await expect.poll(() => engine.loop).not.toBeNull();
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument();
});

test('an engine that warps no faces gets its picture warped over it', async () => {
  new FakeEngine({
    // This answer marks the engine as unable to warp faces, which makes the panel lay its own
    // canvas on top.
    applyReshape2dAsset: async () => ({ ok: false, unavailable: true }),
    readLandmarks: async () => ({
      ok: true,
      count: 468,
      data: Float32Array.from(referenceFaceLandmarks),
    }),
  }).install();
  const host = mount(<EnginePreviewPanel buildPackage={buildPackage} />);
  host.style.height = '600px';
  const stroke = { brush: 'bloat', centre: { u: 0.4, v: 0.4 }, radius: 0.3, strength: 1 } as const;
  useReshape2dEditor.getState().openEditor();
  useReshape2dEditor.getState().addStroke(stroke);
  usePreviewSource.getState().importMedia('image', 'wall.png', 'image/png', await encodedPicture());
  usePreviewSource.getState().setPlaying(true);
  // The first box is the engine's canvas and the second the overlay, in document order.
  const boxes = () =>
    [...host.querySelectorAll('canvas')].map((canvas) => canvas.getBoundingClientRect().toJSON());
  await expect.poll(() => boxes()[1]?.width).toBeGreaterThan(0);
  // The overlay has to cover the picture exactly, or the warped face would be shifted against it.
  expect(boxes()[1]).toEqual(boxes()[0]);
  // afterEach does not reset the editor's store, so the test closes the editor itself.
  useReshape2dEditor.getState().closeEditor();
});
