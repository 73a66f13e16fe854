/*
 * Composes the template's preview picture as a JPEG. The portrait gets its sparkles first, then
 * the ears are laid over it where the manifest's first layer puts them, and the whole is scaled to
 * the preview's size last.
 */
import manifest from '../../templates/cat_ears/manifest.json';
import { addSparkles } from './addSparkles';
import { canvasFile, scaled } from './canvasFile';
import { drawCatEars } from './catEars';
import { auburn, previewSize, takePortrait } from './portrait';

const tilt = 4;

export function catEarsPreview(): Promise<Uint8Array> {
  const portrait = takePortrait({
    looks: auburn,
    shirt: '#f3e6df',
    backdrop: ['#f6cfc6', '#dd8f93'],
    tilt,
    frame: { height: 32, middle: 3.6 },
  });
  const picture = addSparkles(portrait, 0.9);
  const { width, height } = picture;
  // Same size, but a 2D canvas: the one with the sparkles is bound to WebGL and gives no 2D
  // context.
  const canvas = scaled(picture, width, height);
  const paint = canvas.getContext('2d')!;

  // The layer's box is measured in face boxes, in a frame that leans with the head.
  const angle = (-tilt * Math.PI) / 180;
  // Turns the landmarks back by the angle that the canvas is rotated by below. They become pixels
  // first, as turning fractions of unequal sides would skew them.
  const upright = portrait.landmarks.map(([x, y]) => [
    x * width * Math.cos(angle) + y * height * Math.sin(angle),
    y * height * Math.cos(angle) - x * width * Math.sin(angle),
  ]);
  const bounds = [0, 1].map((axis) => {
    const values = upright.map((point) => point[axis]!);
    const [low, high] = [Math.min(...values), Math.max(...values)];
    return { middle: (low + high) / 2, size: high - low };
  });
  const [across, down] = bounds as [(typeof bounds)[0], (typeof bounds)[0]];
  const { position, size } = manifest.layers[0]!.transform;
  const boxWidth = across.size * size[0]!;
  const boxHeight = down.size * size[1]!;
  paint.rotate(angle);
  // Position counts from the face's middle, in face sizes: -0.5 downwards would centre the ears on
  // its upper edge.
  paint.drawImage(
    drawCatEars(0),
    across.middle + position[0]! * across.size - boxWidth / 2,
    down.middle + position[1]! * down.size - boxHeight / 2,
    boxWidth,
    boxHeight,
  );
  return canvasFile(scaled(canvas, previewSize.width, previewSize.height), 'image/jpeg');
}
