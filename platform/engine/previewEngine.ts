/*
 * Answers the calls of the engine library by passing work to a drawing worker and keeping the
 * newest picture that came back. A given frame is copied into a buffer of the link and sent;
 * take() stores the reply, which a later read copies out. The caller has to initialize, load a
 * package and build a chain, in this order, before it sends pictures. A refused call answers 0 and
 * leaves its reason for kelvra_last_error. Landmarks, game state and timings come from the newest
 * output, so they lag behind the picture just sent.
 */
import {
  type BackgroundEngine,
  type CoreFunctions,
  type EngineLibrary,
  type FrameSize,
  type GpuFrameFunctions,
  type OptionalFunctions,
  packSize,
} from '../../bridge/engine/engineLibrary';
import type { GameEvent } from '../../bridge/engine/kelvraNative';
import { beautyCalls } from './beautyCalls';
import { copyPicture } from './copyPicture';
import { DrawingLink, type StartWorker } from './drawingLink';
import { DrawingPace } from './drawingPace';
import type { EngineOutput, GameCall } from './engineMessages';
import { PageSounds } from './pageSounds';

const previewEngineName = 'Preview engine';

const nothing = () => undefined;
const none = () => 0;

/** The floating window shows what the editor shows, which plays the sounds already. */
const isMirror = () => new URLSearchParams(location.search).get('view') === 'preview';

const startDrawingWorker: StartWorker = () =>
  new Worker(new URL('/dist-engine/drawing.js', document.baseURI));

/**
 * The engine that comes with the program, behind the calls of the library that phones and the web
 * have. It draws in a worker: what it is given comes out some frames later.
 */
export function createPreviewEngine(startWorker = startDrawingWorker): EngineLibrary {
  // The call tables belong to one instance, so a frame uploaded through one of them is sent, drawn
  // and read with the state that the others set.
  const engine = new PreviewEngine(startWorker);
  return {
    core: engine.core,
    gpuFrames: engine.gpuFrames,
    landmarks: engine.landmarks,
    background: engine,
    audio: engine.audio,
    reshapeAsset: engine.reshapeAsset,
    beautyExtensions: engine.beauty.extensions,
    reshapeWarp: engine.beauty.reshapeWarp,
    reshapeDebug: null,
    reflection: null,
  };
}

interface GivenPicture extends FrameSize {
  readonly rgba: Uint8Array;
}

class PreviewEngine implements BackgroundEngine {
  notDrawn: readonly string[] = [];
  broken: readonly string[] = [];
  needsFullSize = false;
  isBeautySplit = false;
  /**
   * The callback looks up the link only when it is called: this initializer runs before the
   * constructor has assigned it.
   */
  readonly beauty = beautyCalls((ops) => this.link.post({ kind: 'beauty', ops }));
  private readonly link: DrawingLink;
  private readonly pace = new DrawingPace();
  private readonly sounds = new PageSounds();
  private lastError = '';
  private isStarted = false;
  private hasPackage = false;
  /**
   * The size asked for by kelvra_build_chain. Null until then and again after a package is loaded,
   * and no picture is sent while it is null.
   */
  private chain: FrameSize | null = null;
  private given: GivenPicture | null = null;
  private isTracked = false;
  private isMirrored = false;
  private scale = 1;
  private output: EngineOutput | null = null;
  /**
   * Set when an output arrives and cleared when kelvra_read_output_end takes it, so that way of
   * reading gets each output once at most.
   */
  private isOutputNew = false;
  private onOutput: (() => void) | null = null;
  private readonly gameEvents: GameEvent[] = [];

  constructor(startWorker: StartWorker) {
    this.link = new DrawingLink(startWorker, (output) => this.take(output));
  }

  get isReady(): boolean {
    return this.link.isReady;
  }

  get picturesUnderWay(): number {
    // One that has arrived is still to be painted.
    return this.link.picturesUnderWay + (this.isOutputNew ? 1 : 0);
  }

