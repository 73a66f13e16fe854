/*
 * Composes the game's preview card as a JPEG. It takes a portrait of the blinking player, scales
 * it to the card and paints over it from back to front: the pipes, the bird, then the score texts
 * where the manifest places them. The font has to be loaded and registered before any text is
 * drawn, or the canvas would fall back to another one.
 */
import hudFont from '../../templates/blinkflyer/assets/hud_font.ttf';
import manifest from '../../templates/blinkflyer/manifest.json';
import { canvasFile, scaled } from './canvasFile';
import { smiling } from './expression';
import { drawBird, drawPipe } from './gameSprites';
import { blond, previewSize, takePortrait } from './portrait';

const hud = { scoreText: '7', countdownText: '0:14', livesText: 'BLINKS 23' };

/** A moment of play: eyes shut for a flap, and the next gap ahead. */
export async function gamePreview(): Promise<Uint8Array> {
  const font = new FontFace('HUD', `url(${hudFont})`);
  document.fonts.add(await font.load());
  const { picture } = takePortrait({
    looks: blond,
    shirt: '#3d6fb4',
    backdrop: ['#bfe6f7', '#6cb4dd'],
    expression: { ...smiling, blink: 1 },
    frame: { height: 36, middle: 3 },
  });
  const { width, height } = previewSize;
  const canvas = scaled(picture, width, height);
  const paint = canvas.getContext('2d')!;

  const pipe = drawPipe();
  // The game's own proportions, on a screen of which the card shows the middle.
  const screen = 1.7 * height;
  // With a screen of 1.7 card heights the bird is 0.153 card heights wide, and a pipe of 1.19 is
  // longer than the card, so its far end runs off the edge.
  const [birdSize, pipeWidth, pipeHeight, half] = [0.09, 0.09, 0.7, 0.17].map(
    (share) => share * screen,
  ) as [number, number, number, number];
  const pair = (x: number, gap: number) => {
    for (const top of [gap * height - half - pipeHeight, gap * height + half]) {
      paint.drawImage(pipe, x * width - pipeWidth / 2, top, pipeWidth, pipeHeight);
    }
  };
  pair(0.1, 0.62);
  pair(0.87, 0.42);

  paint.save();
  paint.translate(0.285 * width, 0.47 * height);
  paint.rotate(-0.32);
  paint.shadowColor = '#0006';
  paint.shadowBlur = 18;
  paint.shadowOffsetY = 8;
  paint.drawImage(drawBird(), -birdSize / 2, -birdSize / 2, birdSize, birdSize);
  paint.restore();

  paint.textAlign = 'center';
  paint.textBaseline = 'middle';
  paint.shadowColor = '#0009';
  paint.shadowBlur = 6;
  paint.shadowOffsetY = 2;
  for (const { id, position, fontSize } of manifest.layers) {
    const text = hud[id as keyof typeof hud];
    // Layers that have no sample text in `hud` are left out.
    if (!text) continue;
    paint.font = `${fontSize}px HUD`;
    paint.fillStyle = '#fff';
    // The manifest counts y from the bottom and the canvas from the top, so 0.9 lands a tenth of
    // the height below the top edge.
    paint.fillText(text, position[0]! * width, (1 - position[1]!) * height);
  }
  return canvasFile(canvas, 'image/jpeg');
}
