/*
 * Paints the neck and a knitted sweater below a posed head. Neck points from place follow the
 * head, while those from at hang on the sweater's collar. The neck is filled before the cloth so
 * that the sweater covers its lower edge, and drawKnit comes last, clipped to the cloth.
 */
import { type Context, clipped } from './brush';
import type { Head, PicturePoint } from './head';
import { smoothLine, smoothShape } from './paths';
import { pictureWidth } from './picture';
import { skin } from './skin';

const knit = { light: '#3f8f8a', base: '#2b716f', shade: '#1b4f52' };

/** A place on the sweater, relative to the middle of its collar. */
type Cloth = (across: number, down: number) => PicturePoint;

export function drawBody(context: Context, { place, scale }: Head) {
  const [x, y] = place([0, 1.3, 0]);
  // The sweater takes up only 0.35 of the head's sideways shift: with this point 100 pixels right
  // of the middle, it moves by 35.
  const centre = pictureWidth / 2 + (x - pictureWidth / 2) * 0.35;
  const top = y + scale * 0.4;
  const at: Cloth = (across, down) => [centre + across * scale, top + down * scale];

  // The neck bends with the head.
  const neck = [
    place([-0.5, 0.9, 0]),
    at(-0.5, -0.05),
    at(-0.72, 0.3),
    at(0, 0.75),
    at(0.72, 0.3),
    at(0.5, -0.05),
    place([0.5, 0.9, 0]),
  ];
  const neckShade = context.createLinearGradient(0, y - scale * 0.2, 0, top + scale * 0.4);
  neckShade.addColorStop(0, skin.deep);
  neckShade.addColorStop(0.6, skin.shade);
  neckShade.addColorStop(1, skin.base);
  context.fillStyle = neckShade;
  context.fill(smoothShape(neck));

  const shoulders = smoothShape([
    at(-0.62, 0.06),
    at(-1.2, 0.3),
    at(-2, 0.62),
    at(-2.5, 1.5),
    at(-2.6, 4),
    at(2.6, 4),
    at(2.5, 1.5),
    at(2, 0.62),
    at(1.2, 0.3),
    at(0.62, 0.06),
    at(0.4, 0.42),
    at(0, 0.56),
    at(-0.4, 0.42),
  ]);
  const cloth = context.createLinearGradient(
    centre - scale * 2,
    top,
    centre + scale * 2,
    top + scale,
  );
  cloth.addColorStop(0, knit.light);
  cloth.addColorStop(0.5, knit.base);
  cloth.addColorStop(1, knit.shade);
  context.fillStyle = cloth;
  context.fill(shoulders);
  clipped(context, shoulders, () => drawKnit(context, at, scale));
}

function drawKnit(context: Context, at: Cloth, scale: number) {
  context.strokeStyle = '#0f3a3d30';
  context.lineWidth = scale * 0.02;
  // Ribs fan out downwards: the outermost is 1.56 scales from the middle at the top and 2.6 one
  // scale below.
  for (let rib = -26; rib <= 26; rib += 1) {
    context.stroke(smoothLine([at(rib * 0.06, 0), at(rib * 0.1, 1), at(rib * 0.115, 4)]));
  }
  // These are the neckline points of shoulders, so the clip cuts off the part of each stroke that
  // lies on the neck. Change both together.
  const collar = [at(-0.62, 0.06), at(-0.4, 0.42), at(0, 0.56), at(0.4, 0.42), at(0.62, 0.06)];
  context.lineCap = 'round';
  context.strokeStyle = knit.shade;
  context.lineWidth = scale * 0.2;
  context.stroke(smoothLine(collar));
  // Narrower than the stroke beneath, which leaves a dark rim of 0.025 scale.
  context.strokeStyle = knit.light;
  context.lineWidth = scale * 0.15;
  context.stroke(smoothLine(collar));
}
