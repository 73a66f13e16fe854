import {
  BufferAttribute,
  type BufferGeometry,
  CanvasTexture,
  Color,
  DirectionalLight,
  DoubleSide,
  Group,
  LatheGeometry,
  Mesh,
  MeshPhysicalMaterial,
  NeutralToneMapping,
  type Object3D,
  PerspectiveCamera,
  PMREMGenerator,
  Scene,
  SRGBColorSpace,
  Vector2,
  Vector3,
  WebGLRenderer,
} from 'three';
import { RoomEnvironment } from 'three/examples/jsm/environments/RoomEnvironment.js';
import { buildHeadOccluderGeometry } from '../../scene/geometry/faceGeometries';
import { buildHair } from './hair';
import { paintSkin, type SkinPaint, skinArea } from './skin';
import { subdivide } from './subdivide';

/** Gallery cards are 4:3. */
export const previewSize = { width: 960, height: 720 };
const oversampling = 2;

/** How the person looks. */
interface Looks {
  readonly skin: string;
  readonly lips: SkinPaint['lips'];
  readonly hair: readonly [string, string, string];
}

export const auburn: Looks = {
  skin: '#efbfa2',
  lips: ['#c9545c', '#b23c4a', '#dd6a70'],
  hair: ['#5a2f22', '#6e3b28', '#43221b'],
};
export const blond: Looks = {
  skin: '#f2c8ae',
  lips: ['#cd6a6c', '#b9525a', '#e08484'],
  hair: ['#b98545', '#d3a25c', '#94642f'],
};
export const dark: Looks = {
  skin: '#a9704c',
  lips: ['#8f4440', '#74312f', '#a95a52'],
  hair: ['#1d1a1f', '#2a2429', '#131115'],
};

interface PortraitOptions {
  readonly looks: Looks;
  readonly shirt: string;
  /** From the middle of the picture outwards. */
  readonly backdrop: readonly [string, string];
  readonly eyesClosed?: boolean;
  /** Degrees that the head leans to the side. */
  readonly tilt?: number;
  /** Degrees that the head turns to the side. */
  readonly turn?: number;
  /** What the head wears, in canonical face centimetres. */
  readonly worn?: Object3D;
  readonly rimLight?: string;
  readonly keyLight?: number;
  /** Centimetres of the scene that fit the picture's height, and the height of its middle. */
  readonly frame?: { readonly height: number; readonly middle: number };
}

export interface Portrait {
  readonly picture: OffscreenCanvas;
  /** Where the face's landmarks stand, as fractions from the picture's top left. */
  readonly landmarks: readonly (readonly [x: number, y: number])[];
}

/** Someone who looks into the camera: the canonical head with skin, hair and a shirt. */
export function takePortrait(options: PortraitOptions): Portrait {
  const { looks, tilt = 0, turn = 0, frame = { height: 34, middle: 3 } } = options;
  const picture = new OffscreenCanvas(
    previewSize.width * oversampling,
    previewSize.height * oversampling,
  );
  const renderer = new WebGLRenderer({
    canvas: picture,
    antialias: true,
    preserveDrawingBuffer: true,
  });
  renderer.toneMapping = NeutralToneMapping;
  renderer.shadowMap.enabled = true;

  const scene = new Scene();
  scene.background = backdropTexture(options.backdrop);
  scene.environment = new PMREMGenerator(renderer).fromScene(new RoomEnvironment(), 0.04).texture;
  scene.environmentIntensity = 0.45;
  scene.add(keyLight(options.keyLight ?? 2.2));
  const rim = new DirectionalLight(options.rimLight ?? '#ffd9c9', 3);
  rim.position.set(20, 10, -25);
  scene.add(rim, shoulders(looks.skin, options.shirt));

  const geometry = headGeometry();
  const vertices = geometry.getAttribute('position');
  const points = Array.from({ length: 468 }, (_, i) =>
    new Vector3().fromBufferAttribute(vertices, i),
  );
  const skin = new MeshPhysicalMaterial({
    map: paintSkin(points, {
      ...looks,
      scalp: looks.hair[0],
      eyesClosed: options.eyesClosed === true,
    }),
    roughness: 0.55,
    clearcoat: 0.12,
    clearcoatRoughness: 0.5,
  });
  const hair = new MeshPhysicalMaterial({ vertexColors: true, roughness: 0.42, side: DoubleSide });
  const head = new Group();
  head.add(new Mesh(geometry, skin), new Mesh(buildHair(looks.hair), hair));
  if (options.worn) head.add(options.worn);
  head.traverse((part) => {
    part.castShadow = part.receiveShadow = true;
  });
  head.rotation.set(0, (turn * Math.PI) / 180, (tilt * Math.PI) / 180);
  scene.add(head);

  const distance = 92;
  const fov = (2 * Math.atan(frame.height / 2 / distance) * 180) / Math.PI;
  const camera = new PerspectiveCamera(fov, previewSize.width / previewSize.height, 1, 500);
  camera.position.set(0, frame.middle, distance);
  renderer.render(scene, camera);

  const landmarks = points.map((point) => {
    const { x, y } = head.localToWorld(point.clone()).project(camera);
    return [x / 2 + 0.5, 0.5 - y / 2] as const;
  });
  return { picture, landmarks };
}

