/*
 * Serves the engine's interface from memory, so that preview code can run in a page without the
 * native program. Calls go through a proxy that makes each one async, logs the noted ones and
 * passes them to a default or an override. The defaults keep what they were given in the
 * instance's fields; `startLoop` sets `loop`, and painting then repeats with each animation frame
 * until `loop` is another object or null.
 */
import type { EngineLoopStats, KelvraNative } from '../../bridge/engine/kelvraNative';

type Calls = Partial<KelvraNative>;

const noStats: EngineLoopStats = {
  fps: 0,
  frame: 0,
  grab: 0,
  infer: 0,
  upload: 0,
  render: 0,
  read: 0,
  paint: 0,
  native: null,
  memory: null,
};

/**
 * Calls outside this set, such as `getStats`, leave no trace in the log, so polling doesn't
 * disturb a comparison of its entries.
 */
const noted = new Set(['loadPackage', 'buildChain', 'startLoop', 'stopLoop', 'setPaused']);

/**
 * An engine whose loop paints its source on the canvas. `log` holds the calls that change what it
 * draws; `overrides` take the place of single calls.
 */
export class FakeEngine {
  readonly log: string[] = [];
  /**
   * Indexed by slot, not by order of loading: filling slot 2 first leaves holes at 0 and 1. The
   * entries are the model's bytes decoded as text.
   */
  readonly loadedModels: string[] = [];
  packageText = '';
  isPaused = false;
  /** Ids of source and canvas. */
  loop: { readonly source: string; readonly canvas: string } | null = null;
  readonly bridge: KelvraNative;

  constructor(overrides: Calls = {}) {
    // Overrides are spread last and replace a default whole, side effects included: with
    // `startLoop` overridden, `loop` stays null unless the override sets it.
    const calls = { ...this.calls(), ...overrides };
    this.bridge = new Proxy(calls as KelvraNative, {
      get: (target, name: keyof KelvraNative) => {
        const call = target[name] as ((...args: unknown[]) => unknown) | undefined;
        // Unknown names must read as undefined. A promise that resolves with the bridge looks for
        // `then` on it, and a function there would make the bridge pass for a promise.
        if (!call) return undefined;
        return async (...args: unknown[]) => {
          // Logged before the call runs, so a call that fails is in the log as well.
          if (noted.has(name)) this.log.push(describe(name, args));
          return call(...args);
        };
      },
    });
  }

  /** Makes it the page's engine. */
  install(): this {
    window.kelvraNative = this.bridge;
    return this;
  }

  private calls(): Calls {
    const ok = { ok: true } as const;
    return {
      available: async () => ({ available: true }),
      init: async () => ({ ok: true, glRenderer: 'Fake' }),
      loadPackage: async (file) => {
        this.packageText = await file.text();
        return ok;
      },
      buildChain: async (outW, outH) => ({ ok: true, outW, outH }),
      loadModel: async (slot, bytes) => {
        this.loadedModels[slot] = new TextDecoder().decode(bytes);
        return { ok: true, ready: true };
      },
      startLoop: async ({ videoId, canvasId, width, height }) => {
        this.loop = { source: videoId, canvas: canvasId };
        Object.assign(this.element(canvasId), { width, height });
        this.paint();
        return { ok: true, width, height, path: 'canvas2d' };
      },
      stopLoop: async () => {
        this.loop = null;
        return ok;
      },
      getStats: async () => noStats,
      waitForFrame: async () => {
        await new Promise(requestAnimationFrame);
        // Looked at after the frame, not before: a loop stopped in the meantime gives the error
        // answer.
        return this.loop
          ? { ok: true, paintedFrames: 1 }
          : { ok: false, error: 'preview loop is not running' };
      },
      requirements: async () => ({ matte: false, hair: false }),
      setPaused: async (paused) => {
        // Just recorded; painting goes on while paused.
        this.isPaused = paused;
        return { ok: true, paused };
      },
      setCapturing: async () => ok,
      setMirror: async () => ok,
      benchmarkEvent: async () => ({ ok: true, enabled: false, path: null }),
      applyBeauty: async () => ok,
      applyReshape2dAsset: async () => ok,
      notDrawn: async () => [],
      broken: async () => [],
      gameReady: async () => ({ ok: true, ready: false }),
    };
  }

  private paint(): void {
    const { loop } = this;
    if (!loop) return;
    const canvas = this.element(loop.canvas) as HTMLCanvasElement;
    const source = this.element(loop.source) as HTMLVideoElement;
    canvas.getContext('2d')?.drawImage(source, 0, 0, canvas.width, canvas.height);
    // Compared by identity. Each `startLoop` makes a new object, so the chain of an earlier start
    // ends at its next frame instead of painting alongside the new one.
    requestAnimationFrame(() => this.loop === loop && this.paint());
  }

  private element(id: string): HTMLElement {
    const element = document.getElementById(id);
    if (!element) throw new Error(`The page has no ${id}.`);
    return element;
  }
}

/** "buildChain 720 1280", "setPaused true", "startLoop 720x1280", "loadPackage". */
function describe(name: string, [first, second]: unknown[]): string {
  if (name === 'startLoop') {
    const { width, height } = first as { width: number; height: number };
    return `${name} ${width}x${height}`;
  }
  // Looks at the first two arguments and keeps numbers and booleans, so the file given to
  // `loadPackage` drops out and the name stands alone.
  const values = [first, second].filter((value) => ['number', 'boolean'].includes(typeof value));
  return [name, ...values].join(' ');
}
