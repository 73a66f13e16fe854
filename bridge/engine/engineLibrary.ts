/** The engine library's C functions: the one table that they are bound, typed and stood in for by. */

interface CArguments {
  readonly int: number;
  readonly float: number;
  readonly double: number;
  readonly text: string;
  readonly bytes: Uint8Array;
  readonly floats: Float32Array;
  /** A native window's handle. */
  readonly window: bigint;
}

interface CResults {
  readonly void: undefined;
  readonly int: number;
  readonly text: string | null;
}

export interface CDeclaration<
  Result extends keyof CResults = keyof CResults,
  Arguments extends readonly (keyof CArguments)[] = readonly (keyof CArguments)[],
> {
  readonly result: Result;
  readonly takes: Arguments;
}

export type CType = keyof CArguments | keyof CResults;

const c = <Result extends keyof CResults, const Arguments extends readonly (keyof CArguments)[]>(
  result: Result,
  ...takes: Arguments
): CDeclaration<Result, Arguments> => ({ result, takes });

/** Without one of these the library is of no use. */
export const coreFunctions = {
  kelvra_set_canvas: c('void', 'text'),
  kelvra_init: c('int'),
  kelvra_load_package: c('int', 'bytes', 'int'),
  kelvra_build_chain: c('int', 'int', 'int'),
  kelvra_inference_load_model: c('int', 'int', 'bytes', 'int', 'int'),
  kelvra_inference_ready: c('int'),
  kelvra_needs_matte: c('int'),
  kelvra_needs_hair: c('int'),
  /** Takes the time in seconds. */
  kelvra_face_process_pixels: c('int', 'bytes', 'int', 'int', 'double'),
  kelvra_render_frame: c('int', 'bytes', 'int', 'int'),
  kelvra_read_output: c('int', 'bytes', 'int', 'int'),
  kelvra_output_size: c('int'),
  kelvra_gl_renderer: c('text'),
  kelvra_last_error: c('text'),
  kelvra_shutdown: c('void'),
  kelvra_game_ready: c('int'),
  kelvra_game_tap: c('int', 'float', 'float'),
  kelvra_game_input: c('int', 'text', 'float', 'float', 'float'),
  kelvra_game_drain_events: c('text'),
  kelvra_game_pause: c('void'),
  kelvra_game_resume: c('void'),
  kelvra_game_restart: c('void'),
  kelvra_beauty_set_reshape: c('void', 'int', 'float'),
  kelvra_beauty_set_skin_smoothing: c('void', 'float'),
  kelvra_beauty_set_skin_whitening: c('void', 'float'),
  kelvra_beauty_set_teeth_whitening: c('void', 'float'),
  kelvra_beauty_set_eye_color: c('void', 'float', 'float', 'float', 'float'),
  kelvra_makeup_apply: c('void', 'int', 'int', 'float', 'float', 'float', 'float'),
  kelvra_makeup_clear: c('void'),
  kelvra_beauty_clear: c('void'),
} as const;

