/*
 * Drives one preview: each animation-frame tick requests the next, checks whether a picture can
 * and should be drawn, fits the source into the frame and hands it to the route. Painted frames
 * pass their stage times to a frame window, whose means become the shared statistics and, where
 * wanted, log lines. Counts, the held error and the native window belong to one loop, while
 * pausing, capturing and statistics live in the surroundings. Construction starts the cycle at
 * once, and after `stop()` it cannot be resumed.
 */
import { messageOf } from '../../base/messageOf';
import type { BenchmarkLog } from './benchmarkLog';
import type { EngineLibrary, FrameSize } from './engineLibrary';
import type { EngineRuntime } from './engineRuntime';
import type { EngineSession } from './engineSession';
import { cancelFrame, requestFrame } from './frameClock';
import type { FrameRoute, NoFrameCounters } from './frameRoute';
import type { EngineLoopStats } from './kelvraNative';
import {
  FrameWindow,
  initialStats,
  noStageTimes,
  publishStats,
  roundMemory,
  type WindowMeans,
} from './loopStats';
import { type MediaSample, sampleMedia } from './mediaSample';
import { readNativeSplit } from './nativeSplit';
import { PresentWindow, type WindowPlacement } from './presentWindow';
import { fitSource, readySourceSize, type SourceElement } from './sourceGeometry';

/**
 * Only ticks that get as far as asking for the source's size count, so the 91st of them is the
 * first that can report.
 */
const ticksBeforeDiagnosis = 90;

/** What outlives a single loop. */
export interface LoopSurroundings {
  readonly runtime: EngineRuntime;
  readonly session: EngineSession;
  readonly placement: WindowPlacement;
  readonly log: BenchmarkLog;
  readonly logsStatistics: boolean;
  stats: EngineLoopStats;
  paused: boolean;
  /**
   * While set, pictures are drawn even when covered, and they go to the canvas although a native
   * window is attached.
   */
  capturing: boolean;
  /** Of the time of a still source. */
  tempo: number;
}

export const startSurroundings = { stats: initialStats, paused: false, capturing: false, tempo: 1 };

export interface LoopParts {
  readonly engine: EngineLibrary;
  readonly source: SourceElement;
  readonly canvas: HTMLCanvasElement;
  readonly route: FrameRoute;
  readonly counters: NoFrameCounters;
  readonly size: FrameSize;
  readonly isContained: boolean;
  readonly infer: boolean;
}

/** Under an editor over the whole page, frames would only slow that editor down. */
function isBehindEditor(canvas: HTMLCanvasElement): boolean {
  // A canvas inside the covering editor is part of what the user sees, so it does not count as
  // hidden.
  const editor = document.querySelector('[data-covers-page]');
  return editor !== null && !editor.contains(canvas);
}

/** Draws the filter over its source on every animation frame until it is stopped. */
export class PreviewLoop {
  paintedFrames = 0;
  /** Holds until the filter's chain is built again. */
  error: string | null = null;

  private request: number;
  private window: PresentWindow | null = null;
  private readonly frames = new FrameWindow();
  private ticks = 0;
  /** In seconds. */
  private lastDrawn = performance.now() / 1000;
  private stillTime = this.lastDrawn;
  private isDiagnosed = false;
  private isStopped = false;

  constructor(
    private readonly around: LoopSurroundings,
    private readonly parts: LoopParts,
  ) {
    // Field initialisers run before this body, so `tick` already exists, and as an arrow function
    // it keeps `this` when the frame clock calls it.
    this.request = requestFrame(this.tick);
  }

  get size(): FrameSize {
    return this.parts.size;
  }

  get picturesUnderWay(): number {
    return this.parts.route.picturesUnderWay;
  }

  /** Until the engine's own window is there, and if it never comes, the canvas shows the frames. */
  async presentIntoWindow(): Promise<void> {
    const { placement } = this.around;
    const { canvas, engine } = this.parts;
    const window = await PresentWindow.create(placement, canvas);
    if (!window) return;
    // The loop may have been stopped during the wait. `stop()` then found no window to destroy, so
    // the new one has to go here.
    if (this.isStopped || !engine.gpuFrames) {
      window.destroy();
    } else if (!window.attach(engine.gpuFrames)) {
      const reason = engine.core.kelvra_last_error();
      console.warn('[native-engine] window present unavailable:', reason);
      window.destroy();
    } else {
      this.window = window;
      console.info(`[native-engine] presenting into a child window ${window.size} — no readback`);
    }
  }

  stop(): void {
    // Set first, because a window that is still being created looks at this flag once it arrives.
    this.isStopped = true;
    cancelFrame(this.request);
    if (this.window) {
      try {
        // The engine lets go of the window while it still exists; destroying comes after.
        this.parts.engine.gpuFrames?.kelvra_present_detach();
      } catch {
        // A failed detach must not keep the window open.
      }
      this.window.destroy();
      this.window = null;
    }
    this.parts.route.dispose();
  }

