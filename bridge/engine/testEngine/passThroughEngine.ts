/*
 * Imitates the native engine in plain memory: it checks a package, accepts a chain size, keeps the
 * last picture and copies it out when read. Both function tables work on one shared instance, so a
 * picture handed in through either can be read through both. A chain needs an initialised engine
 * and a loaded package, and a picture needs a chain. Refused calls return 0 and leave their reason
 * for `kelvra_last_error`.
 */
import { messageOf } from '../../../base/messageOf';
import { PackageReader, validateManifest } from '../../../document/package/kelvraCodec';
import { copyPicture } from '../../../platform/engine/copyPicture';
import {
  type CoreFunctions,
  type EngineLibrary,
  type FrameSize,
  type GpuFrameFunctions,
  packSize,
} from '../engineLibrary';

export const passThroughName = 'Pass-through engine for tests';

const nothing = () => undefined;
const none = () => 0;

/**
 * For tests of the bridge. Packages are opened and checked, pictures pass through as they are, and it
 * lacks whatever an older library may lack.
 */
export function createPassThroughEngine(): EngineLibrary {
  // Each call makes its own instance, so engines share no package, picture or error.
  const engine = new PassThroughEngine();
  return {
    core: engine.core,
    gpuFrames: engine.gpuFrames,
    audio: null,
    reshapeAsset: null,
    beautyExtensions: null,
    reshapeWarp: null,
    reshapeDebug: null,
    landmarks: null,
    reflection: null,
  };
}

class PassThroughEngine {
  private isRunning = false;
  private hasPackage = false;
  private lastError = '';
  private chain: FrameSize | null = null;
  /**
   * A reference to the caller's bytes, not a copy; null until a picture is taken and again after
   * shutdown.
   */
  private picture: Uint8Array | null = null;
  private pictureSize: FrameSize = { width: 0, height: 0 };
  private isMirrored = false;
  private scale = 1;

  readonly core: CoreFunctions = {
    kelvra_set_canvas: nothing,
    kelvra_init: () => {
      this.isRunning = true;
      return 1;
    },
    kelvra_load_package: (file) => this.loadPackage(file),
    kelvra_build_chain: (width, height) => {
      // Checked in the order of the setup steps, so the reason names the earliest one that is
      // missing.
      if (!this.isRunning) return this.refuse('the engine is not initialized');
      if (!this.hasPackage) return this.refuse('no package is loaded');
      if (width < 1 || height < 1) return this.refuse('the frame size is empty');
      this.chain = { width, height };
      return 1;
    },
    kelvra_inference_load_model: () => this.refuse('this engine runs no models'),
    kelvra_inference_ready: none,
    kelvra_needs_matte: none,
    kelvra_needs_hair: none,
    kelvra_face_process_pixels: none,
    kelvra_render_frame: (rgba, width, height) => this.takePicture(rgba, { width, height }),
    kelvra_read_output: (out, width, height) => {
      if (!this.picture) return 0;
      // Never mirrored on this path, whatever `kelvra_set_mirror` was given; only
      // `kelvra_read_output_end` applies that setting.
      copyPicture(this.picture, this.pictureSize, out, { width, height }, false);
      return 1;
    },
    // Follows the chain's size, whereas `kelvra_read_output_begin` packs the picture's size after
    // scaling. Both give 0 while they have nothing to measure.
    kelvra_output_size: () => (this.chain ? packSize(this.chain) : 0),
    kelvra_gl_renderer: () => passThroughName,
    kelvra_last_error: () => this.lastError,
    kelvra_shutdown: () => {
      this.isRunning = false;
      this.hasPackage = false;
      this.chain = null;
      this.picture = null;
    },
    kelvra_game_ready: none,
    kelvra_game_tap: none,
    kelvra_game_input: none,
    kelvra_game_drain_events: () => null,
    kelvra_game_pause: nothing,
    kelvra_game_resume: nothing,
    kelvra_game_restart: nothing,
    kelvra_beauty_set_reshape: nothing,
    kelvra_beauty_set_skin_smoothing: nothing,
    kelvra_beauty_set_skin_whitening: nothing,
    kelvra_beauty_set_teeth_whitening: nothing,
    kelvra_beauty_set_eye_color: nothing,
    kelvra_makeup_apply: nothing,
    kelvra_makeup_clear: nothing,
    kelvra_beauty_clear: nothing,
  };

  readonly gpuFrames: GpuFrameFunctions = {
    kelvra_upload_frame: (rgba, width, height) => this.takePicture(rgba, { width, height }),
    // Nothing is rendered: the call only confirms that an upload came before it.
    kelvra_render_texture_frame: () => (this.picture ? 1 : this.refuse('there is no picture')),
    kelvra_face_process: none,
    kelvra_read_output_begin: () => (this.picture ? packSize(this.outputSize) : 0),
    kelvra_read_output_end: (out, width, height) => {
      if (!this.picture) return 0;
      // Copies from the stored picture at its full size; the render scale only affects the sizes
      // reported, and the caller's width and height describe the output.
      copyPicture(this.picture, this.pictureSize, out, { width, height }, this.isMirrored);
      return 1;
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
    kelvra_face_model_us: none,
    kelvra_face_model_us_at: none,
    kelvra_face_submit_us: none,
    kelvra_face_tensor_us: none,
    kelvra_capture_draw_us: none,
    kelvra_capture_read_us: none,
    kelvra_render_pass_count: () => 1,
    kelvra_render_pass_kilopixels: () => this.kilopixels,
    kelvra_render_framebuffer_size: () => packSize(this.outputSize),
    kelvra_render_pass_breakdown: () => {
      const { width: w, height: h } = this.outputSize;
      const copy = { label: 'copy', count: 1, w, h, kilopixels: this.kilopixels };
      // No GPU takes part.
      return JSON.stringify({ passes: [copy], timed: false, reason: 'no-ext-fns' });
    },
  };

  /**
   * A 1280x720 picture at scale 0.5 gives 640x360, which `kilopixels` rounds from 230.4 to 230.
   * Each side is at least 1, so before the first picture the size is 1x1 and the kilopixels are 0.
   */
  private get outputSize(): FrameSize {
    const { width, height } = this.pictureSize;
    return {
      width: Math.max(1, Math.round(width * this.scale)),
      height: Math.max(1, Math.round(height * this.scale)),
    };
  }

  private get kilopixels(): number {
    return Math.round((this.outputSize.width * this.outputSize.height) / 1000);
  }

  private async loadPackage(file: Blob): Promise<number> {
    try {
      const { manifest } = await new PackageReader().next(file);
      const { valid, errors } = validateManifest(manifest);
      if (!valid) return this.refuse(errors.join('; '));
      // Reached only by a valid manifest, so a refused package leaves the former package and chain
      // in use. A successful load drops the chain, and pictures are refused until
      // `kelvra_build_chain` is called again.
      this.hasPackage = true;
      this.chain = null;
      return 1;
    } catch (error) {
      // An unreadable package becomes an ordinary refusal, so the promise yields 0 instead of
      // rejecting.
      return this.refuse(messageOf(error));
    }
  }

  /** The caller leaves the bytes alone until the frame has been read. */
  private takePicture(rgba: Uint8Array, size: FrameSize): number {
    if (!this.chain) return this.refuse('no chain is built');
    this.picture = rgba;
    this.pictureSize = size;
    return 1;
  }

  /**
   * Returning the 0 lets callers record the reason and fail in one expression. Later successes do
   * not clear the reason.
   */
  private refuse(reason: string): 0 {
    this.lastError = reason;
    return 0;
  }
}
