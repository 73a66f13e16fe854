/*
 * Makes a face picture in the canonical texture layout by warping a rendered portrait. The
 * portrait's landmarks and the canonical texture positions form pairs of points, which drive a
 * moving least squares warp. That warp is evaluated only at the nodes of a grid, and the picture
 * is drawn cell by cell through it. The result is made at twice the final size and scaled down.
 */
import type { Vec2 } from '../../document/filterManifest';
import { drawWarpGrid } from '../../face/reshape/drawWarpGrid';
import { templateUvToImage } from '../../face/reshape/faces/templateMapping';
import { mlsWarpPoint } from '../../face/reshape/landmarkWarp';
import { CANONICAL_FACE_UVS } from '../../scene/geometry/canonicalFaceMesh';
import { LANDMARK_GROUPS } from '../../scene/geometry/faceLandmarks';
import { canvasFile, scaled } from './canvasFile';
import { smiling } from './expression';
import { auburn, takePortrait } from './portrait';

const size = 768;
const oversampling = 2;
/**
 * Cells along each side, which makes 97 by 97 nodes.
 */
const cells = 96;
/** In pixels of the portrait. */
const softness = 12;

/** A face whose features lie where the canonical face has them in its texture space. */
export function templateFace(): Promise<Uint8Array> {
  const { picture, landmarks } = takePortrait({
    looks: auburn,
    shirt: '#2f7f78',
    backdrop: ['#cfd6de', '#8e9aa8'],
    frame: { height: 27, middle: 0.5 },
    expression: { ...smiling, smile: 0.3 },
  });
  const side = size * oversampling;
  // The two lists are matched by position, so landmarks and canonical coordinates need the same
  // order and count, and both outlines are filled in the same way.
  const from = withFullOutline(
    landmarks.map(([x, y]): Vec2 => [x * picture.width, y * picture.height]),
  );
  const to = withFullOutline(
    CANONICAL_FACE_UVS.map((uv): Vec2 => {
      const [x, y] = templateUvToImage(uv);
      return [x * side, y * side];
    }),
  );
  const grid = {
    cols: cells,
    rows: cells,
    w: picture.width,
    h: picture.height,
    srcXY: new Float32Array(2 * (cells + 1) ** 2),
    dstXY: new Float32Array(2 * (cells + 1) ** 2),
  };
  // Nodes are stored row by row as x, y pairs: at = 200 is node 100, which is column 3 of row 1.
  for (let at = 0; at < grid.srcXY.length; at += 2) {
    const column = (at / 2) % (cells + 1);
    const row = Math.floor(at / 2 / (cells + 1));
    const point: Vec2 = [(column / cells) * picture.width, (row / cells) * picture.height];
    grid.srcXY.set(point, at);
    // Sources are in pixels of the portrait, targets in pixels of the enlarged square. The
    // softness is passed squared.
    grid.dstXY.set(mlsWarpPoint(point, from, to, softness ** 2), at);
  }
  const canvas = new OffscreenCanvas(side, side);
  drawWarpGrid(canvas.getContext('2d')!, picture, grid);
  return canvasFile(scaled(canvas, size, size));
}

/** Points between those of the outline keep it from fraying where it is stretched. */
function withFullOutline(points: readonly Vec2[]): Vec2[] {
  const outline = LANDMARK_GROUPS.FACE_OVAL;
  const between = outline.flatMap((index, at) => {
    const [x, y] = points[index]!;
    // The remainder leads from the last outline point back to the first, so the ring is closed.
    const [nextX, nextY] = points[outline[(at + 1) % outline.length]!]!;
    return Array.from({ length: 11 }, (_, i): Vec2 => {
      // Shares run from 1/12 to 11/12, as the ends are already in the list.
      const share = (i + 1) / 12;
      return [x + (nextX - x) * share, y + (nextY - y) * share];
    });
  });
  // Appended at the end, so that the landmarks keep their indices.
  return [...points, ...between];
}
