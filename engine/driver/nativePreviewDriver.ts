import type {
  EngineFrameWait,
  EngineLoopStats,
  EngineRequirements,
  GameEvent,
  KelvraNative,
} from '../../bridge/engine/kelvraNative';
import type { BeautyState } from '../../face/beauty/beautyState';
import { nativeBeautyOps } from '../../face/beauty/nativeBeautyOps';
import type { FrameSize } from '../useEnginePreview';
import {
  engineModelNames,
  engineModelSlots,
  type FetchModel,
  hairModelSlot,
  hairModels,
} from './engineModels';
import { attachHidden } from './hiddenElement';

export const engineFrameWidth = 720;
export const engineFrameHeight = 1280;

/** What the engine can draw from. */
export type PreviewElement = HTMLVideoElement | HTMLImageElement | HTMLCanvasElement;

export interface LoopStart {
  readonly mirror?: boolean;
}

export interface LoadedModels {
  readonly loaded: readonly string[];
  readonly missing: readonly string[];
  /** The engine can track faces. */
  readonly ready: boolean;
}

const inferenceThreads = 4;
/** Without a graphics card, a busy computer can take seconds for a large picture. */
const previewEngineLimitMs = 60_000;
const prewarmLimitMs = 15_000;

let nativeSourceCounter = 0;

/** Drives the engine: throws where the caller has to stop, and warns where it can go on. */
export class NativePreviewDriver {
  width = 0;
  height = 0;
  glRenderer = '';
  /** Drawn by the engine that comes with the program, not by the one that phones have. */
  isPreviewEngine = false;
  /** As the last chain build reported it; the engine may choose another size than the one asked. */
  engineOutputSize: FrameSize | undefined;
  /** An old engine answered that it can't warp faces in 2D. */
  lacksReshape2d = false;

  private modelsReady = false;
  /** Which of the two hair models is loaded. */
  private hairPortrait = false;
  private appendedSource: PreviewElement | undefined;

  constructor(
    private readonly bridge: KelvraNative,
    private readonly canvas: HTMLCanvasElement,
    width = engineFrameWidth,
    height = engineFrameHeight,
  ) {
    this.setSize(width, height);
  }

  /** All tracking models are loaded. */
  get ready(): boolean {
    return this.modelsReady;
  }

  get reshape2dAvailable(): boolean {
    return typeof this.bridge.applyReshape2dAsset === 'function';
  }

  /** Takes effect with the next `loadFilter` and `start`. */
  setSize(width: number, height: number): void {
    this.width = Math.max(2, Math.floor(width));
    this.height = Math.max(2, Math.floor(height));
  }

  async init(): Promise<void> {
    const result = await this.bridge.init();
    if (!result.ok) throw new Error(result.error || 'native init failed');
    this.glRenderer = result.glRenderer ?? '';
    this.isPreviewEngine = result.isPreviewEngine === true;
    // It tracks without any model files.
    if (this.isPreviewEngine) this.modelsReady = true;
  }

  /** Draws the loaded filter at the size that was set since. */
  async rebuildChain(): Promise<void> {
    const build = await this.bridge.buildChain(this.width, this.height);
    if (!build.ok) throw new Error(build.error || 'buildChain failed');
    if (build.outW > 0 && build.outH > 0) {
      this.engineOutputSize = { width: build.outW, height: build.outH };
    }
  }

  /** `beforeChain` runs between the two long engine calls. */
  async loadFilter(file: Blob, beforeChain?: () => Promise<void>): Promise<void> {
    const { bridge, width, height } = this;
    const start = performance.now();
    const load = await bridge.loadPackage(file);
    if (!load.ok) throw new Error(load.error || 'loadPackage failed');
    const loaded = performance.now();
    await beforeChain?.();
    const buildStart = performance.now();
    await this.rebuildChain();
    const end = performance.now();
    this.benchmark('filter.load', {
      bytes: file.size,
      width,
      height,
      // The engine gets a reference.
      copyMs: 0,
      loadPackageMs: threeDecimals(loaded - start),
      buildChainMs: threeDecimals(end - buildStart),
      totalMs: threeDecimals(end - start),
    });
  }

