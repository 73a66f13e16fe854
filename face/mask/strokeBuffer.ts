import { clampUnit } from '../../base/colour';
import { context2d, createSquareCanvas } from './canvas';
import { paintMaskLayer } from './layerCanvases';

/** A stroke keeps to itself until it ends, so that overlapping dabs never exceed its strength. */
interface MaskStroke {
  readonly layerId: string;
  readonly alpha: number;
  readonly erases: boolean;
}

let buffer: HTMLCanvasElement | null = null;
let stroke: MaskStroke | null = null;

/** The stroke in progress on this layer, with its pixels. */
export function maskStrokeOn(layerId: string) {
  return buffer && stroke?.layerId === layerId ? { ...stroke, canvas: buffer } : null;
}

export function getMaskStrokeBuffer(): HTMLCanvasElement | null {
  return buffer;
}

export function beginMaskStroke(
  layerId: string,
  resolution: number,
  alpha: number,
  erases: boolean,
): void {
  if (buffer?.width === resolution) clearMaskStroke();
  else buffer = createSquareCanvas(resolution);
  stroke = { layerId, alpha: clampUnit(alpha), erases };
}

export function clearMaskStroke(): void {
  if (buffer) context2d(buffer).clearRect(0, 0, buffer.width, buffer.height);
}

/** Draws the stroke into its layer. */
export function commitMaskStroke(resolution: number): void {
  if (!buffer || !stroke) return;
  const { layerId, alpha, erases } = stroke;
  const strokePixels = buffer;
  paintMaskLayer(layerId, resolution, (context) => {
    context.globalAlpha = alpha;
    context.globalCompositeOperation = erases ? 'destination-out' : 'source-over';
    context.drawImage(strokePixels, 0, 0, resolution, resolution);
  });
  cancelMaskStroke();
}

export function cancelMaskStroke(): void {
  if (stroke) clearMaskStroke();
  stroke = null;
}
