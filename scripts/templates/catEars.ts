import { canvasFile, scaled } from './canvasFile';
import { seededRandom } from './random';

// The layer's box on the face is 1.383 times as wide as high; so is the picture.
const width = 830;
const height = 600;
const oversampling = 2;

/** How far the ears are turned out in each frame; they twitch and come back. */
const twitch = [0, 0.45, 1, 0.45, 0];

type Point = readonly [x: number, y: number];

/** A place on the ear: `across` from -1 at the outer edge to 1 at the inner one, `up` 0 to 1. */
type Place = (across: number, up: number) => Point;

export const catEarsFrame = (frame: number) =>
  canvasFile(scaled(drawCatEars(twitch[frame]!), width, height));

export function drawCatEars(turn: number): OffscreenCanvas {
  const canvas = new OffscreenCanvas(width * oversampling, height * oversampling);
  const paint = canvas.getContext('2d')!;
  paint.scale(oversampling, oversampling);
  paint.lineCap = 'round';
  for (const side of [-1, 1]) {
    paint.save();
    paint.translate(width / 2 + side * 186, 268);
    // The drawing is of the ear on the right; the other is its mirror picture.
    paint.scale(side * 1.2, 1.2);
    paint.rotate(0.2 + turn * 0.16);
    drawEar(paint, earShape(turn), side);
    paint.restore();
  }
  return canvas;
}

/** A leaf on its end, bent outwards a little more the further the ear is turned. */
function earShape(turn: number): Place {
  return (across, up) => {
    const halfWidth =
      88 * (1 - up) ** 0.86 * (1 + 0.62 * Math.sin(Math.min(up * 1.9, Math.PI / 2)));
    const bend = (14 + turn * 16) * up * up;
    return [across * halfWidth * (1 - turn * 0.1) + bend, -up * 206 + (1 - across * across) * 7];
  };
}

function drawEar(paint: OffscreenCanvasRenderingContext2D, place: Place, side: number) {
  const random = seededRandom(23);
  const strand = (from: Point, angle: number, length: number, thick: number, colour: string) => {
    const [x, y] = from;
    const bow = (random() - 0.5) * length * 0.35;
    const [dx, dy] = [Math.sin(angle), -Math.cos(angle)];
    paint.strokeStyle = colour;
    paint.lineWidth = thick;
    paint.beginPath();
    paint.moveTo(x, y);
    paint.quadraticCurveTo(
      x + dx * length * 0.55 - dy * bow,
      y + dy * length * 0.55 + dx * bow,
      x + dx * length,
      y + dy * length,
    );
    paint.stroke();
  };
  // From the tip down: each hair lies over the roots of those above it.
  const coat = (count: number, hair: (up: number) => void) => {
    for (let i = 0; i < count; i++) hair(1 - i / count);
  };

  coat(9000, (up) => {
    // Thinner towards the foot, where the wearer's own hair shows through.
    if (up < 0.13 && random() > up / 0.13) return;
    const across = (random() * 2 - 1) * 0.99;
    const light = 0.62 + 0.3 * up - across * side * 0.14 + (random() - 0.5) * 0.24;
    const lean = across * (0.62 - up * 0.95) + (random() - 0.5) * 0.36;
    strand(place(across, up * 0.96), lean, 9 + random() * 11, 1.1, fur(light, 1));
  });

  const hollow: Place = (across, up) => place(across * 0.74, 0.12 + up * 0.74);
  paint.save();
  paint.filter = `blur(${5 * oversampling}px)`;
  paint.beginPath();
  for (let i = 0; i <= 40; i++) paint.lineTo(...hollow(-1, i / 40));
  for (let i = 40; i >= 0; i--) paint.lineTo(...hollow(1, i / 40));
  const pink = paint.createLinearGradient(0, -165, 0, 10);
  pink.addColorStop(0, '#f9b9b8');
  pink.addColorStop(0.5, '#ee9297');
  pink.addColorStop(1, '#b9606c');
  paint.fillStyle = pink;
  paint.fill();
  paint.restore();

  // Down on the skin, then the long tufts that grow in from both edges.
  coat(900, (up) => {
    const across = (random() * 2 - 1) * 0.95;
    const colour = `hsl(${352 + random() * 8} 75% ${72 + random() * 14}% / 0.5)`;
    strand(hollow(across, up), (random() - 0.5) * 0.5, 9 + random() * 9, 1, colour);
  });
  coat(760, (up) => {
    const edge = random() < 0.3 ? 1 : -1;
    const from = hollow(edge * (0.9 + random() * 0.25), up * 0.72);
    const length = (edge < 0 ? 26 + random() * 34 : 14 + random() * 20) * (1 - up * 0.6);
    const lean = -edge * (0.2 + random() * 0.55);
    strand(from, lean, length, 1.2, fur(0.86 + random() * 0.16, 0.8));
  });

  // The foot of the ear runs out into single hairs, which lie on the wearer's own.
  for (let i = 0; i < 520; i++) {
    const across = random() * 2 - 1;
    const root = place(across * 0.95, 0.03 + random() * 0.11);
    const lean = Math.PI - across * 0.45 + (random() - 0.5) * 0.7;
    strand(root, lean, 8 + random() ** 1.8 * 34, 0.9, fur(0.6 + random() * 0.36, 1));
  }
}

/** Cream fur; shadows turn warm and rosy instead of grey. */
function fur(light: number, opacity: number): string {
  const level = Math.min(Math.max(light, 0.3), 1);
  return `hsl(${18 + level * 16} ${28 + level * 34}% ${46 + level * 50}% / ${opacity})`;
}
