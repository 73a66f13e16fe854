/*
 * Flattens the layers of a mask document into one canvas, the first layer lowest. For live views,
 * `compositeMaskLayers` redraws a shared canvas, wholly or within a changed rectangle, and then
 * tells the listeners. For storing, `bakeMaskPng` draws onto a canvas of its own and encodes that.
 * Both go through `drawMask`, and differ there only in whether a stroke under way is included.
 * Pixels come from the layer canvases and the image cache; a picture that isn't cached is left
 * out, so it takes another composite to show it later.
 */
import { clampUnit } from '../../base/colour';
import { context2d, createSquareCanvas, encodePng, type PixelRect } from './canvas';
import { getMaskLayerCanvas, hasMaskLayerCanvas } from './layerCanvases';
import {
  type FaceMaskDocument,
  type FaceMaskLayer,
  isMaskLayerShown,
  type MaskArtworkLayer,
  type MaskBlend,
} from './maskDocument';
import { baseTextureKey, getCachedMaskImage, maskImageLayerKey } from './maskImages';
import { maskStrokeOn } from './strokeBuffer';

export const MASK_BLEND_OPS: Readonly<Record<MaskBlend, GlobalCompositeOperation>> = {
  normal: 'source-over',
  multiply: 'multiply',
  screen: 'screen',
  overlay: 'overlay',
  add: 'lighter',
};

/** What every live view shows. */
let composite: HTMLCanvasElement | null = null;

/** Hears which part has changed; nothing for all of it. */
type CompositeListener = (changed?: PixelRect) => void;
const listeners = new Set<CompositeListener>();

/** Given another size than before, it is empty until the next composite. */
export function getMaskCompositeCanvas(resolution: number): HTMLCanvasElement {
  composite ??= createSquareCanvas(resolution);
  // Setting a canvas's size clears it, hence only on a real change. The element stays the same, so
  // views that hold it needn't fetch it again.
  if (composite.width !== resolution) {
    composite.width = resolution;
    composite.height = resolution;
  }
  return composite;
}

export function forgetMaskComposite(): void {
  composite = null;
}

/** Calls back after every composite until the returned function is called. */
export function onMaskComposite(callback: CompositeListener): () => void {
  listeners.add(callback);
  return () => listeners.delete(callback);
}

/** Brings the composite canvas up to date, or only the part of it that changed. */
export function compositeMaskLayers(doc: FaceMaskDocument, changed?: PixelRect): HTMLCanvasElement {
  const canvas = getMaskCompositeCanvas(doc.resolution);
  drawMask(canvas, doc, { withStroke: true, changed });
  // Goes through a copy, so listeners may come or go during the round.
  for (const notify of [...listeners]) notify(changed);
  return canvas;
}

/** The finished layers, without a stroke that is still under way, as they are when this is called. */
export async function bakeMaskPng(doc: FaceMaskDocument): Promise<Uint8Array> {
  // The live canvas stays untouched, and drawing finishes before the first await, so later
  // painting can't get in.
  const canvas = createSquareCanvas(doc.resolution);
  drawMask(canvas, doc, { withStroke: false });
  const png = await encodePng(canvas);
  if (!png) throw new Error('Face mask bake failed: canvas produced no image data.');
  return new Uint8Array(await png.arrayBuffer());
}

interface DrawOptions {
  readonly withStroke: boolean;
  readonly changed?: PixelRect;
}

function drawMask(
  canvas: HTMLCanvasElement,
  { layers, resolution }: FaceMaskDocument,
  { withStroke, changed = { x: 0, y: 0, w: resolution, h: resolution } }: DrawOptions,
): void {
  const context = context2d(canvas);
  const { x, y, w, h } = changed;
  context.save();
  context.beginPath();
  context.rect(x, y, w, h);
  // The clip keeps every layer within the cleared part. Without it, translucent layers would be
  // drawn over their own earlier result outside and grow denser.
  context.clip();
  context.clearRect(x, y, w, h);
  for (const layer of layers) {
    if (!isMaskLayerShown(layer)) continue;
    context.globalAlpha = clampUnit(layer.opacity);
    // A blend that isn't in the table is drawn as normal.
    context.globalCompositeOperation = MASK_BLEND_OPS[layer.blend] ?? 'source-over';
    drawLayer(context, layer, resolution);
    // Comes right after its own layer, so that layers above still cover the stroke. It inherits
    // the opacity and blend set here, and what it changes is set anew for the next layer.
    if (withStroke && layer.kind === 'paint') drawStroke(context, layer.id, resolution);
  }
  context.restore();
}

function drawLayer(
  context: CanvasRenderingContext2D,
  layer: FaceMaskLayer,
  resolution: number,
): void {
  if (layer.kind === 'image') {
    const image = getCachedMaskImage(maskImageLayerKey(layer));
    if (image) drawMaskImageLayer(context, layer, image, resolution);
  } else if (layer.kind === 'paint') {
    // Asking for a missing canvas would create an empty one, and `restoreMaskDocBitmaps` would
    // then skip the stored pixels as outdated.
    if (!hasMaskLayerCanvas(layer.id)) return;
    context.drawImage(getMaskLayerCanvas(layer.id, resolution), 0, 0);
  } else {
    const image = getCachedMaskImage(baseTextureKey);
    if (image) context.drawImage(image, 0, 0, resolution, resolution);
  }
}

/** An erasing stroke cuts through the layers below as well, for as long as it lasts. */
function drawStroke(context: CanvasRenderingContext2D, layerId: string, resolution: number): void {
  const stroke = maskStrokeOn(layerId);
  if (!stroke) return;
  // Multiplies with the layer's opacity: 0.5 and a stroke alpha of 0.4 give 0.2.
  context.globalAlpha *= stroke.alpha;
  if (stroke.erases) context.globalCompositeOperation = 'destination-out';
  context.drawImage(stroke.canvas, 0, 0, resolution, resolution);
}

function drawMaskImageLayer(
  context: CanvasRenderingContext2D,
  { x, y, rotation, flipX, scale }: MaskArtworkLayer,
  image: HTMLImageElement,
  resolution: number,
): void {
  const { naturalWidth, naturalHeight } = image;
  // Must agree with `halfExtents`, or handles and hits miss the picture. At resolution 1024 and
  // scale 1, a picture of 400 by 200 is drawn 512 by 256.
  const zoom = (resolution * 0.5 * scale) / Math.max(naturalWidth, naturalHeight);
  const [width, height] = [naturalWidth * zoom, naturalHeight * zoom];
  context.save();
  context.translate(x * resolution, y * resolution);
  context.rotate((rotation * Math.PI) / 180);
  // Set after the rotation, so it mirrors the picture about its own middle and leaves the
  // direction of the turn alone.
  if (flipX) context.scale(-1, 1);
  context.drawImage(image, -width / 2, -height / 2, width, height);
  context.restore();
}