  private readonly tick = (): void => {
    if (this.isStopped) return;
    // Requested before any check, so a pause, an error or an unready source leaves the cycle
    // running, and `stop()` holds the latest request to cancel.
    this.request = requestFrame(this.tick);
    const { session, paused, capturing } = this.around;
    if (paused || session.engineBusy || !session.initialized || this.error !== null) {
      this.window?.hide();
      return;
    }
    // The window is asked on every tick that gets here, captures included; capturing overrides
    // only the answer.
    const isCovered = this.window
      ? this.window.yieldToOverlays()
      : isBehindEditor(this.parts.canvas);
    if (isCovered && !capturing) return;
    const { background } = this.parts.engine;
    // Written before readiness is checked and with either value, so the first tick after a capture
    // takes the demand for full size back.
    if (background) background.needsFullSize = capturing;
    if (background?.isReady === false) return;
    this.ticks += 1;
    const source = readySourceSize(this.parts.source);
    if (source) this.drawPicture(source);
    else this.parts.counters.notReady += 1;
  };

  private drawPicture(sourceSize: FrameSize): void {
    const { source, size, isContained, route, engine } = this.parts;
    const geometry = fitSource(sourceSize, size, isContained);
    const now = performance.now() / 1000;
    // Adding up steps keeps the time continuous when the tempo changes: 0.2 s at tempo 0.5 adds
    // 0.1 s. Ticks that draw nothing leave `lastDrawn` alone, so their time is added with the next
    // picture.
    this.stillTime += (now - this.lastDrawn) * this.around.tempo;
    this.lastDrawn = now;
    const mediaTime = 'currentTime' in source ? source.currentTime : this.stillTime;
    const times = noStageTimes();
    const toCanvas = this.window === null || this.around.capturing;
    try {
      const isPainted = route.draw({ ...geometry, source, sourceSize, mediaTime }, times, toCanvas);
      if (engine.gpuFrames) this.window?.follow(engine.gpuFrames);
      if (isPainted) this.countPainted(times);
      else this.diagnose();
    } catch (error) {
      // Later ticks stop at the check for this error, so a failing route is not called again on
      // every frame.
      this.error = messageOf(error);
      this.window?.hide();
      route.clear();
    }
  }

  private countPainted(times: ReturnType<typeof noStageTimes>): void {
    const { session, logsStatistics } = this.around;
    const { size, route } = this.parts;
    this.paintedFrames += 1;
    if (this.paintedFrames === 1) {
      session.firstFrameLogged = true;
      if (logsStatistics) {
        const way = route.path === 'gpu' ? 'GPU frame I/O' : '2D-canvas fallback';
        console.info(`[native-engine] loop live ${size.width}x${size.height} — ${way}`);
      }
    }
    const means = this.frames.add(times);
    if (means) this.closeWindow(means);
  }

  private closeWindow(means: WindowMeans): void {
    const { around } = this;
    const { engine, route, source } = this.parts;
    // `split` can be false, empty, an error object or measurements. Only measurements reach the
    // statistics and the console, but the log record also takes the error object, which keeps the
    // reason.
    const split = route.path === 'gpu' && engine.gpuFrames && readNativeSplit(engine.gpuFrames);
    const native = split && !('error' in split) ? split : null;
    const memory = roundMemory(around.runtime.readMemory());
    around.stats = publishStats(around.stats, means, native, memory);
    if (around.log.isOpen) {
      const fields = windowFields(means, split || {}, sampleMedia(source), memory);
      around.log.write('frame.window', fields);
    }
    if (!around.logsStatistics) return;
    const { fps, frame, grab, infer, upload, render, read, paint } = means;
    const timers =
      native && this.parts.infer
        ? ` | models=${native.modelsMs.toFixed(2)} tensor=${native.tensorMs.toFixed(2)} cropDraw=${native.cropDrawMs.toFixed(2)} cropRead=${native.cropReadMs.toFixed(2)}`
        : '';
    console.info(
      `[native-engine] ${fps}fps frame=${frame}ms grab=${grab} infer=${infer} upload=${upload} render=${render} read=${read} paint=${paint}${timers}`,
    );
  }

  private diagnose(): void {
    // Reached when the route ran but painted nothing. It reports at most once per loop, and not at
    // all once a frame has been painted.
    if (this.isDiagnosed || this.paintedFrames > 0 || this.ticks <= ticksBeforeDiagnosis) return;
    this.isDiagnosed = true;
    if (!this.around.logsStatistics) return;
    const { notReady, noFrame, noOutput, lastQueued, lastGot } = this.parts.counters;
    console.error(
      `[native-engine] no frame has been painted after ${this.ticks} ticks — source-not-ready=${notReady} capture-returned-null=${noFrame} engine-returned-no-output=${noOutput} lastReadBeginPacked=${lastQueued} lastReadEnd=${lastGot} route=${this.parts.route.path}`,
    );
  }
}

/**
 * Keeps the loop's own stage times under `host`, apart from the engine's under `native`, and puts
 * the unit into their names.
 */
function windowFields(
  means: WindowMeans,
  native: object,
  media: MediaSample | null,
  memory: object | null,
): Readonly<Record<string, unknown>> {
  return {
    fps: means.fps,
    paintedFrames: means.paintedFrames,
    elapsedMs: means.elapsedMs,
    host: {
      frameMs: means.frame,
      grabMs: means.grab,
      inferenceMs: means.infer,
      uploadMs: means.upload,
      renderMs: means.render,
      outputReadMs: means.read,
      paintMs: means.paint,
    },
    native,
    media,
    memory,
  };
}
