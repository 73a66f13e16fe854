/** The engine as the page sees it. Every failure is a result; no call throws. */

export interface EngineFailure {
  readonly ok: false;
  readonly error: string;
  readonly unavailable?: undefined;
}

/** The engine library is too old for the operation. */
export interface EngineLacksOperation {
  readonly ok: false;
  readonly unavailable: true;
  readonly error?: undefined;
}

export type EngineResult<Fields = object> = ({ readonly ok: true } & Fields) | EngineFailure;

export type EngineAvailability =
  | { readonly available: true; readonly reason?: undefined }
  | { readonly available: false; readonly reason: string };

/** Which segmentation models the loaded filter needs. */
export interface EngineRequirements {
  readonly matte: boolean;
  readonly hair: boolean;
}

/** 1 locates the face, 2 meshes it, 3 reads its expression, 4 mattes the person, 5 the hair. */
export type EngineModelSlot = 1 | 2 | 3 | 4 | 5;

export interface EngineLoopOptions {
  /** Id of the source element: a video, an image or a canvas. */
  readonly videoId: string;
  readonly canvasId: string;
  readonly width: number;
  readonly height: number;
  readonly mirror: boolean;
  /** Runs face tracking. */
  readonly infer: boolean;
  /** "contain" letterboxes the source; anything else covers. */
  readonly fit?: 'contain' | 'cover';
}

export type EngineRoute = 'gpu' | 'canvas2d';

export interface EngineFrameWait {
  /** Expected loop size; another one is an error. */
  readonly width?: number;
  readonly height?: number;
  readonly frames?: number;
  /** Counts from now instead of from the loop's start. */
  readonly next?: boolean;
  readonly minWaitMs?: number;
  readonly timeoutMs?: number;
}

/** One entry of the engine's render pass list. */
export interface EnginePass {
  readonly label: string;
  readonly count: number;
  readonly w: number;
  readonly h: number;
  readonly kilopixels: number;
  /** Only when the engine timed its passes. */
  readonly ms?: number;
}

/** The engine's own timers for the last frame of a window, in milliseconds. */
export interface NativeSplit {
  readonly modelsMs: number;
  readonly locateMs: number;
  readonly meshMs: number;
  readonly expressionMs: number;
  readonly matteMs: number;
  readonly hairMs: number;
  readonly tensorMs: number;
  readonly submitMs: number;
  readonly cropDrawMs: number;
  readonly cropReadMs: number;
  readonly renderPasses: number;
  readonly renderKilopixels: number;
  readonly framebufferWidth: number;
  readonly framebufferHeight: number;
  /** These three are absent when the engine's list could not be read. */
  readonly passBreakdown?: readonly EnginePass[];
  readonly passTimed?: boolean;
  readonly passTimingReason?: string | null;
}

/** The page process's memory. */
export interface LoopMemory {
  readonly rssMiB: number;
  readonly heapMiB: number;
  readonly externalMiB: number;
  readonly arrayBuffersMiB: number;
}

/** Means over the last closed window of painted frames, in milliseconds. */
export interface EngineLoopStats {
  readonly fps: number;
  readonly frame: number;
  readonly grab: number;
  readonly infer: number;
  readonly upload: number;
  readonly render: number;
  readonly read: number;
  readonly paint: number;
  readonly native: NativeSplit | null;
  readonly memory: LoopMemory | null;
}

/** Colours and levels run from 0 to 1; reshape values are signed. */
export type BeautyOp =
  | {
      readonly t:
        | 'skin_smoothing'
        | 'skin_whitening'
        | 'teeth'
        | 'dark_circle'
        | 'freckles'
        | 'sharpening'
        | 'reshape_engine';
      readonly v: number;
    }
  | { readonly t: 'contour'; readonly v: number; readonly hi?: number }
  | ({ readonly t: 'foundation'; readonly v: number } & EngineColour)
  | { readonly t: 'reshape'; readonly id: number; readonly v: number }
  | ({ readonly t: 'eye'; readonly i: number } & EngineColour)
  | ({
      readonly t: 'makeup';
      readonly layer: number;
      readonly style: number;
      readonly i: number;
    } & EngineColour)
  | { readonly t: 'clear' };

export interface EngineColour {
  readonly r: number;
  readonly g: number;
  readonly b: number;
}

export type ReflectionOp =
  | { readonly t: 'env'; readonly name: string }
  | { readonly t: 'layer'; readonly layer: number; readonly state: number }
  | { readonly t: 'strength'; readonly v: number };

export interface TrackedLandmarks {
  /** 0 when no face is tracked; `data` is absent then. */
  readonly count: number;
  /** x, y of each point as fractions of the frame, from its top left corner. */
  readonly data?: Float32Array;
}

/** An HDR picture baked into the engine's two environment maps. */
export interface BakedEnvironment {
  readonly name: string;
  readonly diffuse: Uint8Array;
  readonly specular: Uint8Array;
}

export interface EngineFaceFrame {
  readonly buf: Uint8Array;
  readonly w: number;
  readonly h: number;
  /** Seconds. */
  readonly ts: number;
}

