/*
 * Draws the game's two sprites, the bird and the pipe, with canvas paths and gradients. The draw
 * functions return canvases, which the game's preview places in its scene, while the file
 * functions encode the same drawings as image bytes. The bird is built up from back to front, so
 * the order of its shapes decides what covers what. The pipe is one row of light stretched over
 * rounded sections.
 */
import { canvasFile, scaled } from './canvasFile';
import { pngFile } from './pngFile';

const birdSize = 256;

export const birdFile = () => canvasFile(scaled(drawBird(), birdSize, birdSize));

/** A round bird that flies to the right, 200 units wide and high. */
export function drawBird(): OffscreenCanvas {
  // The canvas has four times the sprite's size, 1024 pixels, and the scale of 5.12 lets the paths
  // below keep to their 200 units. `birdFile` shrinks the result to 256.
  const canvas = new OffscreenCanvas(birdSize * 4, birdSize * 4);
  const paint = canvas.getContext('2d')!;
  paint.scale((birdSize * 4) / 200, (birdSize * 4) / 200);
  paint.lineJoin = paint.lineCap = 'round';
  const outline = '#5a2a14';
  // Fills a path and then outlines it. A `line` of 0 has to skip the stroke, because a canvas
  // ignores a line width of 0 and would stroke with the previous one.
  const shape = (path: string, fill: string | CanvasGradient, line = 5) => {
    const outlined = new Path2D(path);
    paint.fillStyle = fill;
    paint.fill(outlined);
    paint.strokeStyle = outline;
    paint.lineWidth = line;
    if (line) paint.stroke(outlined);
  };
  // A vertical gradient with its colours evenly spaced, so three of them sit at 0, 0.5 and 1. It
  // needs at least two, since one would divide 0 by 0.
  const fade = (y0: number, y1: number, ...colours: readonly string[]) => {
    const gradient = paint.createLinearGradient(0, y0, 0, y1);
    colours.forEach((colour, i) => {
      gradient.addColorStop(i / (colours.length - 1), colour);
    });
    return gradient;
  };

  shape(
    'M44 104 C26 84 10 84 8 92 C6 100 14 104 20 106 C8 108 4 118 12 124 C22 131 38 126 48 118Z',
    fade(84, 128, '#ff9d2e', '#e8641b'),
  );
  shape(
    'M96 34 C92 16 104 8 110 14 C114 8 126 10 122 20 C130 20 130 30 122 36Z',
    fade(8, 40, '#ffb63d', '#f3831f'),
  );
  const body =
    'M38 106 C38 62 70 32 110 32 C150 32 176 62 176 102 C176 144 146 172 106 172 C64 172 38 146 38 106Z';
  shape(body, fade(32, 172, '#ffe45c', '#ffc72e', '#f79a1d'));

  paint.save();
  // The belly, the gloss and the cheek reach past the body or close to its edge. The clip trims
  // them until `restore` lifts it.
  paint.clip(new Path2D(body));
  shape(
    'M70 150 C84 118 150 112 178 132 L178 190 L60 190Z',
    fade(118, 172, '#fff6d8', '#ffdf9a'),
    0,
  );
  paint.fillStyle = '#ffffff66';
  paint.beginPath();
  paint.ellipse(88, 54, 30, 12, -0.5, 0, Math.PI * 2);
  paint.fill();
  paint.fillStyle = '#ff7d5a66';
  paint.beginPath();
  paint.ellipse(126, 117, 13, 9, 0, 0, Math.PI * 2);
  paint.fill();
  paint.restore();
  // The belly has covered the inner half of the outline, so the body is stroked again with a
  // transparent fill.
  shape(body, '#0000');

  shape(
    'M152 92 C172 84 194 92 196 102 C188 108 170 110 154 108Z',
    fade(86, 108, '#ff9a3c', '#f26a1b'),
  );
  shape(
    'M154 108 C170 110 182 108 188 107 C184 120 166 124 153 117Z',
    fade(108, 122, '#e2561a', '#c94312'),
  );

  paint.fillStyle = '#fff';
  paint.strokeStyle = outline;
  paint.lineWidth = 4.5;
  paint.beginPath();
  paint.ellipse(134, 80, 22, 25, 0, 0, Math.PI * 2);
  paint.fill();
  paint.stroke();
  paint.fillStyle = '#2a1620';
  paint.beginPath();
  paint.ellipse(141, 82, 12, 15, 0, 0, Math.PI * 2);
  paint.fill();
  paint.fillStyle = '#fff';
  paint.beginPath();
  paint.arc(145, 75, 5, 0, Math.PI * 2);
  // A line joins this arc to the one before, but it encloses no area, so a single fill gives two
  // separate dots.
  paint.arc(136, 89, 2.6, 0, Math.PI * 2);
  paint.fill();

  shape(
    'M104 112 C92 92 54 84 30 104 C34 112 40 114 44 114 C38 122 46 130 54 128 C54 138 66 142 74 137 C92 142 106 130 104 112Z',
    fade(92, 140, '#fff0a0', '#ffb52a', '#f08a1c'),
  );
  paint.lineWidth = 3.5;
  paint.stroke(new Path2D('M52 113 C62 112 70 112 78 109 M62 126 C70 125 78 122 84 118'));
  return canvas;
}

