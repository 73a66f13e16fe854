/*
 * Turns the author's brushed warp into a function that moves one place at a time. The warp is
 * worked out once for a coarse grid over the picture, in pixels, and the returned function blends
 * the shifts of the four grid points around a place given in fractions. If the landmarks cannot be
 * fitted, the result is null and nothing moves.
 */
import { buildReshapeWarpGrid, fitDetectedLandmarks } from '../../../../face/reshape/landmarkWarp';
import type { Reshape2dAsset } from '../../../../face/reshape/reshape2dAsset';
import type { MovePlace } from '../gl/warpGrid';
import type { FaceReading } from '../sight/faceReading';

/**
 * Counts cells, so there are 21 grid points across and 25 down.
 */
const columns = 20;
const rows = 24;

/** How the author's brushed warp moves the picture around this face. */
export function brushedMove(
  asset: Reshape2dAsset,
  { points2D, pointCount }: FaceReading,
  width: number,
  height: number,
): MovePlace | null {
  const fit = fitDetectedLandmarks(points2D, pointCount, width, height);
  if (!fit) return null;
  const { srcXY, dstXY } = buildReshapeWarpGrid(asset, fit, columns, rows);
  const shift = (column: number, row: number, axis: 0 | 1) => {
    // Points lie row by row, x before y: column 2, row 1, axis 1 is at (1 * 21 + 2) * 2 + 1 = 47.
    const at = (row * (columns + 1) + column) * 2 + axis;
    return dstXY[at]! - srcXY[at]!;
  };
  return (x, y, to) => {
    const [across, down] = [x * columns, y * rows];
    // The clamp keeps column + 1 inside the grid. At x = 1, `across` is 20, the column stays 19
    // and `right` is 1, which gives the last point its full weight.
    const column = Math.min(columns - 1, Math.max(0, Math.floor(across)));
    const row = Math.min(rows - 1, Math.max(0, Math.floor(down)));
    const [right, below] = [across - column, down - row];
    const between = (axis: 0 | 1) =>
      (1 - below) *
        ((1 - right) * shift(column, row, axis) + right * shift(column + 1, row, axis)) +
      below *
        ((1 - right) * shift(column, row + 1, axis) + right * shift(column + 1, row + 1, axis));
    to.x = x + between(0) / width;
    to.y = y + between(1) / height;
  };
}
