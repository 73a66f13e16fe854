import { BufferAttribute, BufferGeometry, Color, Vector3 } from 'three';
import { seededRandom } from './random';

const skull = { centre: new Vector3(0, 4.7, -4.6), radius: new Vector3(8.1, 10.5, 9.7) };
const locks = 22_000;
/** How far one lock's colour stands out from its neighbours'. */
const variety = 0.6;
const segments = 32;

/**
 * A long bob, parted in the middle: one curved ribbon for each lock. Takes two materials, for the
 * outside and the inside.
 */
export function buildHair(colours: readonly string[]): BufferGeometry {
  const random = seededRandom(11);
  const palette = colours.map((colour) => new Color(colour));
  const base = palette[0]!;
  const positions: number[] = [];
  const normals: number[] = [];
  const tints: number[] = [];
  const triangles: number[] = [];
  for (let lock = 0; lock < locks; lock++) {
    const side = lock % 2 ? 1 : -1;
    const path = lockPath(side, random);
    const width = 0.03 + random() * 0.035;
    const pick = palette[Math.floor(random() * palette.length)]!;
    const tint = base.clone().lerp(pick, variety * random());
    const lean = (random() - 0.5) * 0.2;
    path.forEach((point, i) => {
      const along = path[Math.min(i + 1, segments)]!.clone().sub(path[Math.max(i - 1, 0)]!);
      const outward = point
        .clone()
        .sub(new Vector3(0, Math.min(point.y, 5), -4.6))
        .normalize();
      const across = along.cross(outward).normalize();
      const normal = outward.clone().addScaledVector(across, lean).normalize();
      const taper = width * Math.min(1, 0.25 + (1 - i / segments) * 3);
      const gloss = glossAt(i / segments);
      for (const edge of [-1, 1]) {
        positions.push(
          ...point
            .clone()
            .addScaledVector(across, edge * taper)
            .toArray(),
        );
        const turned = normal
          .clone()
          .addScaledVector(across, edge * 0.25)
          .normalize();
        normals.push(...turned.toArray());
        tints.push(tint.r * gloss, tint.g * gloss, tint.b * gloss);
      }
      if (i === 0) return;
      const at = positions.length / 3 - 4;
      triangles.push(at, at + 1, at + 2, at + 1, at + 3, at + 2);
    });
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new BufferAttribute(Float32Array.from(positions), 3));
  geometry.setAttribute('normal', new BufferAttribute(Float32Array.from(normals), 3));
  geometry.setAttribute('color', new BufferAttribute(Float32Array.from(tints), 3));
  geometry.setIndex(triangles);
  geometry.addGroup(0, triangles.length, 0);
  // Behind the neck a part of the strands, seen from inside, closes the picture at a quarter of the cost.
  geometry.addGroup(0, Math.floor(locks / 4) * segments * 6, 1);
  return geometry;
}

/** Dark at the roots, with the band of light that smooth hair shows where it turns down. */
function glossAt(t: number): number {
  return 0.8 + 0.2 * Math.min(t * 8, 1) + 0.35 * Math.exp(-(((t - 0.24) / 0.09) ** 2));
}

/** From the parting over the skull, out to where the lock hangs, then down and inwards. */
function lockPath(side: number, random: () => number): Vector3[] {
  // 0 frames the face, 1 hangs down the middle of the back.
  const place = random() ** 1.2;
  const start = 1 - place * 2.4;
  const around = 1.25 + place * 1.85;
  const from = new Vector3(
    side * (0.004 + random() * 0.012) + Math.sin(start * 9) * 0.006,
    Math.cos(start),
    Math.sin(start),
  );
  const to = new Vector3(side * Math.sin(around), -0.05, Math.cos(around));
  const lift = 0.4 + random() * 1.1;
  const radius = skull.radius.clone().addScalar(lift);
  const hem = -11.5 - random() * 1.8 - place * 1.5;
  const curl = random() * 0.8;
  const phase = place * 9 + random() * 1.2;
  return Array.from({ length: segments + 1 }, (_, i) => {
    const t = i / segments;
    const over = Math.min(t / 0.5, 1);
    const point = slerp(from, to, over).multiply(radius).add(skull.centre);
    // Front locks rise off the forehead before they fall.
    point.y += Math.sin(over * Math.PI) * 0.7 * (1 - place);
    const down = Math.max(0, (t - 0.5) / 0.5);
    point.y += (hem - point.y) * down;
    const bow = 1 + Math.sin(down * 2.4) * 0.1 - down * down * (0.16 + curl * 0.08);
    const wave = Math.sin(down * 7 + phase) * down * 0.35;
    point.x = point.x * bow + side * wave;
    point.z = skull.centre.z + (point.z - skull.centre.z) * bow + wave * 0.6;
    return point;
  });
}

function slerp(from: Vector3, to: Vector3, t: number): Vector3 {
  const angle = from.angleTo(to);
  return from
    .clone()
    .multiplyScalar(Math.sin((1 - t) * angle))
    .addScaledVector(to, Math.sin(t * angle))
    .normalize();
}
