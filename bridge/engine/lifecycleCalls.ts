/*
 * Takes the engine from a loaded library to rendered frames, keeping its progress in flags on the
 * shared session. The order is `init`, `loadPackage`, `buildChain`, then `renderFrame`:
 * `initialized` gates packages and models, and `chainReady` gates frames. Loading another package
 * clears `chainReady`, so the chain has to be built again, and `shutdown` clears both flags. Calls
 * that break the order get a failure result instead of reaching the engine.
 */
import { messageOf } from '../../base/messageOf';
import { unpackSize } from './engineLibrary';
import type { EngineSession } from './engineSession';
import type { EngineFaceFrame, KelvraNative, RenderFrameResult } from './kelvraNative';
import { failure } from './results';

type LifecycleCalls = Pick<
  KelvraNative,
  | 'available'
  | 'init'
  | 'loadPackage'
  | 'buildChain'
  | 'loadModel'
  | 'requirements'
  | 'renderFrame'
  | 'notDrawn'
  | 'broken'
  | 'shutdown'
>;

/** From the loaded library to a filter that can be drawn, and back. */
export function lifecycleCalls(session: EngineSession, onChainBuilt: () => void): LifecycleCalls {
  return {
    async available() {
      return session.engine
        ? { available: true }
        : { available: false, reason: session.absence.error };
    },

    init: async () =>
      session.attempt(({ core, background }) => {
        const { glRenderer } = session;
        // Spread into both successful results, so the key is missing, not false, for an engine
        // without a background part.
        const kind = background ? { isPreviewEngine: true } : {};
        // A repeated call leaves the engine alone and answers with the renderer name kept from the
        // first one.
        if (session.initialized) return { ok: true, glRenderer, alreadyInitialized: true, ...kind };
        core.kelvra_set_canvas('#offscreen');
        if (!core.kelvra_init()) return session.callFailure('init');
        session.initialized = true;
        session.glRenderer = core.kelvra_gl_renderer() ?? '';
        return { ok: true, glRenderer: session.glRenderer, ...kind };
      }),

    async loadPackage(file) {
      const { engine } = session;
      if (!engine) return session.absence;
      if (!session.initialized) return failure('engine not initialized');
      // Stays set across the await below, during which other calls can run. The `finally` clears
      // it on success, refusal and throw alike.
      session.engineBusy = true;
      try {
        const isLoaded = await engine.core.kelvra_load_package(file);
        if (!isLoaded) return session.callFailure('load_package');
        // The chain belonged to the previous package. Until `buildChain` succeeds again,
        // `renderFrame` refuses to draw.
        session.chainReady = false;
        return { ok: true };
      } catch (error) {
        return failure(messageOf(error));
      } finally {
        session.engineBusy = false;
      }
    },

    buildChain: async (width, height) =>
      session.attempt(({ core }) => {
        session.engineBusy = true;
        try {
          const isBuilt = core.kelvra_build_chain(Math.trunc(width), Math.trunc(height));
          if (!isBuilt) return session.callFailure('build_chain');
        } finally {
          session.engineBusy = false;
        }
        // Set before the callback runs, so that `onChainBuilt` already finds a session that is
        // ready to draw.
        session.chainReady = true;
        onChainBuilt();
        // The size is asked of the engine after the build, because it may differ from the
        // requested one.
        const size = unpackSize(core.kelvra_output_size());
        return { ok: true, outW: size.width, outH: size.height };
      }),

    loadModel: async (slot, bytes, threads) =>
      session.attempt(({ core }) => {
        if (!session.initialized) return failure('engine not initialized');
        // A thread count that truncates to 0 or is not a number becomes 1: 0.5 gives 1, and 4.9
        // gives 4.
        const [model, count] = [Math.trunc(slot), Math.trunc(threads) || 1];
        if (!core.kelvra_inference_load_model(model, bytes, bytes.length, count)) {
          return session.callFailure(`load_model ${model}`);
        }
        // Loading one model and being ready are separate answers: `ok` can be true while `ready`
        // is still false.
        return { ok: true, ready: core.kelvra_inference_ready() === 1 };
      }),

    async requirements() {
      const { engine } = session;
      if (!engine) return { matte: false, hair: false };
      try {
        return {
          matte: engine.core.kelvra_needs_matte() === 1,
          hair: engine.core.kelvra_needs_hair() === 1,
        };
      } catch (error) {
        // The result has no place for an error, so a failed query is logged and reads as needing
        // neither model.
        console.warn('[native-engine] could not query model requirements:', error);
        return { matte: false, hair: false };
      }
    },

    renderFrame: async (rgba, width, height, face) =>
      renderFrame(session, rgba, width, height, face),

    notDrawn: async () => session.engine?.background?.notDrawn ?? [],
    broken: async () => session.engine?.background?.broken ?? [],

    async shutdown() {
      try {
        // A throw is only logged, and the flags below are cleared regardless, so a later `init`
        // starts the engine afresh instead of reporting it as already initialized.
        if (session.initialized) session.engine?.core.kelvra_shutdown();
      } catch (error) {
        console.warn('[native-engine] shutdown:', error);
      }
      session.initialized = false;
      session.chainReady = false;
      return { ok: true };
    },
  };
}

