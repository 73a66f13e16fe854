/*
 * Draws the guides that lie over the reshaped face, in canvas pixels. The functions keep no state
 * and paint straight onto the context they are given, so later calls lie on top. Each sets its own
 * colours and line widths; those that change the dash or the alpha also restore the context, as
 * these would otherwise carry over to the next drawing.
 */
import type { Vec2 } from '../../../document/filterManifest';
import { meshTriangles, type ReferenceFace, reshapeCanvasSize } from '../faces/referenceFaces';
import type { ReshapeBrush } from '../reshape2dAsset';
import type { ReshapeEditorState } from '../reshapeEditor';

const ringColours: Readonly<Record<ReshapeBrush, string>> = {
  bloat: 'rgba(120, 255, 170, 0.9)',
  shrink: 'rgba(255, 170, 120, 0.9)',
  drag: 'rgba(200, 160, 255, 0.9)',
};

type Paint = CanvasRenderingContext2D;

/** The mesh and the dots lie where the face is unwarped: that is where strokes land. */
export function drawLandmarks(
  paint: Paint,
  { fit: { landmarks } }: ReferenceFace,
  { showMesh, showLandmarks }: Pick<ReshapeEditorState, 'showMesh' | 'showLandmarks'>,
): void {
  if (showMesh) {
    // One path for the whole mesh, stroked once, so that edges shared by two triangles don't come
    // out denser in the translucent colour.
    paint.beginPath();
    for (const triangle of meshTriangles) {
      const [a, b, c] = triangle;
      paint.moveTo(...landmarks[a]!);
      paint.lineTo(...landmarks[b]!);
      paint.lineTo(...landmarks[c]!);
      paint.closePath();
    }
    paint.strokeStyle = 'rgba(120, 180, 255, 0.6)';
    paint.lineWidth = 0.75;
    paint.stroke();
  }
  if (showLandmarks) {
    paint.fillStyle = 'rgba(255, 90, 90, 0.75)';
    for (const [x, y] of landmarks) {
      paint.beginPath();
      paint.arc(x, y, 1.5, 0, Math.PI * 2);
      paint.fill();
    }
  }
}

export function drawSymmetryLine(paint: Paint, { symmetryX }: ReferenceFace): void {
  paint.save();
  paint.setLineDash([6, 5]);
  paint.strokeStyle = 'rgba(90, 170, 255, 0.85)';
  paint.lineWidth = 1;
  paint.beginPath();
  paint.moveTo(symmetryX, 0);
  paint.lineTo(symmetryX, reshapeCanvasSize);
  paint.stroke();
  paint.restore();
}

/** The brush's reach, and fainter where a symmetric feature repeats it. */
export function drawBrushRing(
  paint: Paint,
  { fit, symmetryX }: ReferenceFace,
  { tool, brushRadius }: Pick<ReshapeEditorState, 'tool' | 'brushRadius'>,
  [x, y]: Vec2,
): void {
  const ring = (centre: number) => {
    paint.beginPath();
    // The radius is in face widths: 0.28 on a face 200 pixels wide gives 56 pixels.
    paint.arc(centre, y, brushRadius * fit.faceWidthPx, 0, Math.PI * 2);
    paint.stroke();
  };
  paint.save();
  paint.strokeStyle = ringColours[tool];
  paint.lineWidth = 1.5;
  ring(x);
  paint.globalAlpha = 0.4;
  // Mirrored at the midline: with symmetryX at 384, a pointer at 300 repeats at 468.
  ring(2 * symmetryX - x);
  paint.restore();
}

export function drawDragArrow(paint: Paint, from: Vec2, to: Vec2): void {
  // Points from the tip back to the start. For an arrow from (0, 0) to (10, 0) it is π, and the
  // barbs end near (0.8, 3.9) and (0.8, -3.9).
  const back = Math.atan2(from[1] - to[1], from[0] - to[0]);
  paint.strokeStyle = 'rgba(200, 160, 255, 0.95)';
  paint.lineWidth = 2;
  paint.beginPath();
  paint.moveTo(...from);
  paint.lineTo(...to);
  for (const angle of [back - 0.4, back + 0.4]) {
    paint.moveTo(...to);
    paint.lineTo(to[0] + 10 * Math.cos(angle), to[1] + 10 * Math.sin(angle));
  }
  paint.stroke();
}