  async loadModels(fetchModel: FetchModel): Promise<LoadedModels> {
    if (this.isPreviewEngine) return { loaded: [], missing: [], ready: true };
    const loaded: string[] = [];
    const missing: string[] = [];
    let isReady = false;
    for (const name of engineModelNames) {
      try {
        const result = await this.loadModel(name, engineModelSlots[name], await fetchModel(name));
        if (result.ok) {
          loaded.push(name);
          isReady = result.ready;
        } else {
          missing.push(name);
          console.warn(`[native-preview] model ${name}:`, result.error);
        }
      } catch (error) {
        missing.push(name);
        console.warn(`[native-preview] model ${name} fetch/load failed:`, error);
      }
    }
    this.modelsReady = isReady && missing.length === 0;
    if (loaded.includes(hairModels.landscape)) this.hairPortrait = false;
    return { loaded, missing, ready: this.modelsReady };
  }

  private async loadModel(name: string, slot: 1 | 2 | 3 | 4 | 5, bytes: Uint8Array) {
    const start = performance.now();
    const result = await this.bridge.loadModel(slot, bytes, inferenceThreads);
    this.benchmark('model.load', {
      name,
      slot,
      bytes: bytes.byteLength,
      threads: inferenceThreads,
      ok: result.ok,
      ms: threeDecimals(performance.now() - start),
    });
    return result;
  }

  /** True when it swapped the hair model. */
  async setHairOrientation(isPortrait: boolean, fetchModel: FetchModel): Promise<boolean> {
    if (!this.modelsReady || this.isPreviewEngine || isPortrait === this.hairPortrait) return false;
    try {
      const bytes = await fetchModel(isPortrait ? hairModels.portrait : hairModels.landscape);
      const result = await this.bridge.loadModel(hairModelSlot, bytes, inferenceThreads);
      if (result.ok) this.hairPortrait = isPortrait;
      else console.warn('[native-preview] hair orientation swap failed:', result.error);
      return result.ok;
    } catch (error) {
      console.warn('[native-preview] hair orientation swap threw:', error);
      return false;
    }
  }

  async start(source: PreviewElement, { mirror = true }: LoopStart = {}): Promise<void> {
    const { canvas, width, height } = this;
    if (!source.isConnected) {
      attachHidden(source);
      this.appendedSource = source;
    }
    const result = await this.bridge.startLoop({
      videoId: idOf(source, 'kelvra-native-src'),
      canvasId: idOf(canvas, 'kelvra-native-out'),
      width,
      height,
      mirror,
      infer: this.modelsReady,
      fit: isLiveCamera(source) ? 'cover' : 'contain',
    });
    if (!result.ok) throw new Error(result.error || 'startLoop failed');
  }

  async stop(): Promise<void> {
    // Another source may be attached before the engine has answered.
    const source = this.appendedSource;
    this.appendedSource = undefined;
    try {
      await this.bridge.stopLoop();
    } catch (error) {
      console.warn('[native-preview] stopLoop:', error);
    }
    source?.remove();
  }

  async waitForFrame(options: EngineFrameWait = {}): Promise<void> {
    const { width, height } = this;
    const patience = this.isPreviewEngine ? { timeoutMs: previewEngineLimitMs } : {};
    const result = await this.bridge.waitForFrame({ width, height, ...patience, ...options });
    if (!result.ok) throw new Error(result.error || 'The native preview did not paint a frame.');
  }

  /**
   * Lets segmentation settle before an export's first frame: it smooths over time, so it first
   * forgets the earlier picture on black frames and then learns the real one.
   */
  async prewarmSegmentation(source: PreviewElement, options: LoopStart = {}): Promise<void> {
    const { width, height } = this;
    const black = Object.assign(document.createElement('canvas'), { width, height });
    const context = black.getContext('2d');
    if (!context) throw new Error('Could not create the export pre-roll frame.');
    context.fillRect(0, 0, width, height);

    const timeoutMs = prewarmLimitMs;
    await this.stop();
    await this.start(black, options);
    await this.waitForFrame({ next: true, frames: 3, minWaitMs: 1000, timeoutMs });
    await this.stop();
    await this.start(source, options);
    await this.waitForFrame({ next: true, frames: 12, timeoutMs });
  }

  /** What the preview engine leaves out of the loaded filter, by name. */
  async notDrawn(): Promise<readonly string[]> {
    return this.isPreviewEngine ? this.bridge.notDrawn() : [];
  }

