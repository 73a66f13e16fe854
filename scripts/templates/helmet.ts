/*
 * Models a horned helmet around the canonical head and exports it as a GLB file. The shell is an
 * ellipsoid cut off at a rim whose height depends on the angle, with an outer and an inner surface
 * joined by a strip; horns, collars and rivets are merged into the same mesh. Everything is shaped
 * in head coordinates and then moved by the inverse of the manifest's placement. Applying that
 * placement again, as the preview does, puts the helmet back on the head.
 */
import {
  type BufferGeometry,
  CatmullRomCurve3,
  Matrix4,
  Mesh,
  MeshStandardMaterial,
  SphereGeometry,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/examples/jsm/utils/BufferGeometryUtils.js';
import { pinPlacement } from '../../scene/geometry/pinPlacement';
import manifest from '../../templates/loki_magic/manifest.json';
import { glbFile } from './glbFile';
import { surface } from './surface';

const entry = manifest.assets.loki_helmet;

/** Where the manifest puts the model on the canonical head. */
export function helmetPlacement(): Matrix4 {
  const pin = new Vector3(...pinPlacement(undefined).position);
  const radians = (entry.rotation[0]! * Math.PI) / 180;
  // Read from right to left: the model is scaled, then tilted about x, then moved to the pin plus
  // the manifest's offset.
  return new Matrix4()
    .makeTranslation(pin.add(new Vector3().fromArray(entry.position)))
    .multiply(new Matrix4().makeRotationX(radians))
    .multiply(new Matrix4().makeScale(entry.scale, entry.scale, entry.scale));
}

/** Modelled on the head in centimetres, then taken to the model's own space. */
export function buildHelmet(): Mesh {
  const parts = [buildShell(), ...[-1, 1].flatMap((side) => [buildHorn(side), buildSocket(side)])];
  parts.push(...buildRivets());
  // Merging needs the same set of attributes in each part, and an index in all or none, so
  // `surface` has to agree with the `SphereGeometry` of the rivets.
  const geometry = mergeGeometries(parts).applyMatrix4(helmetPlacement().invert());
  // The manifest keeps this material's settings under the same name, so the two must change
  // together.
  const material = new MeshStandardMaterial({
    name: 'Material_41',
    color: '#c79a4b',
    metalness: 0.9,
    roughness: 0.34,
  });
  const helmet = new Mesh(geometry, material);
  helmet.name = 'Helmet';
  return helmet;
}

export const helmetFile = () => glbFile(buildHelmet());

const centre = new Vector3(0, 4.7, -4.9);
const radius = new Vector3(10.3, 12.5, 12.2);

const bump = (distance: number, width: number) => Math.exp(-((distance / width) ** 2));

/** How low the helmet reaches at an angle from the front: over the brows, down the nose and cheeks. */
function rimHeight(angle: number): number {
  // Straight ahead the nose term brings the rim down to about 1.8, at 1.12 radians the cheeks
  // reach about -5.9, and at the back the neck ends near -4.1. The absolute angle keeps both sides
  // alike.
  const from = Math.abs(angle);
  const brows = 7.4 - 1.2 * bump(from - 0.42, 0.2);
  const nose = 5.6 * bump(from, 0.085);
  const cheeks = 13.2 * bump(from - 1.12, 0.27);
  const neck = 11.5 / (1 + Math.exp(-(from - 1.75) * 7));
  return brows - nose - cheeks - neck;
}

const around = 168;
const down = 44;

function buildShell(): BufferGeometry {
  const outer = shellSurface(0, around, down);
  // The plain inside needs fewer rows, but the same number of columns, because `rimStrip` joins
  // the two surfaces column by column.
  const inner = shellSurface(-0.45, around, 16, true);
  return mergeGeometries([outer, inner, rimStrip(outer, inner, down, 16)]);
}

/**
 * `u` goes once around from the back, and `v` from the crown at 0 to the rim at 1.
 */
function shellSurface(inset: number, columns: number, rows: number, inside = false) {
  return surface(columns, rows, inside, (u, v) => {
    const angle = (u * 2 - 1) * Math.PI;
    const rim = rimHeight(angle);
    // The rows gather at the rim, where the ornament is.
    const height = rim + (centre.y + radius.y - rim) * (1 - Math.sin((v * Math.PI) / 2));
    const level = (height - centre.y) / radius.y;
    // Above the centre the width follows the ellipsoid, with rounding below zero caught at the
    // crown. Below it the shell narrows only slightly: at the cheeks, with level -0.85, the width
    // is still about 0.88.
    const width = level > 0 ? Math.sqrt(Math.max(0, 1 - level * level)) : 1 - 0.16 * level * level;
    const raised = inside ? 0 : ornament(angle, height - rim, width);
    // The position multiplies by `width` again, so dividing here keeps the plate's thickness even.
    // The floor of 0.35 lets the sideways part fade towards the crown, where `lift` takes over.
    const out = width === 0 ? 0 : (inset + raised) / Math.max(width, 0.35);
    const lift = level > 0 ? (inset + raised) * level : 0;
    return new Vector3(
      centre.x + Math.sin(angle) * (radius.x + out) * width,
      height + lift,
      centre.z + Math.cos(angle) * (radius.z + out) * width,
    );
  });
}

/** How far the plate stands out: a crest from brow to neck, ribs, and a rolled edge. */
function ornament(angle: number, aboveRim: number, width: number): number {
  // Roughly the distance in centimetres from the middle plane, so the crest runs over both the
  // front and the back.
  const across = Math.abs(Math.sin(angle)) * width * radius.x;
  const crest = 0.95 * bump(across, 0.75) * Math.min(1, aboveRim / 3);
  const ribs = 0.3 * bump(across - 4.4, 0.4) * Math.min(1, Math.max(0, width - 0.5) * 4);
  // The roll is highest 0.55 above the rim and gone at 1.17; the inner `Math.min` stops it from
  // turning negative further up.
  const edge = 0.42 * (1 - Math.min(1, Math.abs(aboveRim - 0.55) / 0.62) ** 4);
  const groove = -0.16 * bump(aboveRim - 1.9, 0.3);
  return crest + ribs + Math.max(0, edge) + groove;
}

function rimStrip(
  outer: BufferGeometry,
  inner: BufferGeometry,
  outerRows: number,
  innerRows: number,
) {
  // Picks a point from the last row, the rim. It relies on `surface` storing its vertices row by
  // row, with one more per row than there are columns.
  const rowPoint = (from: BufferGeometry, rows: number, column: number) =>
    new Vector3().fromBufferAttribute(from.getAttribute('position'), rows * (around + 1) + column);
  return surface(around, 1, false, (u, v) => {
    const column = Math.round(u * around);
    return v < 0.5 ? rowPoint(outer, outerRows, column) : rowPoint(inner, innerRows, column);
  });
}

const hornPath = [
  [6.6, 11.4, -3.5],
  [8.8, 13.8, -3.8],
  [10.4, 17.2, -3.4],
  [10.6, 21.4, -2.2],
  [9.2, 25.6, -0.6],
  [6.6, 29, 0.6],
] as const;

function hornCurve(side: number) {
  return new CatmullRomCurve3(hornPath.map(([x, y, z]) => new Vector3(x * side, y, z)));
}

/** Steep, since a selfie is only 25 cm wide, with the rings that real horns grow. */
function buildHorn(side: number): BufferGeometry {
  const rings = 76;
  const spokes = 18;
  const curve = hornCurve(side);
  // One frame for each ring, at the same even steps of arc length that `getPointAt` uses, so
  // `ring` and `v` mean the same place.
  const frames = curve.computeFrenetFrames(rings, false);
  return surface(spokes, rings, side > 0, (u, v) => {
    const ring = Math.round(v * rings);
    const angle = u * Math.PI * 2;
    const growth = 1 + 0.085 * Math.abs(Math.sin(v * 40)) * (1 - v) * Math.min(1, v * 8);
    // The radius shrinks from 2.8 at the base through about 1.7 halfway, before the rings are
    // added, to a tip of 0.05. The rings fade out at both ends.
    const thick = (2.75 * (1 - v) ** 0.72 + 0.05) * growth;
    return curve
      .getPointAt(v)
      .addScaledVector(frames.normals[ring]!, Math.cos(angle) * thick)
      .addScaledVector(frames.binormals[ring]!, Math.sin(angle) * thick * 0.92);
  });
}

/** The collar that holds the horn. */
function buildSocket(side: number): BufferGeometry {
  const curve = hornCurve(side);
  const at = 0.105;
  const normal = curve.getTangentAt(at);
  const across = new Vector3(0, 0, 1).cross(normal).normalize();
  const along = normal.clone().cross(across);
  return surface(32, 10, side < 0, (u, v) => {
    const [angle, bow] = [u * Math.PI * 2, v * Math.PI * 2];
    // The collar's tube lies between 2.35 and 3.35 from the horn's axis. The horn is about 2.7
    // thick there, so the inner side is sunk into it and leaves no gap.
    const reach = 2.85 + Math.cos(bow) * 0.5;
    return curve
      .getPointAt(at)
      .addScaledVector(across, Math.cos(angle) * reach)
      .addScaledVector(along, Math.sin(angle) * reach)
      .addScaledVector(normal, Math.sin(bow) * 0.8);
  });
}

function buildRivets(): BufferGeometry[] {
  const angles = [0.3, 0.52, 0.74, 1.0, 1.24, 1.6, 1.95, 2.3, 2.65];
  return [-1, 1].flatMap((side) =>
    angles.map((from) => {
      const angle = from * side;
      const height = rimHeight(angle) + 2.9;
      // The same width formula as in the shell puts the centres on its plain surface, so about
      // half of each rivet shows. The rim never rises above 7.4, which keeps the root's argument
      // positive.
      const level = (height - centre.y) / radius.y;
      const width = level > 0 ? Math.sqrt(1 - level * level) : 1 - 0.16 * level * level;
      return new SphereGeometry(0.36, 10, 8).translate(
        Math.sin(angle) * radius.x * width,
        height,
        centre.z + Math.cos(angle) * radius.z * width,
      );
    }),
  );
}
