/*
 * Loads GLB bytes before and after a rewrite and compares what a real WebGL renderer draws from
 * them. One renderer and one sample model, both made before the first test, serve the whole run.
 * Bytes go through the loader to a model, which may be posed, then drawn, read back as pixels and
 * compared channel by channel. Each comparison loads afresh where it can, because drawing and
 * posing change the loaded model. The interleaving test draws nothing and reads vertex attributes
 * and the binary chunk instead.
 */
import {
  AnimationMixer,
  Color,
  type Mesh,
  PerspectiveCamera,
  Scene,
  Vector3,
  WebGLRenderer,
} from 'three';
import { type GLTF, GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { parseGlbChunks } from './readGltf';
import { recentreGlb } from './recentreGlb';
import { stripGlbAnimations, stripGlbMorphTargets } from './stripGlb';
import { buildGlb } from './testing/buildGlb';
import { samplePyramid } from './testing/samplePyramid';
import { bakeVrmExpressionNames } from './vrmExpressions';

const size = 128;
let renderer: WebGLRenderer;
let glb: Uint8Array<ArrayBuffer>;

beforeAll(async () => {
  // Without antialiasing an edge pixel takes one sample, which keeps the comparison of two
  // pictures plain.
  renderer = new WebGLRenderer({ antialias: false });
  renderer.setSize(size, size, false);
  const canvas = new OffscreenCanvas(2, 2);
  const context = canvas.getContext('2d')!;
  context.fillStyle = '#ff8800';
  context.fillRect(0, 0, 2, 2);
  // A canvas blob is PNG unless told otherwise, which matches the image type that the sample model
  // declares.
  const texture = new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer());
  glb = samplePyramid({ texture }).glb;
});

afterAll(() => renderer.dispose());

const load = (bytes: Uint8Array): Promise<GLTF> =>
  new GLTFLoader().parseAsync(bytes.slice().buffer, '');

/** The pixels of the model as it stands, seen from the front. */
function draw({ scene: model }: GLTF, offset = new Vector3()): Uint8Array {
  const scene = new Scene();
  scene.background = new Color(0x102030);
  scene.add(model);
  // The loader's scene group wraps the root node, so this shifts the whole model and leaves the
  // root's own translation alone.
  model.position.copy(offset);
  const camera = new PerspectiveCamera(45, 1, 0.1, 100);
  camera.position.set(3, 2, 9);
  renderer.render(scene, camera);
  const pixels = new Uint8Array(size * size * 4);
  const context = renderer.getContext();
  // Must follow the rendering at once: the browser may clear the drawing buffer after it has shown
  // a frame.
  context.readPixels(0, 0, size, size, context.RGBA, context.UNSIGNED_BYTE, pixels);
  return pixels;
}

/** How many pixels differ visibly. */
const difference = (a: Uint8Array, b: Uint8Array) =>
  a.reduce((count, value, i) => count + Number(Math.abs(value - b[i]!) > 8), 0);

const meshOf = ({ scene }: GLTF) => scene.getObjectByProperty('isMesh', true) as Mesh;

function poseAt(gltf: GLTF, time: number): GLTF {
  const mixer = new AnimationMixer(gltf.scene);
  for (const clip of gltf.animations) mixer.clipAction(clip).play();
  // Sets every playing clip to this time and applies it to the nodes, so the clips have to be
  // started first. At 0.4 the sample has both morph weights at 0.4 and has turned 72 of its 180
  // degrees.
  mixer.setTime(time);
  return gltf;
}

it('shows a stripped model as it was at rest', async () => {
  const original = draw(await load(glb));
  // A control: moving the model one unit must change the picture clearly, or the zeros below would
  // prove nothing.
  expect(difference(original, draw(await load(glb), new Vector3(1, 0, 0)))).toBeGreaterThan(200);
  for (const strip of [stripGlbAnimations, stripGlbMorphTargets]) {
    expect(difference(original, draw(await load(strip(glb))))).toBe(0);
  }
  // Three.js gives a mesh influences only when its geometry has morph attributes.
  expect(meshOf(await load(stripGlbMorphTargets(glb))).morphTargetInfluences).toBeUndefined();
});