  readonly core: CoreFunctions = {
    kelvra_set_canvas: nothing,
    kelvra_init: () => {
      // Answers before the worker has proved that it works; a failure of the link comes up later,
      // when a picture is sent.
      this.link.start();
      this.isStarted = true;
      return 1;
    },
    kelvra_load_package: (file) => this.open(file),
    kelvra_build_chain: (width, height) => {
      if (!this.isStarted) return this.refuse('the engine is not initialized');
      if (!this.hasPackage) return this.refuse('no package is loaded');
      if (width < 1 || height < 1) return this.refuse('the frame size is empty');
      this.chain = { width, height };
      return 1;
    },
    kelvra_inference_load_model: () => this.refuse('this engine brings its own trackers'),
    kelvra_inference_ready: () => 1,
    kelvra_needs_matte: none,
    kelvra_needs_hair: none,
    kelvra_face_process_pixels: () => this.trackNext(),
    kelvra_render_frame: async (rgba, width, height) => {
      this.given = { rgba, width, height };
      // A refused picture brings no output, so waiting for one here could last forever.
      if (!this.send(performance.now() / 1000)) return 0;
      await new Promise<void>((resolve) => {
        this.onOutput = resolve;
      });
      return this.output ? 1 : 0;
    },
    kelvra_read_output: (out, width, height) => this.readOutput(out, { width, height }),
    kelvra_output_size: () => (this.chain ? packSize(this.chain) : 0),
    kelvra_gl_renderer: () => previewEngineName,
    kelvra_last_error: () => this.lastError,
    kelvra_shutdown: () => {
      this.stop();
    },
    kelvra_game_ready: () => (this.output?.hasGame ? 1 : 0),
    kelvra_game_tap: (x, y) => this.playGame('tap', x, y),
    kelvra_game_input: (name, x, y, value) => this.playGame('input', name, x, y, value),
    // The splice empties the list while it reads it, so no event is handed out twice.
    kelvra_game_drain_events: () => JSON.stringify(this.gameEvents.splice(0)),
    kelvra_game_pause: () => void this.playGame('pause'),
    kelvra_game_resume: () => void this.playGame('resume'),
    kelvra_game_restart: () => void this.playGame('restart'),
    ...this.beauty.core,
  };

  readonly gpuFrames: GpuFrameFunctions = {
    kelvra_upload_frame: (rgba, width, height) => {
      this.given = { rgba, width, height };
      return 1;
    },
    kelvra_face_process: () => this.trackNext(),
    kelvra_render_texture_frame: (_width, _height, seconds) => this.send(seconds),
    // Zero tells the caller that nothing new has arrived; otherwise it is the size to read with,
    // which may be smaller than the chain when the pace has lowered the scale.
    kelvra_read_output_begin: () => (this.isOutputNew && this.output ? packSize(this.output) : 0),
    kelvra_read_output_end: (out, width, height) => {
      if (!this.isOutputNew) return 0;
      this.isOutputNew = false;
      return this.readOutput(out, { width, height });
    },
    kelvra_set_mirror: (mirrored) => {
      this.isMirrored = mirrored !== 0;
    },
    kelvra_set_render_scale: (scale) => {
      this.scale = scale;
    },
    kelvra_present_attach: () => this.refuse('this engine presents into no window'),
    kelvra_present_resize: nothing,
    kelvra_present_detach: nothing,
    kelvra_present_set_fill_mode: nothing,
    kelvra_face_model_us: () => this.trackingMicroseconds,
    kelvra_face_model_us_at: (slot) => (slot === 2 ? this.trackingMicroseconds : 0),
    kelvra_face_submit_us: none,
    kelvra_face_tensor_us: none,
    kelvra_capture_draw_us: none,
    kelvra_capture_read_us: none,
    kelvra_render_pass_count: () => 1,
    kelvra_render_pass_kilopixels: () => this.kilopixels,
    kelvra_render_framebuffer_size: () => (this.output ? packSize(this.output) : 0),
    kelvra_render_pass_breakdown: () => {
      const { width: w, height: h } = this.output ?? { width: 0, height: 0 };
      const filter = { label: 'filter', count: 1, w, h, kilopixels: this.kilopixels };
      // Times of this computer say nothing about a phone's.
      return JSON.stringify({ passes: [filter], timed: false, reason: 'no-ext-fns' });
    },
  };

  readonly audio: OptionalFunctions<'audio'> = {
    kelvra_audio_ready: () => (this.hasPackage ? 1 : 0),
  };

  readonly reshapeAsset: OptionalFunctions<'reshapeAsset'> = {
    kelvra_beauty_set_reshape_2d_asset: (json) => {
      // Without any JSON the worker is sent null in place of an asset.
      this.link.post({ kind: 'reshape', asset: json ? JSON.parse(json) : null });
    },
  };

  readonly landmarks: OptionalFunctions<'landmarks'> = {
    kelvra_read_landmarks_2d: (out, count) => {
      const face = this.output?.landmarks ?? [];
      // Three numbers a point come in and two go out: 478 points hold 1434 numbers and give 956. A
      // smaller count cuts the list short, and without a face nothing is written.
      const written = Math.min((face.length / 3) * 2, count);
      // Even places take x and odd ones y, skipping the depth: place 5 belongs to point 2 and
      // reads number 2 * 3 + 1 = 7.
      for (let at = 0; at < written; at += 1) out[at] = face[(at >> 1) * 3 + (at & 1)]!;
      return written;
    },
  };

