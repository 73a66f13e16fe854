/*
 * Applies beauty, reshape and reflection settings to the running engine, and reads landmarks and
 * baked environments back from it. Each call goes through the session's `attempt` or
 * `attemptOnChain`, then checks for the optional function set it needs. Lists of operations are
 * dispatched by their tag `t`, in the order given, and tags without a handler are ignored. Numbers
 * that the engine takes as ids, modes or layers are truncated first.
 */
import type { CFunctions, EngineLibrary, optionalSets } from './engineLibrary';
import type { EngineSession } from './engineSession';
import type {
  BakedEnvironment,
  BeautyOp,
  EngineLacksOperation,
  EngineResult,
  KelvraNative,
  ReflectionOp,
} from './kelvraNative';
import { failure } from './results';

type LiveControls = Pick<
  KelvraNative,
  | 'applyBeauty'
  | 'splitBeauty'
  | 'applyReshape2dAsset'
  | 'setReshapeDebug'
  | 'readLandmarks'
  | 'applyReflection'
  | 'importHdr'
  | 'reflectionAvailable'
>;

/**
 * Derived from the table of optional functions, so a change there shows up as a type error in the
 * helpers below.
 */
type ReflectionFunctions = CFunctions<(typeof optionalSets)['reflection']['functions']>;

/** 478 points of two coordinates each. */
const landmarkFloats = 956;

const unavailable: EngineLacksOperation = { ok: false, unavailable: true };

/** Changes what the engine draws without rebuilding the filter. */
export function liveControls(session: EngineSession): LiveControls {
  return {
    applyBeauty: async (ops) =>
      session.attemptOnChain((engine) => {
        // Order matters: a `clear` at the head of the list resets before the new values arrive,
        // while one at the end wipes them. Empty entries are skipped. A throw stops the loop
        // without undoing the operations already applied.
        for (const op of ops ?? []) if (op) applyBeautyOp(engine, op);
        return { ok: true };
      }),

    splitBeauty: async (isSplit) =>
      session.attempt(({ background }) => {
        // Checked before the chain is considered, so callers can tell an engine that lacks the
        // operation from a call that failed.
        if (!background) return unavailable;
        background.isBeautySplit = isSplit;
        return { ok: true };
      }),

    applyReshape2dAsset: async (json) =>
      session.attempt(({ reshapeAsset }) => {
        if (!reshapeAsset) return unavailable;
        if (!session.chainReady) return failure('chain not built');
        reshapeAsset.kelvra_beauty_set_reshape_2d_asset(json ?? '');
        return { ok: true };
      }),

    setReshapeDebug: async (mode) =>
      session.attempt(({ reshapeDebug }) => {
        if (!reshapeDebug) return unavailable;
        if (!session.chainReady) return failure('chain not built');
        reshapeDebug.kelvra_beauty_set_reshape_debug(Math.trunc(mode));
        return { ok: true };
      }),

    readLandmarks: async () =>
      session.attempt(({ landmarks }) => {
        if (!landmarks) return unavailable;
        const floats = new Float32Array(landmarkFloats);
        const written = landmarks.kelvra_read_landmarks_2d(floats, landmarkFloats);
        // The reported count is capped at the buffer's length, so neither `count` nor `data` can
        // claim more than was allocated.
        const used = Math.min(Math.trunc(written), landmarkFloats);
        // Written as a negation so that NaN, like 0 and negative counts, means no face.
        if (!(used > 0)) return { ok: true, count: 0 };
        // Two floats make a point: 956 floats give a count of 478. `slice` copies just the filled
        // part.
        return { ok: true, count: used >> 1, data: floats.slice(0, used) };
      }),

    applyReflection: async (ops) =>
      session.attempt(({ reflection }) => {
        // A plain failure with a text, since this call's result type has no `unavailable` variant.
        if (!reflection) return failure('engine predates reflection live controls');
        if (!session.chainReady) return failure('chain not built');
        for (const op of ops ?? []) if (op) applyReflectionOp(reflection, op);
        return { ok: true };
      }),

    importHdr: async (path, name) =>
      session.attempt((engine) => importHdr(engine, String(path), String(name))),

    reflectionAvailable: async () => Boolean(session.engine?.reflection),
  };
}

/**
 * Maps each tag to a function that takes just that tag's operation. A tag added to `BeautyOp`
 * without an entry in the table below fails to compile.
 */
type BeautyCalls = {
  readonly [Tag in BeautyOp['t']]: (
    engine: EngineLibrary,
    op: Extract<BeautyOp, { readonly t: Tag }>,
  ) => void;
};

