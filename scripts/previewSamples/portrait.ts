/*
 * Paints a portrait onto a canvas context in layers, from the wall behind to the hair in front.
 * One head, made from the pose, is shared by body, face and hair, so that they agree on where it
 * is. Nothing is returned; the result is what stays on the context.
 */
import { drawBody } from './body';
import { blurred, type Context, ellipse } from './brush';
import type { Expression } from './expression';
import { drawFace } from './face';
import { drawBackHair, drawFrontHair } from './hair';
import { createHead, type HeadPose } from './head';
import { pictureHeight, pictureWidth } from './picture';

/** The sample face of the engine preview: a friendly drawn person in natural proportions. */
export function drawPortrait(context: Context, pose: HeadPose, expression: Expression) {
  const head = createHead(pose);
  drawRoom(context);
  // Later layers cover earlier ones, so this hair must come before body and face.
  drawBackHair(context, head);
  drawBody(context, head);
  drawFace(context, head, expression);
  drawFrontHair(context, head);
}

function drawRoom(context: Context) {
  const wall = context.createLinearGradient(0, 0, pictureWidth, pictureHeight);
  wall.addColorStop(0, '#e9dccb');
  wall.addColorStop(0.55, '#cdbfae');
  wall.addColorStop(1, '#9d9389');
  context.fillStyle = wall;
  context.fillRect(0, 0, pictureWidth, pictureHeight);
  blurred(context, 70, () => {
    context.fillStyle = '#fff6e4b0';
    // Starts left of the picture, so mainly the right edge, at -60 + 330 = 270, shows its blur.
    context.fillRect(-60, 120, 330, 1000);
    context.fillStyle = '#7f9a86a8';
    ellipse(context, 960, 880, 210, 420);
    context.fillStyle = '#5f7f6f80';
    ellipse(context, 1040, 1120, 170, 330);
  });
}
