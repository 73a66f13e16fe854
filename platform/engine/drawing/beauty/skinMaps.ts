import { CANONICAL_FACE_VERTICES } from '../../../../scene/geometry/canonicalFaceMesh';
import { faceBounds, LANDMARK_GROUPS } from '../../../../scene/geometry/faceLandmarks';
import { createTexture } from '../gl/surface';

const side = 512;

type Paint = (paint: OffscreenCanvasRenderingContext2D) => void;

/**
 * Where each landmark lies on the maps: the face seen from the front, with room around it. On the
 * canonical map the closed mouth has no inside to paint.
 */
export const skinMapPlaces = Float32Array.from(
  CANONICAL_FACE_VERTICES.flatMap(([x, y]) => [
    0.04 + (0.92 * (x - faceBounds.minX)) / faceBounds.width,
    0.96 - (0.92 * (y - faceBounds.minY)) / faceBounds.height,
  ]),
);

const at = (point: number): readonly [number, number] => [
  skinMapPlaces[point * 2]! * side,
  skinMapPlaces[point * 2 + 1]! * side,
];

const fill =
  (...outlines: readonly (readonly number[])[]): Paint =>
  (paint) => {
    for (const outline of outlines) {
      paint.beginPath();
      for (const point of outline) paint.lineTo(...at(point));
      paint.fill();
    }
  };

const cut =
  (...outlines: readonly (readonly number[])[]): Paint =>
  (paint) => {
    paint.globalCompositeOperation = 'destination-out';
    fill(...outlines)(paint);
    paint.globalCompositeOperation = 'source-over';
  };

const stroke =
  (width: number, ...lines: readonly (readonly number[])[]): Paint =>
  (paint) => {
    Object.assign(paint, { lineWidth: width, lineCap: 'round', lineJoin: 'round' });
    for (const line of lines) {
      paint.beginPath();
      for (const point of line) paint.lineTo(...at(point));
      paint.stroke();
    }
  };

/** Takes away a rim, so that what is left can fade out before the mesh ends. */
const shrink =
  (width: number, outline: readonly number[]): Paint =>
  (paint) => {
    paint.globalCompositeOperation = 'destination-out';
    stroke(width * 2, [...outline, outline[0]!])(paint);
    paint.globalCompositeOperation = 'source-over';
  };

/** Soft spots around landmarks, with a radius in parts of the map. */
const spots =
  (radius: number, ...points: readonly number[]): Paint =>
  (paint) => {
    for (const point of points) {
      const [x, y] = at(point);
      const shade = paint.createRadialGradient(x, y, 0, x, y, radius * side);
      shade.addColorStop(0, '#fff');
      shade.addColorStop(1, '#fff0');
      paint.fillStyle = shade;
      paint.fillRect(0, 0, side, side);
    }
    paint.fillStyle = '#fff';
  };

const { FACE_OVAL, LEFT_EYE, RIGHT_EYE, LEFT_EYEBROW, RIGHT_EYEBROW, LIPS_OUTER, LIPS_INNER } =
  LANDMARK_GROUPS;
const upperLids = [
  [33, 246, 161, 160, 159, 158, 157, 173, 133],
  [263, 466, 388, 387, 386, 385, 384, 398, 362],
];
const lidCreases = [
  [226, 247, 30, 29, 27, 28, 56, 190, 133, 173, 157, 158, 159, 160, 161, 246, 33],
  [446, 467, 260, 259, 257, 258, 286, 414, 362, 398, 384, 385, 386, 387, 388, 466, 263],
];

interface SkinRegion {
  /** Softness of its border in pixels of the map. */
  readonly blur: number;
  readonly layers: readonly Paint[];
}

/** Where on the skin each effect belongs, in the order in which the shader's maps hold them. */
const regions: readonly SkinRegion[] = [
  {
    blur: 8,
    layers: [
      fill(FACE_OVAL),
      shrink(16, FACE_OVAL),
      cut(LEFT_EYE, RIGHT_EYE, LEFT_EYEBROW, RIGHT_EYEBROW, LIPS_OUTER),
    ],
  },
  { blur: 1.5, layers: [fill(LIPS_OUTER), cut(LIPS_INNER)] },
  { blur: 2, layers: [spots(0.14, 50, 280), spots(0.08, 117, 346)] },
  { blur: 4, layers: [fill(...lidCreases), stroke(16, ...lidCreases), cut(LEFT_EYE, RIGHT_EYE)] },
  { blur: 2.5, layers: [fill(LEFT_EYEBROW, RIGHT_EYEBROW)] },
  { blur: 5, layers: [spots(0.055, 119, 120, 348, 349), cut(LEFT_EYE, RIGHT_EYE)] },
  {
    blur: 10,
    layers: [spots(0.13, 172, 397, 215, 435), spots(0.1, 54, 284), spots(0.04, 48, 278)],
  },
  { blur: 8, layers: [spots(0.05, 5, 6, 197, 195), spots(0.07, 116, 345, 151), spots(0.05, 199)] },
  { blur: 0.8, layers: [stroke(4, ...upperLids)] },
  { blur: 1.5, layers: [fill(LIPS_INNER)] },
  { blur: 0.8, layers: [fill(LEFT_EYE, RIGHT_EYE)] },
  { blur: 0.6, layers: [freckles] },
];

/** Small dots over nose and cheeks, the same on every face. */
function freckles(paint: OffscreenCanvasRenderingContext2D): void {
  let seed = 7;
  const random = () => {
    seed = (seed * 16807) % 2147483647;
    return seed / 2147483647;
  };
  for (let dot = 0; dot < 170; dot += 1) {
    const [x, y] = at([50, 280, 5, 117, 346][dot % 5]!);
    const angle = random() * Math.PI * 2;
    const away = random() ** 0.7 * 0.13 * side;
    paint.globalAlpha = 0.35 + 0.65 * random();
    paint.beginPath();
    const size = 0.8 + 1.2 * random();
    paint.arc(x + Math.cos(angle) * away, y + Math.sin(angle) * away * 0.6, size, 0, Math.PI * 2);
    paint.fill();
  }
  paint.globalAlpha = 1;
}

/** Three textures over the face's own coordinates, with a region in each channel. */
export function paintSkinMaps(gl: WebGL2RenderingContext): readonly WebGLTexture[] {
  const painted = regions.map(paintRegion);
  return [0, 4, 8].map((first) => {
    const pixels = new Uint8Array(side * side * 4);
    for (let channel = 0; channel < 4; channel += 1) {
      const region = painted[first + channel]!;
      for (let at = 0; at < side * side; at += 1) {
        pixels[at * 4 + channel] = region[at * 4 + 3]!;
      }
    }
    const texture = createTexture(gl, gl.TEXTURE_2D);
    const format = [side, side, 0, gl.RGBA, gl.UNSIGNED_BYTE] as const;
    gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA8, ...format, pixels);
    return texture;
  });
}

function paintRegion({ blur, layers }: SkinRegion): Uint8ClampedArray {
  const paint = openCanvas();
  Object.assign(paint, { fillStyle: '#fff', strokeStyle: '#fff' });
  for (const layer of layers) layer(paint);
  const soft = openCanvas();
  soft.filter = `blur(${blur}px)`;
  soft.drawImage(paint.canvas, 0, 0);
  return soft.getImageData(0, 0, side, side).data;
}

/** Read right after it was painted, which is slow through the graphics card. */
const openCanvas = () =>
  new OffscreenCanvas(side, side).getContext('2d', { willReadFrequently: true })!;