  /**
   * Afterwards the engine has to be initialized, given a package and given a chain again.
   * Mirroring, render scale and the learned pace are kept.
   */
  private stop(): void {
    this.isStarted = false;
    this.hasPackage = false;
    this.chain = null;
    this.output = null;
    this.given = null;
    this.gameEvents.length = 0;
    this.sounds.close();
    this.link.stop();
  }

  private async open(file: Blob): Promise<number> {
    this.gameEvents.length = 0;
    const opening = await this.link.open(file);
    // A refused file leaves the flags, the chain and the sounds of the package before it as they
    // were.
    if (opening.kind === 'refused') return this.refuse(opening.reason);
    this.hasPackage = true;
    this.isBeautySplit = false;
    // The chain belongs to the package before, so kelvra_build_chain has to be called again before
    // the next picture.
    this.chain = null;
    this.notDrawn = opening.notDrawn;
    this.broken = opening.broken;
    this.sounds.forget();
    return 1;
  }

  private playGame(...call: GameCall): number {
    // Goes by the newest output: until a picture with a game has come back, calls to the game are
    // dropped and answered with 0.
    if (!this.output?.hasGame) return 0;
    this.link.post({ kind: 'game', call });
    return 1;
  }

  private trackNext(): number {
    // Only marks the next picture for tracking. The answer tells whether the newest output had a
    // face, as the marked picture hasn't been sent yet.
    this.isTracked = true;
    return this.output?.landmarks ? 1 : 0;
  }

  /** The caller may overwrite the bytes afterwards. */
  private send(seconds: number): number {
    const { given, chain, link, isMirrored, isTracked } = this;
    // Checked first, so that the link's own reason is reported and not a missing chain or picture.
    if (link.failure) return this.refuse(link.failure);
    if (!chain || !given) return this.refuse(chain ? 'there is no picture' : 'no chain is built');
    const { rgba, width, height } = given;
    const bytes = width * height * 4;
    const pixels = link.takeBuffer(bytes);
    // Cut to the size of the picture, because set() throws when the source is longer than its
    // target. A frame of 640 by 480 takes 1,228,800 bytes.
    pixels.set(rgba.subarray(0, bytes));
    // The caller's scale and the measured pace multiply: 0.5 and 0.75 give 0.375. When the full
    // size is needed, the pace is left out.
    const scale = this.scale * (this.needsFullSize ? 1 : this.pace.scale);
    const isBeautySplit = this.isBeautySplit && !this.needsFullSize;
    link.send({ pixels, width, height, isMirrored, isTracked, isBeautySplit, scale, seconds });
    // The mark holds for one picture; tracking has to be asked for again before the next.
    this.isTracked = false;
    return 1;
  }

  private take(output: EngineOutput | null): void {
    if (output) {
      if (this.chain)
        this.pace.note(output.drawingMs, output.width / this.chain.width / this.scale);
      // The old pixels go back only once a newer output replaces them, since reads copy from the
      // kept output until then.
      if (this.output) this.link.giveBack(this.output.pixels);
      this.output = output;
      this.isOutputNew = true;
      // Events are added up, not replaced, as several outputs may arrive between two drains.
      this.gameEvents.push(...output.gameEvents);
      this.notDrawn = output.notDrawn;
      this.broken = output.broken;
      if (!isMirror()) this.sounds.follow(output.sounds);
    }
    // Also called when no output came, so that a waiting kelvra_render_frame is released.
    this.onOutput?.();
    this.onOutput = null;
  }

  private readOutput(out: Uint8Array, size: FrameSize): number {
    if (!this.output) return 0;
    copyPicture(this.output.pixels, this.output, out, size, false);
    return 1;
  }

  private get kilopixels(): number {
    return this.output ? Math.round((this.output.width * this.output.height) / 1000) : 0;
  }

  private get trackingMicroseconds(): number {
    // From milliseconds to whole microseconds: 12.3456 becomes 12346. Without an output it is 0.
    return Math.round((this.output?.trackingMs ?? 0) * 1000);
  }

  /**
   * Returns the 0 itself, so a call can record its reason and answer in one statement.
   */
  private refuse(reason: string): 0 {
    this.lastError = reason;
    return 0;
  }
}
