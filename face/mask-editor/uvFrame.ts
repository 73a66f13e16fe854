/*
 * Holds the geometry of the flat texture view. It converts between screen pixels and texture
 * units, where 0 to 1 spans the texture, and places artwork and its handles by the same
 * conversion. Hit tests on the picture itself run in texture units, while handles are tested in
 * screen pixels, so their reach stays the same at any zoom. Nothing here keeps state: zooming
 * returns a new frame.
 */
import {
  type FaceMaskDocument,
  isMaskImageLayer,
  type MaskArtworkLayer,
} from '../mask/maskDocument';
import type { MaskPoint } from '../mask/strokeEngine';

export interface ScreenPoint {
  readonly x: number;
  readonly y: number;
}

/** How the flat texture lies in its view. Sizes are in CSS pixels. */
export interface UvFrame {
  readonly width: number;
  readonly height: number;
  readonly scale: number;
  /** Shift by panning and zooming. */
  readonly tx: number;
  readonly ty: number;
}

export const maskUvMinZoom = 0.25;
export const maskUvMaxZoom = 12;
export const maskHandleSize = 6;
/**
 * Presses count up to 9 pixels from a handle's centre, a little beyond its size of 6.
 */
const handleReach = maskHandleSize + 3;
const rotationHandleOffset = 22;
export const smallestArtworkScale = 0.02;

/**
 * Unzoomed side of the square texture: 704 pixels in a view of 1000 by 800.
 */
const sideOf = ({ width, height }: UvFrame) => 0.88 * Math.min(width, height);

/** Side of the texture on screen. */
export const shownSide = (frame: UvFrame) => sideOf(frame) * frame.scale;

/**
 * Centres the square, then scales and shifts it. In a view of 1000 by 800 at scale 1 without a
 * shift, u 0 and v 0 land at x 148 and y 48.
 */
export function toScreen(frame: UvFrame, { u, v }: MaskPoint): ScreenPoint {
  const { width, height, scale, tx, ty } = frame;
  const side = sideOf(frame);
  return {
    x: ((width - side) / 2 + u * side) * scale + tx,
    y: ((height - side) / 2 + v * side) * scale + ty,
  };
}

/**
 * Exact inverse of `toScreen`; a change to one needs the same change in the other. Points outside
 * the texture give values below 0 or above 1.
 */
export function toTexture(frame: UvFrame, { x, y }: ScreenPoint): MaskPoint {
  const { width, height, scale, tx, ty } = frame;
  const side = sideOf(frame);
  return {
    u: ((x - tx) / scale - (width - side) / 2) / side,
    v: ((y - ty) / scale - (height - side) / 2) / side,
  };
}

/** Keeps what lies under the pointer in its place. */
export function zoomAbout(frame: UvFrame, { x, y }: ScreenPoint, factor: number): UvFrame {
  const scale = Math.min(Math.max(frame.scale * factor, maskUvMinZoom), maskUvMaxZoom);
  // The ratio after limiting, not the factor asked for: from scale 8, a factor of 3 stops at 12
  // and gives 1.5. With the raw factor the view would slide away at the limits.
  const by = scale / frame.scale;
  return { ...frame, scale, tx: x - (x - frame.tx) * by, ty: y - (y - frame.ty) * by };
}

/** Width and height of a picture; null while it isn't decoded. */
export type PictureSize = { readonly width: number; readonly height: number } | null;

/** Half the width and height of placed artwork, in texture units. */
function halfExtents({ scale }: MaskArtworkLayer, picture: PictureSize): ScreenPoint {
  // Until the picture's shape is known, a square stands in for it.
  if (!picture) return { x: 0.25 * scale, y: 0.25 * scale };
  // The longer side spans half the texture at scale 1, as `drawMaskImageLayer` draws it: 400 by
  // 200 gives half extents of 0.25 and 0.125.
  const zoom = (0.25 * scale) / Math.max(picture.width, picture.height, 1);
  return { x: picture.width * zoom, y: picture.height * zoom };
}

export interface ArtworkHandles {
  readonly centre: ScreenPoint;
  /** Going round, from the top left of the unturned picture. */
  readonly corners: readonly ScreenPoint[];
  readonly top: ScreenPoint;
  readonly rotation: ScreenPoint;
}

export function artworkHandles(
  frame: UvFrame,
  layer: MaskArtworkLayer,
  picture: PictureSize,
): ArtworkHandles {
  const { x: halfWidth, y: halfHeight } = halfExtents(layer, picture);
  const turn = (layer.rotation * Math.PI) / 180;
  const place = (x: number, y: number) =>
    toScreen(frame, {
      u: layer.x + x * Math.cos(turn) - y * Math.sin(turn),
      v: layer.y + x * Math.sin(turn) + y * Math.cos(turn),
    });
  const centre = place(0, 0);
  const top = place(0, -halfHeight);
  // Falls back to 1 when top and centre coincide, which would otherwise make the handle's position
  // NaN.
  const length = Math.hypot(top.x - centre.x, top.y - centre.y) || 1;
  return {
    centre,
    corners: [
      place(-halfWidth, -halfHeight),
      place(halfWidth, -halfHeight),
      place(halfWidth, halfHeight),
      place(-halfWidth, halfHeight),
    ],
    top,
    rotation: {
      x: top.x + ((top.x - centre.x) / length) * rotationHandleOffset,
      y: top.y + ((top.y - centre.y) / length) * rotationHandleOffset,
    },
  };
}

function isOnArtwork(layer: MaskArtworkLayer, picture: PictureSize, { u, v }: MaskPoint): boolean {
  const half = halfExtents(layer, picture);
  // Turns the point back instead of the picture, so that it can be compared with upright half
  // extents. At 90 degrees, an offset of 0.24 along v becomes 0.24 along the picture's width.
  const turn = (-layer.rotation * Math.PI) / 180;
  const [x, y] = [u - layer.x, v - layer.y];
  return (
    Math.abs(x * Math.cos(turn) - y * Math.sin(turn)) <= half.x &&
    Math.abs(x * Math.sin(turn) + y * Math.cos(turn)) <= half.y
  );
}

export const distance = (a: ScreenPoint, b: ScreenPoint) => Math.hypot(a.x - b.x, a.y - b.y);

export type ArtworkGrip = 'scale' | 'rotate' | 'move';

/** What a press on the active artwork takes hold of. */
export function gripAt(
  frame: UvFrame,
  layer: MaskArtworkLayer,
  picture: PictureSize,
  point: ScreenPoint,
): ArtworkGrip | null {
  const { corners, rotation } = artworkHandles(frame, layer, picture);
  // Handles come before the body: corners lie on the picture's edge, so testing the body first
  // would turn many of their presses into moves.
  if (corners.some((corner) => distance(corner, point) <= handleReach)) return 'scale';
  if (distance(rotation, point) <= handleReach) return 'rotate';
  return isOnArtwork(layer, picture, toTexture(frame, point)) ? 'move' : null;
}

/** The topmost visible artwork at a point. */
export function artworkAt(
  { layers }: FaceMaskDocument,
  sizeOf: (layer: MaskArtworkLayer) => PictureSize,
  point: MaskPoint,
): MaskArtworkLayer | undefined {
  // Layers are drawn first to last, so the last hit is the one on top.
  return layers
    .filter(isMaskImageLayer)
    .findLast((layer) => layer.visible && isOnArtwork(layer, sizeOf(layer), point));
}
