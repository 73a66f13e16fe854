/*
 * Draws one filled shape, or a ring, in the middle of a transparent square canvas and encodes it
 * as PNG. Sizes of lines and margins are shares of the canvas size, so a shape keeps its
 * proportions at different sizes. The helpers build paths only, and drawShapeTexture does the
 * painting.
 */
import { formatHexColour, parseHexColour } from '../../../base/colour';
import { finiteOr, type JsonObject, stringOr } from '../../../base/json';
import { canvasOf, encodePng } from '../../../import/media/pngFrames';

const usualSize = 256;

/** Draws the shape that the model asks for on a transparent square. */
export function drawShapeTexture(args: JsonObject): Promise<Uint8Array> {
  // Held to whole numbers from 16 to 1024, so a size of 5000 gives 1024.
  const size = Math.min(1024, Math.max(16, Math.round(finiteOr(args.size, usualSize))));
  const fill = colourIn(args.color) ?? '#ffffff';
  const outline = colourIn(args.outline);
  const { canvas, context } = canvasOf(size, size);
  context.fillStyle = fill;
  context.strokeStyle = outline ?? fill;
  context.lineJoin = 'round';
  context.lineWidth = Math.max(2, Math.round(size * 0.04));
  // A stroke reaches half its width beyond the path, so an outline needs extra room. At size 256
  // the line is 10 wide and the margin 13 + 10 = 23, which leaves a side of 210.
  const margin = Math.round(size * 0.05) + (outline ? context.lineWidth : 0);
  const side = size - 2 * margin;

  if (args.shape === 'ring') {
    context.strokeStyle = fill;
    context.lineWidth = Math.max(context.lineWidth, Math.round(size * 0.14));
    context.stroke(circle(size / 2, (side - context.lineWidth) / 2));
  } else {
    const path = outlineOf(stringOr(args.shape), margin, side);
    context.fill(path);
    // Stroked after the fill, which would otherwise cover the inner half of the line.
    if (outline) context.stroke(path);
  }
  return encodePng(canvas);
}

/** Six digits, with or without "#". */
function colourIn(value: unknown): string | undefined {
  const text = stringOr(value).trim();
  // The length is checked first, so a short form such as "#fff" counts as no colour and the
  // caller's fallback applies.
  const colour = text.replace('#', '').length === 6 ? parseHexColour(text) : null;
  return colour ? formatHexColour(colour) : undefined;
}

function outlineOf(shape: string, start: number, side: number): Path2D {
  const centre = start + side / 2;
  const end = start + side;
  const path = new Path2D();
  switch (shape) {
    case 'rect':
      path.rect(start, start, side, side);
      return path;
    case 'rounded_rect':
      path.roundRect(start, start, side, side, Math.round(side * 0.18));
      return path;
    case 'triangle':
      return polygon([
        [centre, start],
        [end, end],
        [start, end],
      ]);
    case 'star':
      return polygon(
        Array.from({ length: 10 }, (_, corner) => {
          // Ten corners lie 36 degrees apart, starting straight up. Even ones sit on the full
          // radius and odd ones at 0.45 of it, which gives five points.
          const angle = (corner * Math.PI) / 5 - Math.PI / 2;
          const radius = (side / 2) * (corner % 2 === 0 ? 1 : 0.45);
          return [centre + Math.cos(angle) * radius, centre + Math.sin(angle) * radius];
        }),
      );
    default:
      // Takes in a missing or unknown shape as well, so something is drawn in every case.
      return circle(centre, side / 2);
  }
}

function circle(centre: number, radius: number): Path2D {
  const path = new Path2D();
  path.arc(centre, centre, radius, 0, 2 * Math.PI);
  return path;
}

function polygon(corners: readonly (readonly [number, number])[]): Path2D {
  const path = new Path2D();
  // On an empty path the first lineTo only sets the starting point, so no moveTo is needed.
  for (const [x, y] of corners) path.lineTo(x, y);
  path.closePath();
  return path;
}