export interface RenderedFrame {
  /** RGBA, top row first. */
  readonly buf: Uint8Array;
  readonly ow: number;
  readonly oh: number;
  /** Milliseconds. */
  readonly t: { readonly infer: number; readonly render: number; readonly read: number };
}

export type RenderFrameResult = EngineResult<RenderedFrame>;

export type EngineReadiness =
  | { readonly ok: true; readonly ready: boolean }
  | { readonly ok: false; readonly ready: false; readonly error: string };

export interface GameOutcome {
  readonly ok: boolean;
  readonly error?: string;
}

export interface GameEvent {
  readonly event: string;
  readonly data?: Readonly<Record<string, unknown>>;
  readonly sequence: number;
}

export type GameEvents =
  | { readonly ok: true; readonly events: readonly GameEvent[] }
  | { readonly ok: false; readonly events: readonly GameEvent[]; readonly error: string };

export interface BenchmarkLogState {
  readonly ok: true;
  /** Whether a log is open. */
  readonly enabled: boolean;
  readonly path: string | null;
}

export interface KelvraNative {
  available(): Promise<EngineAvailability>;
  init(): Promise<
    EngineResult<{
      readonly glRenderer: string;
      readonly alreadyInitialized?: boolean;
      /** The engine that comes with the program: it needs no model files and rates no device. */
      readonly isPreviewEngine?: boolean;
    }>
  >;
  /** A `Blob` crosses to the engine's side by reference, where byte data would be copied. */
  loadPackage(file: Blob): Promise<EngineResult>;
  /** The output size is the engine's choice and can differ from the one asked for. */
  buildChain(
    width: number,
    height: number,
  ): Promise<EngineResult<{ readonly outW: number; readonly outH: number }>>;
  loadModel(
    slot: EngineModelSlot,
    bytes: Uint8Array,
    threads: number,
  ): Promise<EngineResult<{ readonly ready: boolean }>>;
  startLoop(
    options: EngineLoopOptions,
  ): Promise<
    EngineResult<{ readonly width: number; readonly height: number; readonly path: EngineRoute }>
  >;
  stopLoop(): Promise<{ readonly ok: true }>;
  getStats(): Promise<EngineLoopStats>;
  waitForFrame(
    options?: EngineFrameWait,
  ): Promise<EngineResult<{ readonly paintedFrames: number }>>;
  requirements(): Promise<EngineRequirements>;
  /** Outlives the running loop: a loop started while paused stays idle. */
  setPaused(paused: boolean): Promise<{ readonly ok: true; readonly paused: boolean }>;
  /**
   * While on, every frame is painted on the canvas, whatever else presents it and whatever dialog is
   * open. Whoever records the canvas switches it on and off. Below 1, the tempo slows the time of a
   * source without a clock of its own.
   */
  setCapturing(capturing: boolean, tempo?: number): Promise<{ readonly ok: true }>;
  setMirror(mirrored: boolean): Promise<EngineResult>;
  setRenderScale(scale: number): Promise<EngineResult>;
  benchmarkEvent(
    event: string,
    fields?: Readonly<Record<string, unknown>>,
  ): Promise<BenchmarkLogState>;
  applyBeauty(ops?: readonly BeautyOp[]): Promise<EngineResult>;
  /** Shows the bare face in the right half. Only the preview engine can. */
  splitBeauty(isSplit: boolean): Promise<EngineResult | EngineLacksOperation>;
  /** Takes the asset's JSON text; null or empty text removes it. */
  applyReshape2dAsset(json: string | null): Promise<EngineResult | EngineLacksOperation>;
  /** 0 is off, 8 draws raw and filtered landmarks. */
  setReshapeDebug(mode: number): Promise<EngineResult | EngineLacksOperation>;
  readLandmarks(): Promise<EngineResult<TrackedLandmarks> | EngineLacksOperation>;
  applyReflection(ops?: readonly ReflectionOp[]): Promise<EngineResult>;
  importHdr(path: string, name: string): Promise<EngineResult<BakedEnvironment>>;
  reflectionAvailable(): Promise<boolean>;
  renderFrame(
    rgba: Uint8Array,
    width: number,
    height: number,
    face?: EngineFaceFrame,
  ): Promise<RenderFrameResult>;
  /** The layers and effects of the open filter that the preview engine leaves out, by name. */
  notDrawn(): Promise<readonly string[]>;
  /** Those among them whose shader or script fails. */
  broken(): Promise<readonly string[]>;
  shutdown(): Promise<{ readonly ok: true }>;
  gameReady(): Promise<EngineReadiness>;
  audioReady(): Promise<EngineReadiness>;
  /** Places are fractions of the preview canvas from its top left corner. */
  gameTap(x: number, y: number): Promise<GameOutcome>;
  gameInput(name: string, x: number, y: number, value: number): Promise<GameOutcome>;
  gameDrainEvents(): Promise<GameEvents>;
  gamePause(): Promise<GameOutcome>;
  gameResume(): Promise<GameOutcome>;
  gameRestart(): Promise<GameOutcome>;
}
