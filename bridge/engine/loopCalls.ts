/*
 * Keeps at most one preview loop and turns the page's calls into actions on it. A start goes
 * through the session, ends the loop before it, picks the GPU route or else the 2D canvas route,
 * and builds a new loop around the two elements and that route. Pause, capture and tempo live in
 * the surroundings object, which outlasts a single loop, so they carry over from one start to the
 * next. Mirror and render scale go straight to the engine's GPU functions. Missing elements or a
 * missing 2D context come back as failure results, not as exceptions.
 */
import { createCanvasRoute } from './canvasRoute';
import type { EngineLibrary, GpuFrameFunctions } from './engineLibrary';
import type { EngineSession } from './engineSession';
import type { FrameRoute, NoFrameCounters } from './frameRoute';
import { createGpuRoute, GpuRoute } from './gpuRoute';
import type { EngineLoopOptions, EngineResult, KelvraNative } from './kelvraNative';
import { type LoopSurroundings, PreviewLoop } from './previewLoop';
import { failure } from './results';
import { inferenceSize, type SourceElement } from './sourceGeometry';
import { waitForFrame } from './waitForFrame';

type LoopCalls = Pick<
  KelvraNative,
  | 'startLoop'
  | 'stopLoop'
  | 'getStats'
  | 'waitForFrame'
  | 'setPaused'
  | 'setCapturing'
  | 'setMirror'
  | 'setRenderScale'
>;

type StartedLoop = Awaited<ReturnType<KelvraNative['startLoop']>>;

const noContextFailure =
  'the preview canvas has no usable 2D context (the presenter claimed a WebGL2 context on it and then failed — see the preceding "presenter setup failed" warning for why)';

/** The one running loop and the calls that steer it. */
export class LoopControl {
  /**
   * Null until a start succeeds, after a stop, and after a start that failed, since a start ends
   * the old loop first.
   */
  private loop: PreviewLoop | null = null;

  constructor(private readonly around: LoopSurroundings) {}

  /** A new chain gives a loop that failed another try. */
  forgetError(): void {
    // The loop object stays in place, so it can go on without another startLoop.
    if (this.loop) this.loop.error = null;
  }

  /**
   * The methods use the captured `around` instead of `this`, so they still work when copied onto
   * another object.
   */
  calls(): LoopCalls {
    const { around } = this;
    const { session, log } = around;
    return {
      startLoop: async (options) =>
        session.attemptOnChain<StartedLoop>((engine) => this.start(engine, options)),

      stopLoop: async () => {
        this.stop();
        return { ok: true };
      },

      // A copy, so a caller that changes the top-level values doesn't change the shared
      // statistics.
      getStats: async () => ({ ...around.stats }),
      // Takes a getter, not the loop itself: a loop replaced during the wait can then be noticed.
      waitForFrame: (options = {}) => waitForFrame(() => this.loop, options),

      // Works without a loop too: a pause set before startLoop holds for the loop started next.
      async setPaused(flag) {
        const paused = Boolean(flag);
        around.paused = paused;
        log.write('loop.paused', { paused });
        return { ok: true, paused };
      },

      // Tempo counts only while capturing: setCapturing(false, 2) still leaves it at 1.
      async setCapturing(flag, tempo = 1) {
        around.capturing = Boolean(flag);
        around.tempo = around.capturing ? tempo : 1;
        return { ok: true };
      },

      setMirror: async (mirrored) =>
        setOnGpu(session, 'engine predates the live mirror', (gpu) =>
          gpu.kelvra_set_mirror(mirrored ? 1 : 0),
        ),

      // Keeps the scale within 0.25 to 1. So 0.1 becomes 0.25 and 3 becomes 1, while 0 or
      // something that is no number falls back to 1.
      setRenderScale: async (scale) =>
        setOnGpu(session, 'engine predates the render scale', (gpu) =>
          gpu.kelvra_set_render_scale(Math.min(1, Math.max(0.25, Number(scale) || 1))),
        ),
    };
  }

  private stop(): void {
    this.loop?.stop();
    this.loop = null;
  }

