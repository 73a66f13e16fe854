/*
 * Checks how the link to the drawing worker survives lost graphics, crashes and silence, and when
 * it counts a picture as done. A fake worker stands in for the real one: it records what it is
 * sent, and the tests call its reply or onerror by hand. No graphics are needed, and fake timers
 * let minutes of waiting pass at once.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { DrawingLink } from './drawingLink';
import type { EngineOutput, EngineReply, EngineRequest } from './engineMessages';
import { createPreviewEngine } from './previewEngine';

class FakeWorker {
  readonly requests: EngineRequest[] = [];
  isEnded = false;
  onmessage: ((event: { data: EngineReply }) => void) | null = null;
  onerror: ((event: { message: string }) => void) | null = null;

  postMessage(request: EngineRequest): void {
    this.requests.push(request);
  }

  terminate(): void {
    this.isEnded = true;
  }

  reply(data: EngineReply): void {
    this.onmessage?.({ data });
  }
}

function startLink() {
  const workers: FakeWorker[] = [];
  const drawn: (EngineOutput | null)[] = [];
  const startWorker = () => {
    workers.push(new FakeWorker());
    return workers.at(-1) as unknown as Worker;
  };
  const link = new DrawingLink(startWorker, (output) => drawn.push(output));
  link.start();
  // Looked up at each call, because a restart puts a new worker at the end of the list.
  return { link, workers, drawn, newest: () => workers.at(-1)! };
}

// Fake timers or a stubbed location left behind would reach into the next test.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const picture = (pixels = new Uint8Array(4)) => ({
  pixels,
  width: 1,
  height: 1,
  isMirrored: false,
  isTracked: false,
  isBeautySplit: false,
  scale: 1,
  seconds: 0,
});

test('lost graphics bring a new worker, with the package and what was changed in it', async () => {
  const { link, workers, drawn, newest } = startLink();
  const file = new Blob(['filter']);
  const opening = link.open(file);
  newest().reply({ kind: 'opened', notDrawn: [], broken: [] });
  expect(await opening).toEqual({ kind: 'opened', notDrawn: [], broken: [] });
  const change = { kind: 'beauty', ops: [{ t: 'clear' }] } as const;
  // Shares its key with the later reshape, which replaces it and moves behind the beauty change.
  // That is why the new worker hears only two changes, in this order.
  link.post({ kind: 'reshape', asset: 'old' });
  link.post(change);
  link.post({ kind: 'reshape', asset: 'new' });
  link.send(picture());

  newest().reply({ kind: 'lost' });

  expect(workers.map(({ isEnded }) => isEnded)).toEqual([true, false]);
  expect(newest().requests).toEqual([
    { kind: 'open', file },
    change,
    { kind: 'reshape', asset: 'new' },
  ]);
  expect(link).toMatchObject({ picturesUnderWay: 0, isReady: true, failure: '' });
  // The picture sent before the loss went with the old worker; the single null tells that it won't
  // be drawn.
  expect(drawn).toEqual([null]);
});

test('a worker that breaks every time is given up, until the next package', async () => {
  const { link, workers, newest } = startLink();
  const opening = link.open(new Blob());
  // Three crashes are answered with a new worker each, the fourth finds no restarts left. The
  // opening stays pending through all of them and is refused only then.
  for (let crashes = 0; crashes < 4; crashes += 1) newest().onerror?.({ message: 'no graphics' });
  expect(await opening).toEqual({ kind: 'refused', reason: 'no graphics' });
  expect(link.failure).toBe('no graphics');
  expect(workers.every(({ isEnded }) => isEnded)).toBe(true);

  const next = link.open(new Blob());
  newest().reply({ kind: 'opened', notDrawn: ['Hair'], broken: [] });
  expect(await next).toMatchObject({ notDrawn: ['Hair'] });
  expect(link.failure).toBe('');
});

test('a worker that never answers is ended, one that is slow or idle is not', async () => {
  vi.useFakeTimers();
  const { link, workers, newest } = startLink();
  // Sixty checks pass with nothing asked, and each sets the silent count back to 0.
  vi.advanceTimersByTime(600_000);
  link.send(picture());
  link.send(picture());
  // Ten checks of ten seconds, still within the twelve allowed.
  vi.advanceTimersByTime(100_000);
  // Sets the count back to 0 but settles only one of the two pictures, so the next checks count
  // again: ten after the first 100 seconds, and the thirteenth ends the worker during the second.
  newest().reply({ kind: 'failed', reason: 'slow' });
  vi.advanceTimersByTime(100_000);
  expect(workers[0]?.isEnded).toBe(false);
  vi.advanceTimersByTime(100_000);
  expect(workers[0]?.isEnded).toBe(true);
  expect(link.failure).toContain('busy without an end');

  const opening = link.open(new Blob());
  // An opening without an answer counts as asked too, so twenty checks are more than enough to
  // refuse it.
  vi.advanceTimersByTime(200_000);
  expect(await opening).toMatchObject({ kind: 'refused' });
});

test('a picture is under way until it is painted, not only until it is drawn', async () => {
  vi.stubGlobal('location', { search: '' });
  const worker = new FakeWorker();
  const { core, gpuFrames, background } = createPreviewEngine(() => worker as unknown as Worker);
  core.kelvra_init();
  const opening = core.kelvra_load_package(new Blob());
  worker.reply({ kind: 'opened', notDrawn: [], broken: [] });
  await opening;
  core.kelvra_build_chain(1, 1);
  gpuFrames?.kelvra_upload_frame(new Uint8Array(4), 1, 1);
  gpuFrames?.kelvra_render_texture_frame(1, 1, 0);
  const seen = [background?.picturesUnderWay];
  // The order has to be 1, the link's number for its first package; a picture of another order is
  // not shown.
  worker.reply({
    kind: 'drawn',
    order: 1,
    pixels: new Uint8Array(4),
    width: 1,
    height: 1,
    landmarks: null,
    sounds: [],
    hasGame: false,
    gameEvents: [],
    notDrawn: [],
    broken: [],
    trackingMs: 0,
    drawingMs: 0,
  });
  seen.push(background?.picturesUnderWay);
  gpuFrames?.kelvra_read_output_end(new Uint8Array(4), 1, 1);
  // Still 1 after the worker's answer, and 0 only once the output has been read.
  expect([...seen, background?.picturesUnderWay]).toEqual([1, 1, 0]);
});