function keyLight(intensity: number): DirectionalLight {
  const light = new DirectionalLight('#fff3e6', intensity);
  light.position.set(-14, 20, 40);
  light.castShadow = true;
  light.shadow.mapSize.set(2048, 2048);
  light.shadow.radius = 6;
  light.shadow.bias = -0.002;
  light.shadow.normalBias = 0.15;
  Object.assign(light.shadow.camera, { left: -25, right: 25, top: 25, bottom: -25, far: 100 });
  return light;
}

function backdropTexture([middle, edge]: readonly [
  string,
  string,
]): CanvasTexture<OffscreenCanvas> {
  const canvas = new OffscreenCanvas(previewSize.width, previewSize.height);
  const paint = canvas.getContext('2d')!;
  const { width, height } = canvas;
  const light = paint.createRadialGradient(
    width * 0.5,
    height * 0.42,
    0,
    width * 0.5,
    height * 0.5,
    width * 0.68,
  );
  light.addColorStop(0, middle);
  light.addColorStop(1, edge);
  paint.fillStyle = light;
  paint.fillRect(0, 0, width, height);
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  return texture;
}

/** The canonical head, rounder than its few triangles, with a smile. */
function headGeometry(): BufferGeometry {
  const geometry = subdivide(subdivide(withSmile(buildHeadOccluderGeometry())));
  const vertices = geometry.getAttribute('position');
  const uvs = new Float32Array(vertices.count * 2);
  for (let i = 0; i < vertices.count; i++) {
    uvs[i * 2] = (vertices.getX(i) - skinArea.left) / skinArea.width;
    uvs[i * 2 + 1] = (vertices.getY(i) - skinArea.bottom) / skinArea.height;
  }
  return geometry.setAttribute('uv', new BufferAttribute(uvs, 2));
}

function withSmile(geometry: BufferGeometry): BufferGeometry {
  const vertices = geometry.getAttribute('position').clone();
  const bump = (distance: number, radius: number) => Math.exp(-((distance / radius) ** 2));
  for (let i = 0; i < vertices.count; i++) {
    const [x, y, z] = [vertices.getX(i), vertices.getY(i), vertices.getZ(i)];
    if (z < 0) continue;
    const corner = bump(Math.abs(x) - 2.6, 1.3) * bump(y + 4.4, 1.3);
    const cheek = bump(Math.abs(x) - 4.3, 1.7) * bump(y + 0.8, 1.6);
    vertices.setXYZ(
      i,
      x + Math.sign(x) * corner * 0.35,
      y + corner * 0.6 + cheek * 0.15,
      z + cheek * 0.3 - corner * 0.15,
    );
  }
  return geometry.setAttribute('position', vertices);
}

const neckOutline = [
  [4.9, -4],
  [4.9, -10],
  [5.1, -13],
  [6.4, -15.4],
  [9.4, -16.8],
] as const;
const shirtOutline = [
  [8.3, -16.1],
  [8.9, -16],
  [12, -17.1],
  [17, -19.1],
  [21, -23],
  [22, -34],
] as const;

function shoulders(skin: string, shirt: string): Group {
  const turned = (outline: readonly (readonly [number, number])[], color: string) => {
    const points = outline.map(([x, y]) => new Vector2(x, y));
    const material = new MeshPhysicalMaterial({ color: new Color(color), roughness: 0.7 });
    const mesh = new Mesh(new LatheGeometry(points, 96), material);
    mesh.receiveShadow = true;
    return mesh;
  };
  const body = new Group();
  body.add(turned(neckOutline, skin), turned(shirtOutline, shirt));
  body.scale.z = 0.62;
  body.position.z = -5;
  return body;
}