it('keeps the rows of interleaved data whole', async () => {
  // Each vertex: a point, a normal of three bytes, one byte of padding. The middle rows serve nobody.
  const rows = [0, 1, 2, 90, 91, 92, 3, 4, 5];
  // The first 24 bytes belong to the clip, followed by nine rows of 16 bytes, 168 bytes in all.
  const data = new DataView(new ArrayBuffer(24 + rows.length * 16));
  rows.forEach((x, row) => {
    data.setFloat32(24 + row * 16, x, true);
    // Byte 14 of a row is the z of the normal, after the float point (0 to 11) and the normal's x
    // and y.
    data.setInt8(24 + row * 16 + 14, 127);
  });
  const shared = { bufferView: 1, count: 3, type: 'VEC3', min: [0, 0, 0], max: [5, 0, 127] };
  // A point accessor and its normal accessor over the same rows. The offsets 0 and 96 start at
  // rows 0 and 6, which skips the rows holding 90 to 92.
  const points = (byteOffset: number) => [
    { ...shared, byteOffset, componentType: 5126 },
    { ...shared, byteOffset: byteOffset + 12, componentType: 5120 },
  ];
  const document = {
    asset: { version: '2.0' },
    scenes: [{ nodes: [0, 1] }],
    nodes: [{ mesh: 0 }, { mesh: 1 }],
    meshes: [0, 2].map((POSITION) => ({
      primitives: [{ attributes: { POSITION, NORMAL: POSITION + 1 } }],
    })),
    accessors: [
      ...points(0),
      ...points(6 * 16),
      { bufferView: 0, componentType: 5126, count: 2, type: 'SCALAR' },
      { bufferView: 0, byteOffset: 8, componentType: 5126, count: 2, type: 'SCALAR' },
    ],
    bufferViews: [
      { buffer: 0, byteLength: 24 },
      { buffer: 0, byteOffset: 24, byteLength: rows.length * 16, byteStride: 16 },
    ],
    buffers: [{ byteLength: data.byteLength }],
    animations: [{ samplers: [{ input: 4, output: 5 }], channels: [] }],
  };
  const stripped = stripGlbAnimations(buildGlb(document, new Uint8Array(data.buffer)));
  const { scene } = await load(stripped);
  const vertices = scene.children.flatMap((child) => {
    const { position, normal } = (child as Mesh).geometry.attributes;
    return [0, 1, 2].map((i) => [position!.getX(i), normal!.getZ(i)]);
  });
  // The second mesh must still find 3, 4 and 5, although its rows have moved up. Normals read 127
  // because the accessor is not marked as normalized.
  expect(vertices).toEqual([0, 1, 2, 3, 4, 5].map((x) => [x, 127]));
  // Six whole rows are left, 96 bytes: the clip's data and the three unused rows are gone, while
  // the padding within each row stays.
  expect(parseGlbChunks(stripped)!.chunks[1]!.data).toHaveLength(6 * 16);
});

it('plays a recentred model as before, only elsewhere', async () => {
  // The sample's root stands at (3, 1, 0) and its vertices have a mean height of 2/3, hence 1 +
  // 2/3 = 5/3.
  const centre = new Vector3(3, 5 / 3, 0);
  for (const time of [0, 0.4]) {
    const original = draw(poseAt(await load(glb), time));
    const recentred = draw(poseAt(await load(recentreGlb(glb)), time), centre);
    expect(difference(original, recentred)).toBeLessThan(20);
  }
  // The same check for a model without clips, where only the resting position counts.
  const still = stripGlbAnimations(glb);
  const recentred = draw(await load(recentreGlb(still)), centre);
  expect(difference(draw(await load(still)), recentred)).toBeLessThan(20);
});

it('moves the same shape under its baked name', async () => {
  const [original, baked] = [await load(glb), await load(bakeVrmExpressionNames(glb).data)];
  const slot = meshOf(baked).morphTargetDictionary!.eyeBlinkLeft!;
  // Drawn before the influence is set below, since the same loaded model is changed and drawn
  // again.
  const rest = draw(baked);
  for (const model of [original, baked]) meshOf(model).morphTargetInfluences![slot] = 1;
  expect(difference(draw(original), draw(baked))).toBe(0);
  expect(difference(rest, draw(baked))).toBeGreaterThan(50);
});
