/*
 * Draws a brush stroke dab by dab into the shared buffer of strokeBuffer and tracks which pixels
 * it touches. A stroke runs from begin through an extend for each new point to commit or cancel;
 * outside that span extend draws nothing and gives null. Each extend makes one dab from the
 * settings, a picture or a round fill, and repeats it along the segment. Flow applies to each dab
 * within the buffer, while strength is handed over in begin and applied once, when commit draws
 * the buffer into the layer.
 */
import { clampUnit, parseHexColour } from '../../base/colour';
import { getBrushStamp, getBrushTip } from './brushTips';
import { context2d, createSquareCanvas, type PixelRect, unionRect } from './canvas';
import type { MaskBrushSettings, MaskTool } from './maskBrush';
import {
  beginMaskStroke,
  cancelMaskStroke,
  clearMaskStroke,
  commitMaskStroke,
  getMaskStrokeBuffer,
} from './strokeBuffer';

/** In texture units: 0 to 1 spans the texture, v grows downwards. */
export interface MaskPoint {
  readonly u: number;
  readonly v: number;
}

/** What every dab of a segment has in common. Draws around the origin. */
interface Dab {
  /** How far it reaches from its centre in any direction. */
  readonly reach: number;
  draw(context: CanvasRenderingContext2D): void;
}

/** Turns the points of a stroke into evenly spaced dabs, and merges them into the layer at its end. */
export class StrokeEngine {
  targetLayerId: string | null = null;
  #resolution = 0;
  /** Way travelled since the last dab, so that spacing doesn't depend on where points fall. */
  #carry = 0;
  /**
   * Union of the dab areas so far, not yet clipped. It outlives commit, so bounds still answers
   * for the finished stroke until the next begin or a cancel.
   */
  #touched: PixelRect | null = null;

  get active(): boolean {
    return this.targetLayerId !== null;
  }

  begin(
    layerId: string,
    resolution: number,
    { strength }: Pick<MaskBrushSettings, 'strength'>,
    erases: boolean,
  ): void {
    beginMaskStroke(layerId, resolution, strength, erases);
    this.targetLayerId = layerId;
    this.#resolution = resolution;
    this.#carry = 0;
    this.#touched = null;
  }