/** What older libraries lack. A set is there as a whole or not at all. */
export const optionalSets = {
  audio: {
    missing: 'kelvra_audio_ready',
    functions: { kelvra_audio_ready: c('int') },
  },
  reshapeAsset: {
    missing: 'the 2D reshape asset API',
    functions: { kelvra_beauty_set_reshape_2d_asset: c('void', 'text') },
  },
  beautyExtensions: {
    missing: 'contour/foundation/freckles/sharpening controls',
    functions: {
      kelvra_beauty_set_contour_highlighter: c('void', 'float'),
      kelvra_beauty_set_contour_highlighter2: c('void', 'float', 'float'),
      kelvra_beauty_set_dark_circle_corrector: c('void', 'float'),
      kelvra_beauty_set_foundation: c('void', 'float', 'float', 'float', 'float'),
      kelvra_beauty_set_freckles: c('void', 'float'),
      kelvra_beauty_set_sharpening: c('void', 'float'),
    },
  },
  reshapeWarp: {
    missing: 'the reshape warp switch',
    functions: { kelvra_beauty_set_reshape_engine: c('void', 'int') },
  },
  reshapeDebug: {
    missing: 'the reshape landmark-debug overlay',
    functions: { kelvra_beauty_set_reshape_debug: c('void', 'int') },
  },
  landmarks: {
    missing: 'the 2D landmark readback',
    functions: { kelvra_read_landmarks_2d: c('int', 'floats', 'int') },
  },
  reflection: {
    missing: 'reflection live controls',
    functions: {
      kelvra_reflection_set_env: c('void', 'text'),
      kelvra_reflection_set_layer: c('void', 'int', 'int'),
      kelvra_reflection_set_strength: c('void', 'float'),
      kelvra_reflection_import_hdr: c('int', 'text', 'text'),
      kelvra_reflection_baked_env_size: c('int', 'int'),
      kelvra_reflection_read_baked_env: c('int', 'int', 'bytes', 'int'),
    },
  },
  gpuFrames: {
    missing: 'the GPU frame path; using the CPU route',
    functions: {
      kelvra_upload_frame: c('int', 'bytes', 'int', 'int'),
      kelvra_render_texture_frame: c('int', 'int', 'int', 'double'),
      kelvra_face_process: c('int', 'int', 'int', 'double'),
      kelvra_read_output_begin: c('int'),
      kelvra_read_output_end: c('int', 'bytes', 'int', 'int'),
      kelvra_set_mirror: c('void', 'int'),
      kelvra_set_render_scale: c('void', 'float'),
      kelvra_present_attach: c('int', 'window', 'int', 'int'),
      kelvra_present_resize: c('void', 'int', 'int'),
      kelvra_present_detach: c('void'),
      kelvra_present_set_fill_mode: c('void', 'int'),
      kelvra_face_model_us: c('int'),
      kelvra_face_model_us_at: c('int', 'int'),
      kelvra_face_submit_us: c('int'),
      kelvra_face_tensor_us: c('int'),
      kelvra_capture_draw_us: c('int'),
      kelvra_capture_read_us: c('int'),
      kelvra_render_pass_count: c('int'),
      kelvra_render_pass_kilopixels: c('int'),
      kelvra_render_framebuffer_size: c('int'),
      kelvra_render_pass_breakdown: c('text'),
    },
  },
} as const;

export type CFunctions<Table> = {
  readonly [Name in keyof Table]: Table[Name] extends CDeclaration<infer Result, infer Arguments>
    ? (
        ...args: { -readonly [At in keyof Arguments]: CArguments[Arguments[At]] }
      ) => CResults[Result]
    : never;
};

type Core = CFunctions<typeof coreFunctions>;
type OptionalSets = typeof optionalSets;

/** The library answers at once; an engine that draws in the background takes its time. */
export interface CoreFunctions extends Omit<Core, 'kelvra_load_package' | 'kelvra_render_frame'> {
  kelvra_load_package(file: Blob): Promise<number>;
  kelvra_render_frame(rgba: Uint8Array, width: number, height: number): number | Promise<number>;
}

export type OptionalFunctions<Name extends keyof OptionalSets> = CFunctions<
  OptionalSets[Name]['functions']
>;
export type GpuFrameFunctions = OptionalFunctions<'gpuFrames'>;

/** An engine that draws in the background: pictures come out of it some frames after they went in. */
export interface BackgroundEngine {
  /** False while it has as many pictures as it can use. */
  readonly isReady: boolean;
  readonly picturesUnderWay: number;
  /** The layers and effects of the open filter that it leaves out, by name. */
  readonly notDrawn: readonly string[];
  /** Those among them whose shader or script fails. */
  readonly broken: readonly string[];
  /** Set while every picture counts: else a slow computer is given smaller ones. */
  needsFullSize: boolean;
  /** Set while beauty is drawn on the left half only; a recording shows it whole. */
  isBeautySplit: boolean;
}

export type EngineLibrary = {
  readonly core: CoreFunctions;
  /** Only for the engine that comes with the program. It needs no model files. */
  readonly background?: BackgroundEngine;
} & {
  readonly [Name in keyof OptionalSets]: OptionalFunctions<Name> | null;
};

export interface FrameSize {
  readonly width: number;
  readonly height: number;
}

/** The engine packs a size into one integer, width in the high half; 0 or less means none. */
export function unpackSize(packed: number): FrameSize {
  return packed > 0 ? { width: packed >> 16, height: packed & 0xffff } : { width: 0, height: 0 };
}

export const packSize = ({ width, height }: FrameSize) => (width << 16) | height;
