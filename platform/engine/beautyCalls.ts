/*
 * Turns the library's beauty functions into small op records and hands them to `send` in batches.
 * The three groups of functions share one waiting list, so a batch keeps the order of the calls
 * across them. The first op on an empty list books a microtask, so `send` runs after the calling
 * code has finished, and a function returns before its op has gone out.
 */
import type { CoreFunctions, OptionalFunctions } from '../../bridge/engine/engineLibrary';
import type { BeautyOp } from '../../bridge/engine/kelvraNative';

type BeautyCore = Pick<
  CoreFunctions,
  Extract<keyof CoreFunctions, `kelvra_beauty_${string}` | `kelvra_makeup_${string}`>
>;

interface BeautyCalls {
  readonly core: BeautyCore;
  readonly extensions: OptionalFunctions<'beautyExtensions'>;
  readonly reshapeWarp: OptionalFunctions<'reshapeWarp'>;
}

/** The library's single calls, brought together again: a slider makes sixty of them at once. */
export function beautyCalls(send: (ops: readonly BeautyOp[]) => void): BeautyCalls {
  let waiting: BeautyOp[] = [];
  const tell = (op: BeautyOp): undefined => {
    if (waiting.length === 0) {
      queueMicrotask(() => {
        send(waiting);
        waiting = [];
      });
    }
    waiting.push(op);
  };
  return {
    core: {
      kelvra_beauty_set_reshape: (id, v) => tell({ t: 'reshape', id, v }),
      kelvra_beauty_set_skin_smoothing: (v) => tell({ t: 'skin_smoothing', v }),
      kelvra_beauty_set_skin_whitening: (v) => tell({ t: 'skin_whitening', v }),
      kelvra_beauty_set_teeth_whitening: (v) => tell({ t: 'teeth', v }),
      kelvra_beauty_set_eye_color: (r, g, b, i) => tell({ t: 'eye', r, g, b, i }),
      kelvra_makeup_apply: (layer, style, r, g, b, i) =>
        tell({ t: 'makeup', layer, style, r, g, b, i }),
      kelvra_makeup_clear: () => {
        // A `clear` op would also drop skin levels and reshapes, so the five layers are each set
        // to intensity 0 instead.
        for (const layer of [0, 1, 2, 3, 4]) {
          tell({ t: 'makeup', layer, style: 0, r: 0, g: 0, b: 0, i: 0 });
        }
      },
      kelvra_beauty_clear: () => tell({ t: 'clear' }),
    },
    extensions: {
      // Without `hi`, BeautyLook takes `v` for the highlights too: 0.4 gives shadows and lights of
      // 0.4 each.
      kelvra_beauty_set_contour_highlighter: (v) => tell({ t: 'contour', v }),
      // Here (0.4, 0) keeps the lights at 0, because only a missing `hi` falls back to `v`.
      kelvra_beauty_set_contour_highlighter2: (v, hi) => tell({ t: 'contour', v, hi }),
      kelvra_beauty_set_dark_circle_corrector: (v) => tell({ t: 'dark_circle', v }),
      kelvra_beauty_set_foundation: (v, r, g, b) => tell({ t: 'foundation', v, r, g, b }),
      kelvra_beauty_set_freckles: (v) => tell({ t: 'freckles', v }),
      kelvra_beauty_set_sharpening: (v) => tell({ t: 'sharpening', v }),
    },
    reshapeWarp: {
      kelvra_beauty_set_reshape_engine: (v) => tell({ t: 'reshape_engine', v }),
    },
  };
}
