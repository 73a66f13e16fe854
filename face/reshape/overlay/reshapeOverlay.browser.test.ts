/*
 * Runs the overlay in a real browser over a fake engine, with one canvas as the preview and
 * another as the layer above it. A test steers the engine through `answer`, which the next read
 * returns, and counts its questions through `reads`. Each test starts with a new overlay, since
 * one that has found the engine unable stays off for good.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { KelvraNative } from '../../../bridge/engine/kelvraNative';
import { FakeEngine } from '../../../engine/testing/fakeEngine';
import '../../../ui/testing/patience';
import { referenceFaceLandmarks } from '../faces/referenceFaceLandmarks';
import { useReshape2dEditor } from '../reshapeEditor';
import { ReshapeOverlay } from './reshapeOverlay';

type Answer = Awaited<ReturnType<KelvraNative['readLandmarks']>>;

const face: Answer = { ok: true, count: 468, data: Float32Array.from(referenceFaceLandmarks) };
const canvas = () => Object.assign(document.createElement('canvas'), { width: 300, height: 300 });
const preview = { current: canvas() };
const overlay = { current: canvas() };
const nextFrame = () => new Promise(requestAnimationFrame);
const editor = () => useReshape2dEditor.getState();

let answer: Answer;
let reads: number;
let stop: () => void;

beforeEach(() => {
  reads = 0;
  answer = face;
  const readLandmarks = async () => {
    reads += 1;
    return answer;
  };
  new FakeEngine({ readLandmarks }).install();
  const paint = preview.current.getContext('2d')!;
  // Opaque blue lets a single pixel of the overlay tell whether the picture was drawn there.
  paint.fillStyle = '#00f';
  paint.fillRect(0, 0, 300, 300);
  overlay.current.hidden = true;
  editor().openEditor();
  stop = new ReshapeOverlay().follow(preview, overlay);
});
afterEach(() => {
  stop();
  editor().closeEditor();
});

const drawStroke = () =>
  editor().addStroke({ brush: 'bloat', centre: { u: 0.4, v: 0.4 }, radius: 0.3, strength: 0.5 });

test('follows strokes and the face, and costs nothing without a warp', async () => {
  // An asset without features is neutral, so the overlay turns back before it reaches the engine.
  for (let frame = 0; frame < 3; frame += 1) await nextFrame();
  expect(reads).toBe(0);
  drawStroke();
  await vi.waitFor(() => expect(overlay.current.hidden).toBe(false));
  // A shown but empty canvas would give 0 and 0 here.
  const [, , blue, alpha] = overlay.current.getContext('2d')!.getImageData(150, 150, 1, 1).data;
  expect([blue, alpha]).toEqual([255, 255]);
  // Losing the face hides the overlay without turning it off, so a later face brings it back.
  answer = { ok: true, count: 0 };
  await vi.waitFor(() => expect(overlay.current.hidden).toBe(true));
  answer = face;
  await vi.waitFor(() => expect(overlay.current.hidden).toBe(false));
  stop();
  expect(overlay.current.hidden).toBe(true);
});

test('asks an engine without landmarks only once', async () => {
  answer = { ok: false, unavailable: true };
  drawStroke();
  await vi.waitFor(() => expect(reads).toBe(1));
  // Each of these frames would read again if the first answer hadn't been remembered.
  for (let frame = 0; frame < 3; frame += 1) await nextFrame();
  expect(reads).toBe(1);
});
