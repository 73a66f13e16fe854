/*
 * Turns a frame number or the photo into a JPEG in base64. The sitting and its blurred room are
 * set up once, as the module loads; each call then looks up a pose and expression, takes the
 * picture and encodes it.
 */
import { toBase64 } from '../../base/base64';
import { canvasFile } from '../templates/canvasFile';
import { auburn, beginSitting } from '../templates/portrait';
import { photo, poseAt } from './performance';

export { frameCount, framesPerSecond } from './performance';

/**
 * Has to stand above takePicture, as drawRoom reads it while the module loads.
 */
const size = { width: 1080, height: 1920 };

const takePicture = beginSitting({
  looks: auburn,
  shirt: '#2f7f78',
  backdrop: drawRoom(),
  size,
  frame: { height: 45, middle: -0.5 },
});

/** A frame of the video, or the photo, as base64 text of a JPEG file. */
export async function drawFrame(frame: number | 'photo', quality: number): Promise<string> {
  const { pose, expression } = frame === 'photo' ? photo : poseAt(frame);
  return toBase64(await canvasFile(takePicture(pose, expression).picture, 'image/jpeg', quality));
}

/** A window and a plant, out of focus. */
function drawRoom(): OffscreenCanvas {
  const { width, height } = size;
  const canvas = new OffscreenCanvas(width, height);
  const paint = canvas.getContext('2d')!;
  const wall = paint.createLinearGradient(0, 0, width, height);
  wall.addColorStop(0, '#e9dccb');
  wall.addColorStop(0.55, '#cdbfae');
  wall.addColorStop(1, '#9d9389');
  paint.fillStyle = wall;
  paint.fillRect(0, 0, width, height);
  // Set after the wall is filled, so the blur softens only the window and the leaves.
  paint.filter = 'blur(70px)';
  paint.fillStyle = '#fff6e4b0';
  // Starts left of the canvas, so the window's blurred left edge stays mostly out of view.
  paint.fillRect(-60, 120, 330, 1000);
  const leaves = (x: number, y: number, across: number, down: number, colour: string) => {
    paint.fillStyle = colour;
    paint.beginPath();
    paint.ellipse(x, y, across, down, 0, 0, Math.PI * 2);
    paint.fill();
  };
  leaves(960, 880, 210, 420, '#7f9a86a8');
  leaves(1040, 1120, 170, 330, '#5f7f6f80');
  return canvas;
}
