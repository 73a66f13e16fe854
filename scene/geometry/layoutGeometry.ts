import type { MediaLayer, Vec2 } from '../../document/filterManifest';
import { faceOvalAspect } from './faceLandmarks';

/** A rectangle in fractions of the frame, from its top left corner. */
export interface FrameBox {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/** A rectangle in fractions of the frame, by its centre. */
export interface CentredBox {
  readonly cx: number;
  readonly cy: number;
  readonly w: number;
  readonly h: number;
}

export const faceBoxHeight = 0.315;
export const faceBoxTop = 0.19;

/** In face-box widths and heights. */
export const defaultFaceMediaSize: Vec2 = [1, faceOvalAspect];
/** In fractions of the frame. */
export const defaultFrameMediaSize: Vec2 = [0.4, 0.225];

/** Where a face stands in a frame of the given width over height. */
export function layoutFaceBox(frameAspect: number): FrameBox {
  const width = (faceOvalAspect * faceBoxHeight) / frameAspect;
  return { x: (1 - width) / 2, y: faceBoxTop, width, height: faceBoxHeight };
}

export function isFaceAttached({ attachment }: MediaLayer): boolean {
  return attachment === 'face';
}

/** The layer's place with its defaults filled in, in the units of its attachment. */
export function mediaTransform(layer: MediaLayer) {
  const onFace = isFaceAttached(layer);
  return {
    position: pairOr(layer.transform?.position, onFace ? [0, 0] : [0.5, 0.5]),
    size: pairOr(layer.transform?.size, onFace ? defaultFaceMediaSize : defaultFrameMediaSize),
    rotation: Number.isFinite(layer.transform?.rotation) ? (layer.transform?.rotation ?? 0) : 0,
  };
}

/** Where the layer stands in the frame, before its rotation. */
export function mediaLayerRect(layer: MediaLayer, faceBox: FrameBox): CentredBox {
  const { position, size } = mediaTransform(layer);
  const [x, y] = position;
  const [w, h] = size;
  if (!isFaceAttached(layer)) return { cx: x, cy: y, w, h };
  return {
    cx: faceBox.x + faceBox.width * (0.5 + x),
    cy: faceBox.y + faceBox.height * (0.5 + y),
    w: faceBox.width * w,
    h: faceBox.height * h,
  };
}

function pairOr(value: unknown, fallback: Vec2): Vec2 {
  return Array.isArray(value) && value.length === 2 && value.every(Number.isFinite)
    ? (value as unknown as Vec2)
    : fallback;
}