/** What an older engine lacks is passed over in silence. */
const beautyCalls: BeautyCalls = {
  skin_smoothing: ({ core }, { v }) => core.kelvra_beauty_set_skin_smoothing(v),
  skin_whitening: ({ core }, { v }) => core.kelvra_beauty_set_skin_whitening(v),
  teeth: ({ core }, { v }) => core.kelvra_beauty_set_teeth_whitening(v),
  reshape: ({ core }, { id, v }) => core.kelvra_beauty_set_reshape(Math.trunc(id), v),
  reshape_engine: ({ reshapeWarp }, { v }) =>
    reshapeWarp?.kelvra_beauty_set_reshape_engine(Math.trunc(v)),
  eye: ({ core }, { r, g, b, i }) => core.kelvra_beauty_set_eye_color(r, g, b, i),
  // The test is on the type, not on truthiness, so a highlight of 0 still goes to the two-value
  // function. Leaving `hi` out selects the older single-value one.
  contour: ({ beautyExtensions }, { v, hi }) =>
    typeof hi === 'number'
      ? beautyExtensions?.kelvra_beauty_set_contour_highlighter2(v, hi)
      : beautyExtensions?.kelvra_beauty_set_contour_highlighter(v),
  dark_circle: ({ beautyExtensions }, { v }) =>
    beautyExtensions?.kelvra_beauty_set_dark_circle_corrector(v),
  foundation: ({ beautyExtensions }, { v, r, g, b }) =>
    beautyExtensions?.kelvra_beauty_set_foundation(v, r, g, b),
  freckles: ({ beautyExtensions }, { v }) => beautyExtensions?.kelvra_beauty_set_freckles(v),
  sharpening: ({ beautyExtensions }, { v }) => beautyExtensions?.kelvra_beauty_set_sharpening(v),
  makeup: ({ core }, { layer, style, r, g, b, i }) =>
    core.kelvra_makeup_apply(Math.trunc(layer), Math.trunc(style), r, g, b, i),
  clear: ({ core }) => core.kelvra_beauty_clear(),
};

function applyBeautyOp(engine: EngineLibrary, op: BeautyOp): void {
  // `hasOwn` keeps unknown tags out, including inherited names such as `toString`, which a plain
  // lookup would find. The cast is needed because TypeScript can't tie the looked-up function to
  // the type of `op`.
  if (Object.hasOwn(beautyCalls, op.t)) beautyCalls[op.t](engine, op as never);
}

function applyReflectionOp(reflection: ReflectionFunctions, op: ReflectionOp): void {
  // The values are converted here because operations come from the page, where the types are not
  // enforced at run time.
  if (op.t === 'env') reflection.kelvra_reflection_set_env(String(op.name ?? ''));
  else if (op.t === 'layer') {
    reflection.kelvra_reflection_set_layer(Math.trunc(op.layer), Math.trunc(op.state));
  } else if (op.t === 'strength') reflection.kelvra_reflection_set_strength(Number(op.v));
}

function importHdr(
  { core, reflection }: EngineLibrary,
  path: string,
  name: string,
): EngineResult<BakedEnvironment> {
  if (!reflection) return failure('engine predates HDR import');
  // Only 1 counts as success. The engine's own message is preferred, with a fixed text when it is
  // empty or can't be fetched.
  if (reflection.kelvra_reflection_import_hdr(path, name) !== 1) {
    return failure(lastErrorOf(core) || 'bake failed');
  }
  // Kind 0 is the diffuse map and kind 1 the specular one. A throw while reading either gives up
  // the whole import, so a result never holds just one map.
  const [diffuse, specular] = [readBaked(reflection, 0), readBaked(reflection, 1)];
  return { ok: true, name, diffuse, specular };
}

function readBaked(reflection: ReflectionFunctions, kind: number): Uint8Array {
  const size = reflection.kelvra_reflection_baked_env_size(kind);
  if (size <= 0) throw new Error('baked environment is empty');
  const bytes = new Uint8Array(size);
  // The engine must report exactly the size it announced; a shorter copy would leave zeros at the
  // end of the map.
  if (reflection.kelvra_reflection_read_baked_env(kind, bytes, size) !== size) {
    throw new Error('could not copy baked environment');
  }
  return bytes;
}

/**
 * Asking for the message can itself throw. Null then lets the caller fall back to its own text, so
 * the result still says that the bake failed.
 */
function lastErrorOf(core: EngineLibrary['core']): string | null {
  try {
    return core.kelvra_last_error();
  } catch {
    return null;
  }
}