  /**
   * The old loop ends before anything is looked up, so two loops can't run at once, and a failed
   * start leaves none running.
   */
  private start(engine: EngineLibrary, options: EngineLoopOptions): StartedLoop {
    this.stop();
    const { around } = this;
    const { videoId, canvasId } = options;
    const source = document.getElementById(videoId) as SourceElement | null;
    const canvas = document.getElementById(canvasId) as HTMLCanvasElement | null;
    if (!source || !canvas) return failure(`elements not found (${videoId}/${canvasId})`);

    const size = { width: wholePixels(options.width), height: wholePixels(options.height) };
    // Setting a canvas's width or height also clears it.
    Object.assign(canvas, size);
    const flags = { mirror: Boolean(options.mirror), infer: Boolean(options.infer) };
    // The same object goes to the GPU route and to the loop, so both see the same counts.
    const counters: NoFrameCounters = {
      notReady: 0,
      noFrame: 0,
      noOutput: 0,
      lastQueued: -1,
      lastGot: -1,
    };
    const gpuRoute = this.tryGpuRoute(engine, canvas, { ...size, ...flags }, counters);
    // The engine presents into a window through its GPU functions, so the canvas route rules the
    // window out.
    const inWindow = gpuRoute !== null && wantsWindow(around);
    const isContained = options.fit === 'contain';
    // Reported before the canvas route is made, so a start that then finds no 2D context is on
    // record too.
    this.reportStart(engine, {
      ...size,
      ...flags,
      isContained,
      inWindow,
      isGpu: gpuRoute !== null,
    });

    // A canvas keeps the kind of context it first gave: once WebGL2 has been claimed on it, it
    // gives no 2D context.
    const route = gpuRoute ?? createCanvasRoute(engine, canvas, { ...size, ...flags });
    if (!route) return failure(noContextFailure);
    const { infer } = flags;
    const parts = { engine, source, canvas, route, counters, size, isContained, infer };
    this.loop = new PreviewLoop(around, parts);
    // Not awaited: startLoop answers before the window exists.
    if (inWindow) void this.loop.presentIntoWindow();
    return { ok: true, ...size, path: route.path };
  }

  /**
   * Gives null when the engine has no GPU functions or the WebGL2 setup fails; start then falls
   * back to the canvas route. What createGpuRoute returns in place of a route tells whether
   * capture worked.
   */
  private tryGpuRoute(
    engine: EngineLibrary,
    canvas: HTMLCanvasElement,
    frame: Parameters<typeof createGpuRoute>[3],
    counters: NoFrameCounters,
  ): FrameRoute | null {
    const { gpuFrames } = engine;
    if (!gpuFrames) return null;
    const route = createGpuRoute(engine, gpuFrames, canvas, frame, counters);
    if (route instanceof GpuRoute) {
      try {
        gpuFrames.kelvra_set_mirror(frame.mirror ? 1 : 0);
      } catch {
        // An unmirrored preview is still a preview.
      }
      return route;
    }
    if (this.around.logsStatistics) {
      console.warn(
        `[native-engine] WebGL2 frame I/O unavailable; using the 2D-canvas route (capture=${route.hasCapture} presenter=false)`,
      );
    }
    return null;
  }

  private reportStart(engine: EngineLibrary, start: LoopStart): void {
    const { log, logsStatistics } = this.around;
    const { width, height, infer, mirror } = start;
    const route = start.isGpu ? 'gpu' : 'canvas2d';
    const presenter = start.inWindow ? 'window' : 'canvas';
    if (logsStatistics) {
      console.info(
        `[native-engine] startLoop ${width}x${height} route=${route} present=${presenter} engineGpuApi=${engine.gpuFrames !== null} infer=${infer} mirror=${mirror}`,
      );
    }
    const inference = inferenceSize(start);
    log.write('loop.start', {
      width,
      height,
      inferenceWidth: inference.width,
      inferenceHeight: inference.height,
      route,
      presenter,
      inference: infer,
      mirror,
      fit: start.isContained ? 'contain' : 'cover',
    });
  }
}

interface LoopStart {
  readonly width: number;
  readonly height: number;
  readonly mirror: boolean;
  readonly infer: boolean;
  readonly isGpu: boolean;
  readonly inWindow: boolean;
  readonly isContained: boolean;
}

/**
 * Cuts fractions off and keeps at least one pixel: 40.7 gives 40, while 0, -5 and NaN give 1.
 */
const wholePixels = (value: number) => Math.max(1, Math.trunc(value) || 1);

/**
 * A non-empty setting decides alone, so a value other than 'window' overrules the page's stored
 * choice. Reading localStorage can throw where storage is blocked; that counts as no.
 */
function wantsWindow({ runtime }: LoopSurroundings): boolean {
  const setting = runtime.setting('KELVRA_PRESENT');
  if (setting) return setting === 'window';
  try {
    return globalThis.localStorage?.getItem('kelvra-present') === 'window';
  } catch {
    return false;
  }
}

/**
 * Without an engine, or with one that has no GPU functions, the caller gets the given text as a
 * failure and `set` isn't run.
 */
function setOnGpu(
  session: EngineSession,
  predates: string,
  set: (gpu: GpuFrameFunctions) => void,
): EngineResult {
  if (!session.engine?.gpuFrames) return failure(predates);
  return session.attempt<EngineResult>(({ gpuFrames }) => {
    if (gpuFrames) set(gpuFrames);
    return { ok: true };
  });
}
