/*
 * Models a beard, a mustache and sunglasses in code and packs each as a GLB file. The shapes are
 * laid out in centimetres on the canonical head, the hair pieces by measuring the head's surface
 * with rays. Grids and tubes become geometry, which is then moved into the model's own space by
 * undoing the placement that the sample's entry and its pin preset describe. Scale, rotation or
 * preset position therefore shape the files, which have to be made again when one of those
 * changes.
 */
import {
  type BufferGeometry,
  CatmullRomCurve3,
  type Color,
  DoubleSide,
  Group,
  MathUtils,
  Matrix4,
  Mesh,
  MeshStandardMaterial,
  Raycaster,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/examples/jsm/utils/BufferGeometryUtils.js';
import { sampleModels } from '../../ai/tools/models/sampleModels';
import { pinPlacement } from '../../scene/geometry/pinPlacement';
import { smiling } from './expression';
import { glbFile } from './glbFile';
import { buildHead } from './headGeometry';
import { surface } from './surface';

const { clamp, lerp, smoothstep } = MathUtils;
/**
 * A bell curve: 1 at distance 0, about 0.37 at one width, near 0 from two widths on.
 */
const bump = (distance: number, width: number) => Math.exp(-((distance / width) ** 2));

/** From the head in centimetres to the model's own space, in which it belongs to a face point. */
function fitted(geometry: BufferGeometry, source: string, preset: string): BufferGeometry {
  // The source must be a known sample. Of its rotation, only the angle about y is used, in
  // degrees.
  const { scale, rotation = [0, 0, 0] } = sampleModels.get(source)!;
  const placement = new Matrix4()
    .makeTranslation(new Vector3(...pinPlacement({ preset }).position))
    .multiply(new Matrix4().makeRotationY((rotation[1] * Math.PI) / 180))
    .multiply(new Matrix4().makeScale(scale, scale, scale));
  // The placement leads from model to face: scale, then rotate, then move. Its inverse takes the
  // geometry the other way, and changes it in place.
  return geometry.applyMatrix4(placement.invert());
}

function part(geometry: BufferGeometry, name: string, look: MaterialLook): Mesh {
  const mesh = new Mesh(geometry, new MeshStandardMaterial({ name, side: DoubleSide, ...look }));
  mesh.name = name;
  return mesh;
}

interface MaterialLook {
  readonly color: Color | string;
  readonly metalness: number;
  readonly roughness: number;
  readonly transparent?: boolean;
  readonly opacity?: number;
}

const hairLook: MaterialLook = { color: '#3b2417', metalness: 0, roughness: 0.72 };

/** How far the skin is from the axis of the head, at an angle from the front. */
function skinFinder(): (angle: number, height: number) => number {
  // Measured without a smile, whatever the smiling expression holds, so that the hair follows a
  // resting mouth.
  const head = new Mesh(buildHead({ ...smiling, smile: 0 }));
  // The raycaster skips faces that the material does not show, so both sides are enabled to count
  // a hit whichever way a triangle winds.
  (head.material as MeshStandardMaterial).side = DoubleSide;
  const ray = new Raycaster();
  return (angle, height) => {
    const outward = new Vector3(Math.sin(angle), 0, Math.cos(angle));
    const axis = new Vector3(0, height, axisDepth);
    // The start point has to be computed before the direction: negate turns the outward vector
    // round in place. Arguments are evaluated from left to right, which gives this order.
    ray.set(axis.clone().addScaledVector(outward, 30), outward.negate());
    // The ray starts 30 cm out and runs inwards, so a hit after 21 cm means skin at 9 cm from the
    // axis. A ray that misses gives 0.
    return 30 - (ray.intersectObject(head)[0]?.distance ?? 30);
  };
}

/**
 * Depth of the vertical axis that skin distances are measured from. Code that turns such a
 * distance back into a point has to add the same depth.
 */
const axisDepth = -2.5;

/** From ear to ear along the jaw, free around the mouth, and full under the chin. */
export function beardFile(): Promise<Uint8Array> {
  const skin = skinFinder();
  // Radians to either side of the front, about 81 degrees.
  const widest = 1.42;
  const geometry = surface(150, 44, false, (u, v) => {
    const angle = (u * 2 - 1) * widest;
    const from = Math.abs(angle);
    // The upper border lies at -6.1 in front and climbs to 1.2 at the ears. The bump lifts it by
    // up to 1.2 more around 0.62 radians, about 36 degrees from the front.
    const top = lerp(-6.1, 1.2, smoothstep(from, 0.25, widest)) + 1.2 * bump(from - 0.62, 0.2);
    const jaw = lerp(-8.3, -3.6, smoothstep(from, 0.35, widest));
    // Thickness falls from 1.25 at the chin to about 0.31 at the ears.
    const full = 1.25 * (1 - 0.75 * smoothstep(from, 0.5, widest));
    // Fine ripples that look like strands; the last factor lets them vanish at the upper and the
    // lower end.
    const strands = 0.09 * Math.sin(angle * 95 + Math.sin(v * 9) * 1.6) * Math.sin(v * Math.PI);
    // Down the cheek, then round below the jaw.
    const down = Math.min(1, v / 0.62);
    // The first 62% of the rows run down the cheek, the rest make a quarter turn under the jaw. At
    // v = 0.81 that turn is half done, at 45 degrees.
    const under = clamp((v - 0.62) / 0.38, 0, 1) * (Math.PI / 2);
    const height = lerp(top, jaw, down) - full * 1.5 * Math.sin(under);
    const edge = smoothstep(down, 0, 0.45) * smoothstep(widest - from, 0, 0.25);
    // Where the edge factor is 0, along the top and at the ears, the surface lies 0.12 cm inside
    // the skin, so its border is hidden and no gap shows.
    const out = -0.12 + (full + strands) * edge;
    // The skin is not measured below -8, although the chin's jaw line reaches -8.3: a ray that
    // passed beneath the chin would give 0 and pull the hair in to the axis.
    const reach = skin(angle, Math.max(lerp(top, jaw, down), -8)) + out;
    const radius = reach - (full + 1.4) * (1 - Math.cos(under));
    return new Vector3(Math.sin(angle) * radius, height, axisDepth + Math.cos(angle) * radius);
  });
  return glbFile(part(fitted(geometry, 'sample-beard', 'chin'), 'Beard', hairLook));
}

/** Two combed halves that end in upturned tips. */
export function mustacheFile(): Promise<Uint8Array> {
  const skin = skinFinder();
  // Middle line of one half, from under the nose to the tip, as x and y; the other half mirrors x.
  const line = [
    [0.12, -2.75],
    [1.1, -2.95],
    [2.3, -3.5],
    [3.3, -3.95],
    [4.05, -3.7],
    [4.45, -3.1],
  ] as const;
  const halves = [-1, 1].map((side) => {
    const curve = new CatmullRomCurve3(
      line.map(([x, y]) => {
        const angle = Math.atan2(x, 8);
        // Only the depth comes from the head: x and y stay as drawn, and the angle is estimated as
        // if the skin were 8 cm in front of the axis. Below -3.3 the depth at -3.3 is used.
        const z = axisDepth + Math.cos(angle) * skin(angle, Math.max(y, -3.3));
        return new Vector3(x * side, y, z + 0.12);
      }),
    );
    return tube(curve, 60, 40, side > 0, (along, around) => {
      // About 0.52 thick at the middle of the face, 0.7 a third of the way along, and 0.02 at the
      // tip.
      const thick = 0.68 * Math.sin(Math.PI * lerp(0.24, 1, along)) ** 0.8 + 0.02;
      // 13 ripples, a whole number, so that the ring meets itself without a step.
      return thick * (1 + 0.07 * Math.sin(around * 13 + along * 5));
    });
  });
  const geometry = fitted(mergeGeometries(halves), 'sample-mustache', 'philtrum');
  return glbFile(part(geometry, 'Mustache', hairLook));
}

function tube(
  curve: CatmullRomCurve3,
  rings: number,
  spokes: number,
  flipped: boolean,
  thicknessAt: (along: number, around: number) => number,
): BufferGeometry {
  const frames = curve.computeFrenetFrames(rings, curve.closed);
  return surface(spokes, rings, flipped, (u, v) => {
    // The grid has as many rows as the curve has rings, so v times rings is a whole number up to
    // rounding errors and picks the frame computed for this very point.
    const ring = Math.round(v * rings);
    const angle = u * Math.PI * 2;
    const thick = thicknessAt(v, angle);
    return curve
      .getPointAt(v)
      .addScaledVector(frames.normals[ring]!, Math.cos(angle) * thick)
      .addScaledVector(frames.binormals[ring]!, Math.sin(angle) * thick);
  });
}

/** Sunglasses: two rims with dark lenses, a bridge, and temples that reach behind the ears. */
export function glassesFile(): Promise<Uint8Array> {
  const rims = [-1, 1].map((side) => {
    const curve = new CatmullRomCurve3(
      Array.from({ length: 40 }, (_, i) => onLens(side, (i / 40) * Math.PI * 2, 1)),
      true,
    );
    return tube(curve, 90, 12, false, () => 0.26);
  });
  const bridge = tube(
    new CatmullRomCurve3([
      new Vector3(-0.75, 3.3, 6.75),
      new Vector3(0, 3.62, 7),
      new Vector3(0.75, 3.3, 6.75),
    ]),
    16,
    12,
    false,
    () => 0.22,
  );
  const temples = [-1, 1].map((side) => {
    const path = [
      [6.05, 3.6, 4.9],
      [7.1, 3.6, 3.4],
      [7.9, 3.5, -1],
      [8, 3.1, -4.6],
      [7.8, 1.2, -6.4],
    ] as const;
    const curve = new CatmullRomCurve3(path.map(([x, y, z]) => new Vector3(x * side, y, z)));
    return tube(curve, 40, 12, false, () => 0.21);
  });
  const lenses = [-1, 1].map((side) =>
    surface(48, 8, false, (u, v) => onLens(side, u * Math.PI * 2, v)),
  );
  const glasses = new Group();
  glasses.name = 'Sunglasses';
  const inPlace = (parts: BufferGeometry[]) =>
    fitted(mergeGeometries(parts), 'sample-glasses', 'noseBridge');
  // Frame and lenses are separate meshes because their materials differ. Both go through the same
  // fitting, so they stay aligned.
  glasses.add(
    part(inPlace([...rims, bridge, ...temples]), 'Frame', {
      color: '#17130f',
      metalness: 0.25,
      roughness: 0.28,
    }),
    part(inPlace(lenses), 'Lens', {
      color: '#1b2a33',
      metalness: 0.6,
      roughness: 0.08,
      transparent: true,
      opacity: 0.82,
    }),
  );
  return glbFile(glasses);
}

/** A point between the middle of a lens and its rim; the lenses wrap around the face a little. */
function onLens(side: number, angle: number, reach: number): Vector3 {
  // An exponent below 1 pushes the circle towards a rounded square: at 45 degrees 0.71 becomes
  // 0.76.
  const round = (value: number) => Math.sign(value) * Math.abs(value) ** 0.78;
  const x = 3.35 + round(Math.cos(angle)) * 2.65 * reach;
  const y = 2.55 + round(Math.sin(angle)) * (Math.sin(angle) > 0 ? 1.75 : 2.15) * reach;
  // Depth falls with the square of x: about 6.87 at the inner edge, where x is 0.7, and 4.92 at
  // the outer edge, where x is 6. The temples start there, so they have to move along with this
  // curve.
  return new Vector3(x * side, y, 6.9 - 0.055 * x * x);
}