  /** Gives the pixels that look different now. */
  extend(
    from: MaskPoint | null,
    to: MaskPoint,
    settings: MaskBrushSettings,
    tool: MaskTool,
  ): PixelRect | null {
    const buffer = getMaskStrokeBuffer();
    // Size is the dab's diameter as a share of the texture: 0.1 at a resolution of 1000 gives a
    // radius of 50 pixels.
    const radius = Math.max(0.5, (settings.size * this.#resolution) / 2);
    const dab = this.active && buffer && makeDab(settings, tool, radius);
    if (!dab) return null;

    const end = this.#toPixels(to);
    const start = from ? this.#toPixels(from) : end;
    const length = Math.hypot(end.x - start.x, end.y - start.y);
    const direction = Math.atan2(end.y - start.y, end.x - start.x);
    const context = context2d(buffer);
    let changed: PixelRect | null = null;
    const place = (along: number) => {
      const share = length > 0 ? along / length : 0;
      const x = start.x + (end.x - start.x) * share;
      const y = start.y + (end.y - start.y) * share;
      changed = unionRect(changed, drawDab(context, dab, { x, y }, settings, radius, direction));
    };

    const isSingleStamp = tool === 'stamp' && !settings.stampRepeat;
    // A single stamp follows the pointer: the buffer is emptied and the picture drawn anew at the
    // end point. The result includes the earlier place too, because its pixels have just vanished,
    // while #touched keeps the new place alone.
    if (from && isSingleStamp) {
      clearMaskStroke();
      const before = this.#touched;
      this.#touched = null;
      place(length);
      this.#touched = changed;
      return this.#clip(unionRect(before, changed));
    }
    // Without an earlier point the length is 0 and the dab falls on the point itself, so a press
    // without movement leaves a mark.
    if (!from) {
      place(length);
      this.#carry = 0;
    } else {
      // Spacing is a share of the diameter. The lower limit keeps the loop below advancing even
      // when spacing is 0.
      const step = Math.max(0.5, settings.spacing * 2 * radius);
      // With a step of 10 and a segment of 25, dabs fall at 10 and 20, and 5 is carried; the next
      // segment then starts at 10 - 5 = 5. If the brush shrinks during the stroke, the carry can
      // exceed the new step, and the first dab falls at 0.
      let next = Math.max(0, step - Math.min(this.#carry, step));
      this.#carry += length;
      for (; next <= length && length > 0; next += step) {
        place(next);
        this.#carry = length - next;
      }
    }
    this.#touched = unionRect(this.#touched, changed);
    return this.#clip(changed);
  }

  /** The pixels of the layer that the stroke may change. */
  bounds(): PixelRect | null {
    return this.#clip(this.#touched);
  }

  /** Merges the stroke into its layer. */
  commit(): void {
    if (this.active) commitMaskStroke(this.#resolution);
    this.targetLayerId = null;
  }

  cancel(): void {
    cancelMaskStroke();
    this.targetLayerId = null;
    this.#touched = null;
  }

  #toPixels({ u, v }: MaskPoint): PixelPoint {
    return { x: u * this.#resolution, y: v * this.#resolution };
  }

  /** Whole pixels on the texture, with one to spare for smoothed edges. */
  #clip(area: PixelRect | null): PixelRect | null {
    if (!area) return null;
    // At a resolution of 1000, an area from -3.2 to 6.8 becomes x 0 and w 8: the right edge rounds
    // up to 7 and gains the spare pixel. An area wholly off the texture ends with no width or
    // height and gives null.
    const x = Math.max(0, Math.floor(area.x) - 1);
    const y = Math.max(0, Math.floor(area.y) - 1);
    const w = Math.min(this.#resolution, Math.ceil(area.x + area.w) + 1) - x;
    const h = Math.min(this.#resolution, Math.ceil(area.y + area.h) + 1) - y;
    return w > 0 && h > 0 ? { x, y, w, h } : null;
  }
}

interface PixelPoint {
  readonly x: number;
  readonly y: number;
}

function drawDab(
  context: CanvasRenderingContext2D,
  { reach, draw }: Dab,
  centre: PixelPoint,
  { jitter, followStroke, angle, roundness, flow }: MaskBrushSettings,
  radius: number,
  direction: number,
): PixelRect {
  // Jitter is measured in radii: at 0.5 a dab lands up to half a radius away, in a random
  // direction.
  const shift = Math.random() * Math.max(0, jitter) * radius;
  const towards = Math.random() * 2 * Math.PI;
  const x = centre.x + shift * Math.cos(towards);
  const y = centre.y + shift * Math.sin(towards);
  context.save();
  context.globalAlpha = Math.min(Math.max(flow, 0.01), 1);
  context.translate(x, y);
  // Turning comes before flattening, so that roundness squeezes the dab along its own axis and not
  // along the texture's.
  context.rotate((followStroke ? direction : 0) + (angle * Math.PI) / 180);
  context.scale(1, Math.max(0.1, roundness));
  draw(context);
  context.restore();
  return { x: x - reach, y: y - reach, w: 2 * reach, h: 2 * reach };
}

/** Null when the stamp tool has no stamp. */
function makeDab(settings: MaskBrushSettings, tool: MaskTool, radius: number): Dab | null {
  if (tool === 'stamp') {
    const stamp = getBrushStamp(settings.stampId);
    if (!stamp) return null;
    const { naturalWidth, naturalHeight } = stamp;
    // The longer side becomes the diameter and the proportions stay: with a radius of 50, a 400 by
    // 200 stamp is drawn 100 by 50.
    const zoom = (2 * radius) / Math.max(naturalWidth, naturalHeight);
    return pictureDab(stamp, naturalWidth * zoom, naturalHeight * zoom);
  }
  const tip = getBrushTip(settings.tipId);
  if (tip) return pictureDab(tintedStrokeTip(tip, settings.color), 2 * radius, 2 * radius);
  return { reach: radius, draw: roundDab(settings, radius) };
}

function pictureDab(picture: CanvasImageSource, width: number, height: number): Dab {
  return {
    // A turned picture reaches as far as its corners.
    reach: Math.hypot(width, height) / 2,
    draw: (context) => context.drawImage(picture, -width / 2, -height / 2, width, height),
  };
}

function roundDab({ softness, color }: MaskBrushSettings, radius: number): Dab['draw'] {
  const hardness = 1 - clampUnit(softness);
  return (context) => {
    context.fillStyle = color;
    if (hardness < 0.999) {
      // Full colour up to the core, then a fade to the rim: softness 0.3 and radius 50 give a core
      // of 35. The cap at 0.98 leaves some width for the fade.
      const core = radius * Math.min(hardness, 0.98);
      const gradient = context.createRadialGradient(0, 0, core, 0, 0, radius);
      gradient.addColorStop(0, color);
      gradient.addColorStop(1, transparent(color));
      context.fillStyle = gradient;
    }
    context.beginPath();
    context.arc(0, 0, radius, 0, 2 * Math.PI);
    context.fill();
  };
}

/** The plain "transparent" is black, which would grey the edge. */
function transparent(color: string): string {
  const rgb = parseHexColour(color);
  return rgb ? `rgba(${rgb.r}, ${rgb.g}, ${rgb.b}, 0)` : color;
}

const tintedTipCache = new Map<HTMLCanvasElement, Map<string, HTMLCanvasElement>>();
const maxTintedTips = 25;

function tintedStrokeTip(tip: HTMLCanvasElement, color: string): HTMLCanvasElement {
  const present = tintedTipCache.get(tip)?.get(color);
  if (present) return present;
  const tinted = createSquareCanvas(tip.width);
  const context = context2d(tinted);
  context.drawImage(tip, 0, 0);
  // Keeps the tip's alpha and replaces its colours with the fill.
  context.globalCompositeOperation = 'source-in';
  context.fillStyle = color;
  context.fillRect(0, 0, tip.width, tip.height);

  const count = [...tintedTipCache.values()].reduce((sum, colours) => sum + colours.size, 0);
  if (count >= maxTintedTips) tintedTipCache.clear();
  // Looked up after the clearing above; a map fetched earlier would bring its old colours back
  // into the cache.
  const colours = tintedTipCache.get(tip) ?? new Map<string, HTMLCanvasElement>();
  tintedTipCache.set(tip, colours.set(color, tinted));
  return tinted;
}
