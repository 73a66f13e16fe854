/*
 * Shared canvas helpers: shapes and gradients, and wrappers that confine a clip or filter to what
 * their callback draws.
 */
import type { Head } from './head';

export type Context = CanvasRenderingContext2D;

export function verticalGradient(
  context: Context,
  { place }: Head,
  from: number,
  to: number,
  colours: readonly string[],
): CanvasGradient {
  const [x1, y1] = place([0, from, 0]);
  const [x2, y2] = place([0, to, 0]);
  const gradient = context.createLinearGradient(x1, y1, x2, y2);
  for (const [index, colour] of colours.entries()) {
    // Spaces the colours evenly: three land at 0, 0.5 and 1. It takes at least two, as one gives 0
    // / 0, which addColorStop rejects.
    gradient.addColorStop(index / (colours.length - 1), colour);
  }
  return gradient;
}

export function ellipse(
  context: Context,
  x: number,
  y: number,
  radiusX: number,
  radiusY: number,
): void {
  context.beginPath();
  // A canvas throws on a negative radius.
  context.ellipse(x, y, Math.abs(radiusX), Math.abs(radiusY), 0, 0, Math.PI * 2);
  context.fill();
}

export function clipped(context: Context, path: Path2D, draw: () => void): void {
  context.save();
  // A clip can only shrink; restoring the saved state lifts it.
  context.clip(path);
  draw();
  context.restore();
}

export function blurred(context: Context, radius: number, draw: () => void): void {
  context.save();
  context.filter = `blur(${radius}px)`;
  draw();
  context.restore();
}