  /** Those among them whose shader or script fails. */
  async broken(): Promise<readonly string[]> {
    return this.isPreviewEngine ? this.bridge.broken() : [];
  }

  /** Ends what the preview engine runs beside the page; a real engine keeps its models. */
  async release(): Promise<void> {
    if (this.isPreviewEngine) await this.bridge.shutdown();
  }

  /** Which segmentation models the loaded filter needs. */
  requirements(): Promise<EngineRequirements> {
    return this.bridge.requirements();
  }

  stats(): Promise<EngineLoopStats> {
    return this.bridge.getStats();
  }

  async setMirror(isMirrored: boolean): Promise<void> {
    await this.optional('setMirror', () => this.bridge.setMirror?.(isMirrored));
  }

  /**
   * While on, every frame reaches the canvas, even under an open dialog. The tempo is that of a still
   * source's time: a clip has its own.
   */
  async setCapturing(isCapturing: boolean, tempo = 1): Promise<void> {
    await this.optional('setCapturing', () => this.bridge.setCapturing?.(isCapturing, tempo));
  }

  /** How many pictures a second the preview engine draws; any other keeps up with its source. */
  async measurePace(): Promise<number> {
    if (!this.isPreviewEngine) return Number.POSITIVE_INFINITY;
    await this.waitForFrame({ next: true });
    const start = performance.now();
    const before = await this.bridge.waitForFrame();
    const timeoutMs = previewEngineLimitMs;
    const after = await this.bridge.waitForFrame({ next: true, frames: 2, timeoutMs });
    if (!before.ok || !after.ok) return Number.POSITIVE_INFINITY;
    return ((after.paintedFrames - before.paintedFrames) * 1000) / (performance.now() - start);
  }

  benchmark(event: string, fields: Readonly<Record<string, unknown>>): void {
    this.bridge.benchmarkEvent?.(event, fields)?.catch(() => {});
  }

  async applyBeauty(state: BeautyState): Promise<void> {
    await this.optional('applyBeauty', () => this.bridge.applyBeauty(nativeBeautyOps(state)));
    await this.optional('splitBeauty', () => this.bridge.splitBeauty?.(state.compare === 'split'));
  }

  /** Takes the asset's JSON text, "" for none; false when the engine did not take it. */
  async applyReshape2dAsset(json: string): Promise<boolean> {
    if (!this.reshape2dAvailable) return false;
    try {
      const result = await this.bridge.applyReshape2dAsset(json);
      this.lacksReshape2d = !result.ok && result.unavailable === true;
      return result.ok;
    } catch (error) {
      console.warn('[native-preview] applyReshape2dAsset:', error);
      return false;
    }
  }

  async gameReady(): Promise<boolean> {
    return (await this.bridge.gameReady?.())?.ready === true;
  }

  async gameDrainEvents(): Promise<readonly GameEvent[]> {
    return (await this.bridge.gameDrainEvents?.())?.events ?? [];
  }

  /** The place is a fraction of the preview canvas from its top left corner. */
  async gameTap(x: number, y: number): Promise<void> {
    await this.bridge.gameTap?.(x, y);
  }

  async gamePause(): Promise<void> {
    await this.bridge.gamePause?.();
  }

  async gameResume(): Promise<void> {
    await this.bridge.gameResume?.();
  }

  async gameRestart(): Promise<void> {
    await this.bridge.gameRestart?.();
  }

  /** For calls that the preview can do without. */
  private async optional(
    name: string,
    call: () => Promise<{ readonly ok: boolean; readonly error?: string }> | undefined,
  ): Promise<void> {
    try {
      const result = await call();
      if (result && !result.ok) console.warn(`[native-preview] ${name}:`, result.error);
    } catch (error) {
      console.warn(`[native-preview] ${name}:`, error);
    }
  }
}

function idOf(element: HTMLElement, prefix: string): string {
  if (!element.id) {
    nativeSourceCounter += 1;
    element.id = `${prefix}-${nativeSourceCounter}`;
  }
  return element.id;
}

const isLiveCamera = (source: PreviewElement) =>
  source instanceof HTMLVideoElement && source.srcObject !== null;

const threeDecimals = (milliseconds: number) => Math.round(milliseconds * 1000) / 1000;
