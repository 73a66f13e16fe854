/*
 * Keeps the current beauty settings as a set of values that the drawing code can ask for.
 * `startWith` turns the filter's manifest into the same ops that arrive live, so both go through
 * `apply` and a later op replaces what an earlier one set. BeautyStage then reads levels, makeup,
 * reshapes and the brushed warp, and uses `isBare` to skip painting the skin.
 */
import type { BeautyOp } from '../../../../bridge/engine/kelvraNative';
import type { FilterManifest } from '../../../../document/filterManifest';
import { applyBeautyEnabledFlag, beautyFromManifest } from '../../../../face/beauty/beautySettings';
import { nativeBeautyOps } from '../../../../face/beauty/nativeBeautyOps';
import { reshapeParameters } from '../../../../face/beauty/reshapeParameters';
import {
  emptyReshape2dAsset,
  isReshape2dNeutral,
  parseReshape2dAsset,
  reshape2dMetadataKey,
} from '../../../../face/reshape/reshape2dAsset';

type Colour = readonly [number, number, number];

export interface MakeupLook {
  readonly style: number;
  readonly colour: Colour;
  readonly intensity: number;
}

type SkinLevel =
  | 'skin_smoothing'
  | 'skin_whitening'
  | 'teeth'
  | 'dark_circle'
  | 'freckles'
  | 'sharpening'
  | 'contour';

/**
 * Op names that `apply` stores as a plain level; a name found neither here nor in a case of the
 * switch is ignored.
 */
const skinLevels: ReadonlySet<string> = new Set<SkinLevel>([
  'skin_smoothing',
  'skin_whitening',
  'teeth',
  'dark_circle',
  'freckles',
  'sharpening',
  'contour',
]);

/**
 * Shared by everything that is not set, so a look is replaced as a whole and never changed in
 * place.
 */
const none: MakeupLook = { style: 0, colour: [0, 0, 0], intensity: 0 };

/** The beauty settings as the engine has been told them: first by the filter, then live. */
export class BeautyLook {
  private readonly skin = new Map<string, number>();
  private readonly makeups = new Map<number, MakeupLook>();
  private readonly reshapeValues = new Map<number, number>();
  /**
   * Stays as it is on `clear`, like the brushed warp; only a `reshape_engine` op sets it.
   */
  private isClassicWarp = false;
  highlight = 0;
  foundation = none;
  lenses = none;
  /** The warp that the author brushed on. */
  brushed = emptyReshape2dAsset();

  startWith(manifest: FilterManifest): void {
    this.brushed = parseReshape2dAsset(manifest.metadata?.[reshape2dMetadataKey]);
    const settings = beautyFromManifest(manifest.metadata?.beauty);
    for (const op of nativeBeautyOps(applyBeautyEnabledFlag(settings, manifest))) this.apply(op);
  }

  apply(op: BeautyOp): void {
    switch (op.t) {
      case 'clear':
        this.clear();
        break;
      case 'reshape':
        // Zero is removed instead of stored, because `isPlain` takes an empty map to mean that
        // nothing is reshaped.
        if (op.v === 0) this.reshapeValues.delete(op.id);
        else this.reshapeValues.set(op.id, op.v);
        break;
      case 'reshape_engine':
        this.isClassicWarp = op.v === 1;
        break;
      case 'makeup':
        this.makeups.set(op.layer, { style: op.style, colour: colourOf(op), intensity: op.i });
        break;
      case 'eye':
        this.lenses = { style: 0, colour: colourOf(op), intensity: op.i };
        break;
      case 'foundation':
        // The coverage is kept as the intensity, so that foundation has the same shape as makeup
        // and can be tested and painted like it.
        this.foundation = { style: 0, colour: colourOf(op), intensity: op.v };
        break;
      case 'contour':
        this.skin.set(op.t, op.v);
        // `??` lets a given 0 stand: { v: 0.4, hi: 0 } has shadows without highlights, while { v:
        // 0.4 } uses 0.4 for both.
        this.highlight = op.hi ?? op.v;
        break;
      default:
        if (skinLevels.has(op.t)) this.skin.set(op.t, op.v);
    }
  }

  /** By the engine's number of the reshape; the classic warp knows only some of them. */
  get reshapes(): ReadonlyMap<number, number> {
    // The stored values are left whole and filtered on reading, so switching back from the classic
    // warp brings the others back. An id without an entry in reshapeParameters is filtered out
    // too.
    if (!this.isClassicWarp) return this.reshapeValues;
    return new Map(
      [...this.reshapeValues].filter(([id]) => reshapeParameters[id]?.headMeshOnly === false),
    );
  }

  level(name: SkinLevel): number {
    return this.skin.get(name) ?? 0;
  }

  makeup(layer: number): MakeupLook {
    return this.makeups.get(layer) ?? none;
  }

  get isPlain(): boolean {
    // Looks at the stored values, not at `reshapes`, so values that the classic warp passes over
    // still count as not plain.
    return this.isBare && this.reshapeValues.size === 0 && isReshape2dNeutral(this.brushed);
  }

  /** Nothing to paint on the skin. */
  get isBare(): boolean {
    return (
      [...this.skin.values()].every((level) => level === 0) &&
      [...this.makeups.values(), this.foundation, this.lenses].every(
        ({ intensity }) => intensity === 0,
      )
    );
  }

  clear(): void {
    this.skin.clear();
    this.makeups.clear();
    this.reshapeValues.clear();
    this.highlight = 0;
    this.foundation = none;
    this.lenses = none;
  }
}

const colourOf = ({ r, g, b }: { r: number; g: number; b: number }): Colour => [r, g, b];
