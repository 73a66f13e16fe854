import { context2d, createSquareCanvas, encodePng } from './canvas';
import { type FaceMaskDocument, maskPaintLayers } from './maskDocument';

interface LayerPixels {
  readonly canvas: HTMLCanvasElement;
  /** The pixels as PNG data URL, for as long as they stay as they are. */
  encoded?: Promise<string>;
}

/** The pixels of paint layers by layer id, shared by every holder of a document. */
const layers = new Map<string, LayerPixels>();

/** What layers held when the mask was opened: each is kept as it first changes. */
let originals: Map<string, LayerPixels | undefined> | null = null;

/** Another number after every reset, so that a late decode never lands in the next mask. */
let resets = 0;

export const hasMaskLayerCanvas = (id: string) => layers.has(id);

/** For reading; `paintMaskLayer` changes it. Asked for at another side, the pixels are rescaled. */
export function getMaskLayerCanvas(id: string, resolution: number): HTMLCanvasElement {
  const present = layers.get(id);
  if (present?.canvas.width === resolution) return present.canvas;
  keepOriginal(id, present);
  const canvas = createSquareCanvas(resolution);
  if (present) drawStretched(canvas, present.canvas);
  layers.set(id, { canvas });
  return canvas;
}

export function paintMaskLayer(
  id: string,
  resolution: number,
  paint: (context: CanvasRenderingContext2D) => void,
): void {
  const canvas = getMaskLayerCanvas(id, resolution);
  const pixels = layers.get(id)!;
  if (originals && !originals.has(id)) {
    const copy = createSquareCanvas(resolution);
    context2d(copy).drawImage(canvas, 0, 0);
    keepOriginal(id, { ...pixels, canvas: copy });
  }
  const context = context2d(canvas);
  context.save();
  paint(context);
  context.restore();
  pixels.encoded = undefined;
}

export function deleteMaskLayerCanvas(id: string): void {
  keepOriginal(id, layers.get(id));
  layers.delete(id);
}

export function resetLayerCanvases(): void {
  layers.clear();
  originals = null;
  resets += 1;
}

function keepOriginal(id: string, pixels: LayerPixels | undefined): void {
  if (originals && !originals.has(id)) originals.set(id, pixels);
}

/** From here on, `restoreOriginalLayers` leads back to the pixels of this moment. */
export function keepOriginalLayers(): void {
  originals = new Map();
}

export function forgetOriginalLayers(): void {
  originals = null;
}

export function restoreOriginalLayers(): void {
  for (const [id, pixels] of originals ?? []) {
    if (pixels) layers.set(id, pixels);
    else layers.delete(id);
  }
  keepOriginalLayers();
}

/** A picture that can't be decoded leaves the layer as it is. */
export async function loadMaskLayerBitmap(
  id: string,
  dataUrl: string,
  resolution: number,
): Promise<void> {
  // Any other address could tell a stranger that the project was opened, and no canvas could be saved
  // once it shows such a picture.
  if (!/^data:/i.test(dataUrl)) return;
  const image = new Image();
  const resetsBefore = resets;
  image.src = dataUrl;
  try {
    await image.decode();
  } catch {
    return;
  }
  if (resets !== resetsBefore) return;
  paintMaskLayer(id, resolution, (context) => {
    context.clearRect(0, 0, resolution, resolution);
    context.drawImage(image, 0, 0, resolution, resolution);
  });
  const pixels = layers.get(id);
  if (pixels && image.naturalWidth === resolution) pixels.encoded = Promise.resolve(dataUrl);
}

/** Decodes what the document's layers hold, except where a canvas has newer pixels. Never fails. */
export async function restoreMaskDocBitmaps(doc: FaceMaskDocument): Promise<void> {
  await Promise.all(
    maskPaintLayers(doc).map(
      ({ id, bitmap }) =>
        bitmap && !hasMaskLayerCanvas(id) && loadMaskLayerBitmap(id, bitmap, doc.resolution),
    ),
  );
}

/** Null for a layer without a canvas. Encodes only what changed since it was last asked. */
export async function maskLayerDataUrl(id: string): Promise<string | null> {
  const pixels = layers.get(id);
  if (!pixels) return null;
  pixels.encoded ??= dataUrlOf(pixels.canvas);
  try {
    return await pixels.encoded;
  } catch (error) {
    pixels.encoded = undefined;
    throw error;
  }
}

/** The document as a file holds it, with the pixels of the moment of the call. */
export async function serializeMaskDoc(doc: FaceMaskDocument): Promise<FaceMaskDocument> {
  const layers = doc.layers.map(async (layer) => {
    if (layer.kind !== 'paint') return layer;
    // Without a canvas the stored pixels still hold: they may be undecoded as yet.
    const bitmap = (await maskLayerDataUrl(layer.id)) ?? layer.bitmap;
    return { ...layer, bitmap };
  });
  return { ...doc, layers: await Promise.all(layers) };
}

async function dataUrlOf(canvas: HTMLCanvasElement): Promise<string> {
  const png = await encodePng(canvas);
  if (!png) throw new Error('The pixels of a mask layer could not be stored.');
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(png);
  });
}

function drawStretched(canvas: HTMLCanvasElement, source: CanvasImageSource): void {
  const context = context2d(canvas);
  context.imageSmoothingQuality = 'high';
  context.drawImage(source, 0, 0, canvas.width, canvas.height);
}