const pipeWidth = 160;
const pipeHeight = 512;
const capHeight = 38;
const shadow = '#2b1a5c';

/** Light across the pipe. Every row of the pipe is this one, which keeps the file small. */
function glazedRow(width: number): OffscreenCanvas {
  const row = new OffscreenCanvas(width, 1);
  const paint = row.getContext('2d')!;
  const light = paint.createLinearGradient(0, 0, width, 0);
  const colours = ['#5b3fb0', '#8a68e0', '#d9c7ff', '#a585f2', '#8562dc', '#6a49c4', '#47309a'];
  colours.forEach((colour, i) => {
    light.addColorStop(i / (colours.length - 1), colour);
  });
  paint.fillStyle = light;
  paint.fillRect(0, 0, width, 1);
  return row;
}

export function pipeFile(): Uint8Array {
  // Asking for the context again returns the one `drawPipe` painted with, and its pixels come as
  // four bytes each, red, green, blue and alpha.
  const pixels = drawPipe().getContext('2d')!.getImageData(0, 0, pipeWidth, pipeHeight).data;
  return pngFile(pipeWidth, pipeHeight, 4, pixels);
}

/** A pipe with a lip at both ends, since one picture stands below the gap and hangs above it. */
export function drawPipe(): OffscreenCanvas {
  const canvas = new OffscreenCanvas(pipeWidth, pipeHeight);
  const paint = canvas.getContext('2d')!;
  // A dark rounded box with the glaze set 4 pixels inside it, so that the dark colour remains as a
  // border.
  const section = (x: number, y: number, width: number, height: number) => {
    paint.fillStyle = shadow;
    paint.beginPath();
    paint.roundRect(x, y, width, height, 7);
    paint.fill();
    // The row is half as wide as its place: 76 pixels stretch to 152 for a lip. Without smoothing
    // each becomes a crisp column two pixels wide.
    paint.imageSmoothingEnabled = false;
    paint.drawImage(glazedRow((width - 8) / 2), x + 4, y + 4, width - 8, height - 8);
  };
  section(12, 10, pipeWidth - 24, pipeHeight - 20);
  for (const top of [0, pipeHeight - capHeight]) {
    paint.fillStyle = '#55399f';
    // The shaded strip lies on the side of the lip that faces the middle: from 38 to 44 at the
    // top, from 468 to 474 at the bottom.
    paint.fillRect(16, top ? top - 6 : capHeight, pipeWidth - 32, 6);
    section(0, top, pipeWidth, capHeight);
  }
  // Rings where the pipe is joined.
  for (const y of [178, 330]) {
    paint.fillStyle = '#55399f';
    paint.fillRect(16, y, pipeWidth - 32, 3);
    paint.fillStyle = '#b79df6';
    paint.fillRect(16, y + 3, pipeWidth - 32, 2);
  }
  return canvas;
}