/**
 * Renders one frame from bytes and returns the pixels in a new buffer that the caller can keep.
 * Both pictures are checked before the engine sees either, then come tracking, rendering and
 * reading back, each timed on its own.
 */
async function renderFrame(
  session: EngineSession,
  rgba: Uint8Array,
  givenWidth: number,
  givenHeight: number,
  face: EngineFaceFrame | undefined,
): Promise<RenderFrameResult> {
  const { engine } = session;
  if (!engine) return session.absence;
  if (!session.chainReady) return failure('chain not built');
  const { core } = engine;
  try {
    const [width, height] = [Math.trunc(givenWidth), Math.trunc(givenHeight)];
    // The engine reads as many bytes as the size says, wherever they end.
    if (!holdsFrame(rgba, width, height)) return failure('the frame is smaller than its size says');
    if (face?.buf && !holdsFrame(face.buf, face.w, face.h)) {
      return failure('the face frame is smaller than its size says');
    }

    const start = performance.now();
    if (face?.buf) {
      // A throw from tracking is only logged; the frame is rendered all the same.
      try {
        core.kelvra_face_process_pixels(face.buf, Math.trunc(face.w), Math.trunc(face.h), face.ts);
      } catch (error) {
        console.warn('[native-engine] face_process_pixels threw:', error);
      }
    }
    const inferred = performance.now();
    // The output size is asked for only after this await, once the render has finished.
    if (!(await core.kelvra_render_frame(rgba, width, height)))
      return session.callFailure('render_frame');
    const rendered = performance.now();

    const { width: ow, height: oh } = unpackSize(core.kelvra_output_size());
    if (ow <= 0 || oh <= 0) return failure('no output framebuffer');
    const buf = new Uint8Array(ow * oh * 4);
    // The clock starts after the buffer is allocated, so `read` covers the engine's copying alone.
    const readStart = performance.now();
    if (!core.kelvra_read_output(buf, ow, oh)) return session.callFailure('read_output');
    const read = performance.now() - readStart;

    if (!session.firstFrameLogged) {
      session.firstFrameLogged = true;
      console.info(
        `[native-engine] first frame composited ${ow}x${oh} — in-renderer ANGLE render, no IPC`,
      );
    }
    // Without a face frame the two clock readings still differ slightly, so 0 is given instead of
    // that noise.
    const infer = face?.buf ? inferred - start : 0;
    return { ok: true, buf, ow, oh, t: { infer, render: rendered - inferred, read } };
  } catch (error) {
    return failure(messageOf(error));
  }
}

function holdsFrame(bytes: Uint8Array, width: number, height: number): boolean {
  // Four bytes per pixel: 640 by 480 needs at least 1,228,800 bytes, and a longer buffer passes
  // too. A size of NaN fails the comparison with 0.
  return width > 0 && height > 0 && bytes.length >= Math.trunc(width) * Math.trunc(height) * 4;
}
