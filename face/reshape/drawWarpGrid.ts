import type { ReshapeWarpGrid } from './landmarkWarp';

type Paint = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;

/**
 * How far a triangle's corners reach beyond it, in pixels, because its soft edges would show as seams.
 * The long edge of half a cell moves by a third of it, and has to cover its neighbour's last pixel.
 */
const trianglePush = 2;

/** Draws the image as the grid warps it. The image is as large as the grid says. */
export function drawWarpGrid(paint: Paint, image: CanvasImageSource, grid: ReshapeWarpGrid): void {
  const { cols, rows } = grid;
  paint.save();
  for (let row = 0; row < rows; row += 1) {
    for (let column = 0; column < cols; column += 1) {
      const topLeft = row * (cols + 1) + column;
      const bottomLeft = topLeft + cols + 1;
      drawWarpedTriangle(paint, image, grid, topLeft, topLeft + 1, bottomLeft);
      drawWarpedTriangle(paint, image, grid, topLeft + 1, bottomLeft + 1, bottomLeft);
    }
  }
  paint.restore();
}

/** The corners are vertices of the grid. */
export function drawWarpedTriangle(
  paint: Paint,
  image: CanvasImageSource,
  { srcXY, dstXY }: ReshapeWarpGrid,
  a: number,
  b: number,
  c: number,
): void {
  const [ax, ay] = [srcXY[a * 2]!, srcXY[a * 2 + 1]!];
  const [bx, by] = [srcXY[b * 2]! - ax, srcXY[b * 2 + 1]! - ay];
  const [cx, cy] = [srcXY[c * 2]! - ax, srcXY[c * 2 + 1]! - ay];
  const area = bx * cy - by * cx;
  if (Math.abs(area) < 0.000001) return;

  const middleX = (dstXY[a * 2]! + dstXY[b * 2]! + dstXY[c * 2]!) / 3;
  const middleY = (dstXY[a * 2 + 1]! + dstXY[b * 2 + 1]! + dstXY[c * 2 + 1]!) / 3;
  const pushed = (vertex: number): readonly [number, number] => {
    const [x, y] = [dstXY[vertex * 2]!, dstXY[vertex * 2 + 1]!];
    const distance = Math.hypot(x - middleX, y - middleY);
    const push = distance > 0 ? trianglePush / distance : 0;
    return [x + (x - middleX) * push, y + (y - middleY) * push];
  };

  paint.save();
  paint.beginPath();
  paint.moveTo(...pushed(a));
  paint.lineTo(...pushed(b));
  paint.lineTo(...pushed(c));
  paint.closePath();
  paint.clip();
  const along = (axis: 0 | 1) => {
    const start = dstXY[a * 2 + axis]!;
    const [toB, toC] = [dstXY[b * 2 + axis]! - start, dstXY[c * 2 + axis]! - start];
    const x = (toB * cy - toC * by) / area;
    const y = (toC * bx - toB * cx) / area;
    return { x, y, start: start - x * ax - y * ay };
  };
  const [right, down] = [along(0), along(1)];
  paint.transform(right.x, down.x, right.y, down.y, right.start, down.start);
  paint.drawImage(image, 0, 0);
  paint.restore();
}
