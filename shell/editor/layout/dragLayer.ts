import { clampUnit } from '../../../base/colour';
import type { FilterLayer, MediaLayer, TextLayer, Vec2 } from '../../../document/filterManifest';
import { textFontSize, textPosition } from '../../../document/stack/textPlace';
import {
  isFaceAttached,
  layoutFaceBox,
  mediaLayerRect,
  mediaTransform,
} from '../../../scene/geometry/layoutGeometry';
import { roundToDecimals } from '../../../ui/controls/snapToStep';
import { isMediaLayer, isTextLayer } from './placedLayers';

export type Corner = 'tl' | 'tr' | 'bl' | 'br';

export interface Pointer {
  readonly clientX: number;
  readonly clientY: number;
  readonly metaKey: boolean;
  readonly ctrlKey: boolean;
}

/** The canvas in px of the window. */
export interface CanvasRect {
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
}

interface DragStart {
  readonly canvas: CanvasRect;
  readonly pointer: Pointer;
}

/** Gives the dragged layer as it is with the pointer there; undefined when it isn't its kind any more. */
export type LayerDrag = (layer: FilterLayer, pointer: Pointer) => FilterLayer | undefined;

const smallestSize = 0.02;
const smallestFontSize = 8;
const largestFontShare = 0.4;

export function moveMedia(start: DragStart, layer: MediaLayer): LayerDrag {
  const { position } = mediaTransform(layer);
  return mediaDrag((current, pointer) => {
    const [dx, dy] = mediaTravel(start, layer, pointer);
    return withTransform(current, {
      position: [sixDecimals(position[0] + dx), sixDecimals(position[1] + dy)],
    });
  });
}

/** The opposite corner stays where it is. */
export function resizeMedia(start: DragStart, layer: MediaLayer, corner: Corner): LayerDrag {
  const { position, size } = mediaTransform(layer);
  const signX = corner.endsWith('l') ? -1 : 1;
  const signY = corner.startsWith('t') ? -1 : 1;
  const shape = size[1] / size[0];

  return mediaDrag((current, pointer) => {
    const [dx, dy] = mediaTravel(start, layer, pointer);
    let width = Math.max(smallestSize, size[0] + dx * signX);
    let height = Math.max(smallestSize, size[1] + dy * signY);
    const isReversed = pointer.metaKey || pointer.ctrlKey;
    const keepsShape = (current.fit === 'stretch') === isReversed;
    // A layer without a width or height has no shape to keep.
    if (keepsShape && shape > 0 && Number.isFinite(shape)) {
      if (Math.abs(dx) >= Math.abs(dy)) height = Math.max(smallestSize, width * shape);
      else width = Math.max(smallestSize, height / shape);
    }
    return withTransform(
      { ...current, fit: current.fit ?? 'contain' },
      {
        size: [fourDecimals(width), fourDecimals(height)],
        position: [
          fourDecimals(position[0] + ((width - size[0]) * signX) / 2),
          fourDecimals(position[1] + ((height - size[1]) * signY) / 2),
        ],
      },
    );
  });
}

/** Turns the top of the layer towards the pointer. */
export function rotateMedia({ canvas }: DragStart): LayerDrag {
  return mediaDrag((current, pointer) =>
    withTransform(current, { rotation: sixDecimals(angleOf(canvas, current, pointer)) }),
  );
}

/** Gripped anywhere: the layer turns as far as the pointer goes around its centre. */
export function turnMedia({ canvas, pointer: start }: DragStart, layer: MediaLayer): LayerDrag {
  const lead = mediaTransform(layer).rotation - angleOf(canvas, layer, start);
  return mediaDrag((current, pointer) => {
    const rotation = (angleOf(canvas, current, pointer) + lead + 720) % 360;
    return withTransform(current, { rotation: sixDecimals(rotation) });
  });
}

/** Of the way from the layer's centre to the pointer, in degrees; 0 is straight up. */
function angleOf(canvas: CanvasRect, layer: MediaLayer, pointer: Pointer): number {
  const [x, y] = fromCentre(canvas, layer, pointer);
  return (Math.atan2(y, x) * 180) / Math.PI + 90;
}

/** In px. */
function fromCentre(canvas: CanvasRect, layer: MediaLayer, { clientX, clientY }: Pointer): Vec2 {
  const { cx, cy } = mediaLayerRect(layer, layoutFaceBox(canvas.width / canvas.height));
  return [clientX - (canvas.left + cx * canvas.width), clientY - (canvas.top + cy * canvas.height)];
}

export function moveText(start: DragStart, layer: TextLayer): LayerDrag {
  const [x, y] = textPosition(layer);
  return textDrag((current, pointer) => {
    const [dx, dy] = travel(start, pointer);
    return { ...current, position: [toUnit(x + dx), toUnit(y - dy)] };
  });
}

/** Down or to the right makes the text larger. */
export function resizeText(start: DragStart, layer: TextLayer, outputHeight: number): LayerDrag {
  const startSize = textFontSize(layer);
  const largest = Math.round(outputHeight * largestFontShare);
  return textDrag((current, pointer) => {
    const [dx, dy] = travel(start, pointer);
    const amount = Math.abs(dy) >= Math.abs(dx) ? dy : dx;
    const fontSize = Math.round(startSize + amount * outputHeight);
    return { ...current, fontSize: Math.min(largest, Math.max(smallestFontSize, fontSize)) };
  });
}

/** The layer moved in frame fractions, whatever it is attached to. */
export function nudgeMedia(layer: MediaLayer, [dx, dy]: Vec2, frameAspect: number): MediaLayer {
  const { position, size, rotation } = mediaTransform(layer);
  const [x, y] = inLayerUnits(layer, [dx, dy], frameAspect);
  return withTransform(layer, {
    position: [sixDecimals(position[0] + x), sixDecimals(position[1] + y)],
    size,
    rotation,
  });
}

function mediaDrag(change: (layer: MediaLayer, pointer: Pointer) => MediaLayer): LayerDrag {
  return (layer, pointer) => (isMediaLayer(layer) ? change(layer, pointer) : undefined);
}

function textDrag(change: (layer: TextLayer, pointer: Pointer) => TextLayer): LayerDrag {
  return (layer, pointer) => (isTextLayer(layer) ? change(layer, pointer) : undefined);
}

/** How far the pointer has come, in fractions of the frame. */
function travel({ canvas, pointer: start }: DragStart, { clientX, clientY }: Pointer): Vec2 {
  return [(clientX - start.clientX) / canvas.width, (clientY - start.clientY) / canvas.height];
}

function mediaTravel(start: DragStart, layer: MediaLayer, pointer: Pointer): Vec2 {
  const { width, height } = start.canvas;
  return inLayerUnits(layer, travel(start, pointer), width / height);
}

function inLayerUnits(layer: MediaLayer, [x, y]: Vec2, frameAspect: number): Vec2 {
  if (!isFaceAttached(layer)) return [x, y];
  const faceBox = layoutFaceBox(frameAspect);
  return [x / faceBox.width, y / faceBox.height];
}

function withTransform(layer: MediaLayer, patch: MediaLayer['transform']): MediaLayer {
  return { ...layer, transform: { ...layer.transform, ...patch } };
}

/** Far finer than a pixel; without it the Inspector would show 0.49749999999999994. */
export const sixDecimals = (value: number) => roundToDecimals(value, 6);

const fourDecimals = (value: number) => roundToDecimals(value, 4);
const toUnit = (value: number) => clampUnit(sixDecimals(value));
