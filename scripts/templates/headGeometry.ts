/*
 * Builds the portrait's head from the coarse canonical mesh. The expression moves the coarse
 * vertices first and two subdivisions follow, so the new vertices are made from the moved face.
 * Texture coordinates come last, because they are read from the final positions.
 */
import { BufferAttribute, type BufferGeometry, MathUtils } from 'three';
import { buildHeadOccluderGeometry } from '../../scene/geometry/faceGeometries';
import type { Expression } from './expression';
import { skinArea } from './skin';
import { subdivide } from './subdivide';

const { smoothstep } = MathUtils;

/** The canonical head with an expression, rounder than its few triangles. */
export function buildHead(expression: Expression): BufferGeometry {
  const coarse = buildHeadOccluderGeometry();
  moveFace(coarse, expression);
  const geometry = subdivide(subdivide(coarse));
  const vertices = geometry.getAttribute('position');
  const uvs = new Float32Array(vertices.count * 2);
  // The skin is projected straight from the front: x and y alone choose the texture place, and
  // points at different depths share it.
  for (let i = 0; i < vertices.count; i++) {
    uvs[i * 2] = (vertices.getX(i) - skinArea.left) / skinArea.width;
    uvs[i * 2 + 1] = (vertices.getY(i) - skinArea.bottom) / skinArea.height;
  }
  return geometry.setAttribute('uv', new BufferAttribute(uvs, 2));
}

function moveFace(geometry: BufferGeometry, { smile, open }: Expression) {
  // The tables behind the geometry are shared.
  const vertices = geometry.getAttribute('position').clone();
  // 1 at the centre, about 0.37 at one radius, and close to 0 beyond two.
  const bump = (distance: number, radius: number) => Math.exp(-((distance / radius) ** 2));
  for (let i = 0; i < vertices.count; i++) {
    const [x, y, z] = [vertices.getX(i), vertices.getY(i), vertices.getZ(i)];
    if (z < 0) continue;
    const corner = smile * bump(Math.abs(x) - 2.6, 1.3) * bump(y + 4.4, 1.3);
    const cheek = smile * bump(Math.abs(x) - 4.3, 1.7) * bump(y + 0.8, 1.6);
    const jaw = open * jawShare(Math.abs(x), y) * smoothstep(z, 0, 3);
    // The sign of x mirrors the sideways push and leaves the midline in place. A full smile moves
    // the mouth corner at 2.6, -4.4 about 0.35 outwards and 0.6 up.
    vertices.setXYZ(
      i,
      x + Math.sign(x) * (corner * 0.35 - jaw * 0.15),
      y + corner * 0.6 + cheek * 0.15 - jaw * 1.5,
      z + cheek * 0.3 - corner * 0.15 - jaw * 0.4,
    );
  }
  geometry.setAttribute('position', vertices);
}

/** How far a place goes with the jaw: all of the lower lip, none of the upper, the cheeks in between. */
function jawShare(aside: number, y: number): number {
  // At the middle of the mouth a point at y -5 moves fully with the jaw; 3 to the side, one at y
  // -5.25 gets half of 0.85.
  const lips = 1 - smoothstep(y, -4.42, -4.2);
  const cheeks = 0.85 * (1 - smoothstep(y, -8, -2.5));
  return MathUtils.lerp(lips, cheeks, smoothstep(aside, 1.9, 2.9));
}
