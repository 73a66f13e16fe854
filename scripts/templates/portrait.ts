/*
 * Renders a person's head and shoulders with three.js and reports where the face's landmarks land
 * in the picture. A sitting sets up renderer, lights, hair and camera once and returns a function
 * that rebuilds only the face for each pose and expression, renders, and projects the landmarks
 * through the same camera. A single portrait is a sitting that is used once, on a backdrop painted
 * here. The pictures of one sitting share a canvas, so each must be used or copied before the next
 * is taken.
 */
import {
  BackSide,
  type BufferGeometry,
  CanvasTexture,
  Color,
  DirectionalLight,
  Group,
  LatheGeometry,
  MathUtils,
  Mesh,
  MeshLambertMaterial,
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
import { type Expression, smiling } from './expression';
import { buildHair } from './hair';
import { buildHead } from './headGeometry';
import { type Looks, paintSkin } from './skin';

/** Gallery cards are 4:3. */
export const previewSize = { width: 960, height: 720 };
/**
 * Gallery portraits are rendered at 1920 by 1440, twice the preview's size each way.
 */
const oversampling = 2;

export const auburn: Looks = {
  skin: '#efbfa2',
  lips: ['#c4676a', '#a94c55', '#d07d7d'],
  iris: ['#a9743f', '#6f4423', '#2b1710'],
  hair: ['#5a2f22', '#6e3b28', '#43221b'],
};
export const blond: Looks = {
  skin: '#f2c8ae',
  lips: ['#cd6a6c', '#b9525a', '#e08484'],
  iris: ['#9cc3d6', '#4f86a8', '#1d3b52'],
  hair: ['#b98545', '#d3a25c', '#94642f'],
};
export const dark: Looks = {
  skin: '#a9704c',
  lips: ['#8f4440', '#74312f', '#a95a52'],
  iris: ['#7a4a2a', '#472713', '#1a0d08'],
  hair: ['#1d1a1f', '#2a2429', '#131115'],
};

/** Degrees that the head leans, turns to the picture's right and nods. */
export interface HeadPose {
  readonly tilt?: number;
  readonly turn?: number;
  readonly nod?: number;
}

/**
 * What stays fixed for a whole sitting; pose and expression come with each picture instead.
 */
interface SittingOptions {
  readonly looks: Looks;
  readonly shirt: string;
  readonly backdrop: OffscreenCanvas;
  /** In pixels. */
  readonly size: { readonly width: number; readonly height: number };
  /** What the head wears, in canonical face centimetres. */
  readonly worn?: Object3D;
  readonly rimLight?: string;
  /**
   * Intensity of the main light, 2.2 if left out.
   */
  readonly keyLight?: number;
  /** Centimetres of the scene that fit the picture's height, and the height of its middle. */
  readonly frame?: { readonly height: number; readonly middle: number };
}

export interface Portrait {
  readonly picture: OffscreenCanvas;
  /** Where the face's landmarks stand, as fractions from the picture's top left. */
  readonly landmarks: readonly (readonly [x: number, y: number])[];
}

interface PortraitOptions extends Omit<SittingOptions, 'backdrop' | 'size'>, HeadPose {
  /** From the middle of the picture outwards. */
  readonly backdrop: readonly [string, string];
  readonly expression?: Expression;
}

/** A single picture for a gallery card. */
export function takePortrait({ backdrop, expression, ...options }: PortraitOptions): Portrait {
  const glow = glowingBackdrop(backdrop);
  const size = {
    width: previewSize.width * oversampling,
    height: previewSize.height * oversampling,
  };
  // The options serve twice: first to set up the sitting, then as the pose of its only picture.
  return beginSitting({ ...options, backdrop: glow, size })(options, expression);
}

/**
 * Someone who looks into the camera: the canonical head with skin, hair and a shirt. The result takes
 * picture after picture, all on the same canvas.
 */
export function beginSitting(options: SittingOptions) {
  const { looks, size, frame = { height: 34, middle: 3 } } = options;
  const picture = new OffscreenCanvas(size.width, size.height);
  // The drawing buffer is preserved so that the picture can still be read from the canvas after
  // the render call.
  const renderer = new WebGLRenderer({
    canvas: picture,
    antialias: true,
    preserveDrawingBuffer: true,
  });
  renderer.toneMapping = NeutralToneMapping;
  renderer.shadowMap.enabled = true;

  const scene = new Scene();
  scene.background = new CanvasTexture(options.backdrop);
  scene.background.colorSpace = SRGBColorSpace;
  scene.environment = new PMREMGenerator(renderer).fromScene(new RoomEnvironment(), 0.04).texture;
  scene.environmentIntensity = 0.45;
  scene.add(keyLight(options.keyLight ?? 2.2));
  const rim = new DirectionalLight(options.rimLight ?? '#ffd9c9', 3);
  rim.position.set(20, 10, -25);
  // Neck and shirt join the scene rather than the head, so they stay still while the head leans,
  // turns or nods.
  scene.add(rim, shoulders(looks.skin, options.shirt));

  const skin = new MeshPhysicalMaterial({
    roughness: 0.55,
    clearcoat: 0.12,
    clearcoatRoughness: 0.5,
  });
  // Two materials on one mesh: three.js picks between them by the material index in the geometry's
  // groups, so the order here has to match the groups that the hair comes with.
  const hair = [
    new MeshPhysicalMaterial({ vertexColors: true, roughness: 0.52 }),
    new MeshLambertMaterial({ color: '#a09896', vertexColors: true, side: BackSide }),
  ];
  // Starts with an empty geometry; the first picture supplies the real one.
  const face = new Mesh<BufferGeometry>(undefined, skin);
  const head = new Group();
  const strands = new Mesh(buildHair(looks.hair), hair);
  head.add(face, strands);
  if (options.worn) head.add(options.worn);
  // Runs after the face, the hair and the worn object have joined the head, so that all of them
  // get shadows. The exception for the strands has to follow it, or it would be overwritten.
  head.traverse((part) => {
    part.castShadow = part.receiveShadow = true;
  });
  // Strands are finer than the shadow's own pixels, which would lie on them in bands.
  strands.receiveShadow = false;
  scene.add(head);

  const distance = 92;
  // The vertical angle at which the frame's height just fits at the camera's distance: 34 cm at 92
  // cm gives 2 * atan(17 / 92), about 20.9 degrees. This holds at depth 0; nearer parts look
  // larger.
  const fov = (2 * Math.atan(frame.height / 2 / distance) * 180) / Math.PI;
  const camera = new PerspectiveCamera(fov, size.width / size.height, 1, 500);
  camera.position.set(0, frame.middle, distance);

  return ({ tilt = 0, turn = 0, nod = 0 }: HeadPose, expression = smiling): Portrait => {
    // Geometry and texture hold GPU memory that is not freed by dropping the objects, so those of
    // the previous picture are disposed of before they are replaced.
    face.geometry.dispose();
    skin.map?.dispose();
    face.geometry = buildHead(expression);
    const vertices = face.geometry.getAttribute('position');
    // The first 468 vertices of the head are taken as the face's landmarks, in landmark order. The
    // skin is painted by them and they are returned, so the head's geometry must keep them in
    // front.
    const points = Array.from({ length: 468 }, (_, i) =>
      new Vector3().fromBufferAttribute(vertices, i),
    );
    // Painted while the points are still in the head's own space; the projection below overwrites
    // them.
    skin.map = paintSkin(points, looks, expression);
    // Nod turns about x, turn about y and tilt about z, all given in degrees.
    head.rotation.set(...([nod, turn, tilt].map(MathUtils.degToRad) as [number, number, number]));
    // Rendering also updates the camera's inverse matrix, which the projection below reads.
    // Projecting before the first render would ignore where the camera stands.
    renderer.render(scene, camera);
    const landmarks = points.map((point) => {
      const { x, y } = head.localToWorld(point).project(camera);
      // Projected coordinates run from -1 to 1 with y upwards, fractions from 0 to 1 with y
      // downwards: (0.5, 0.5) becomes (0.75, 0.25). A landmark outside the frame falls outside 0
      // to 1.
      return [x / 2 + 0.5, 0.5 - y / 2] as const;
    });
    return { picture, landmarks };
  };
}

function keyLight(intensity: number): DirectionalLight {
  const light = new DirectionalLight('#fff3e6', intensity);
  light.position.set(-14, 20, 40);
  light.castShadow = true;
  light.shadow.mapSize.set(2048, 2048);
  light.shadow.radius = 6;
  light.shadow.bias = -0.002;
  light.shadow.normalBias = 0.15;
  // The shadow camera sees a square of 50 cm, so the 2048 pixels of the map give about 41 to a
  // centimetre. A wider square makes shadows coarser; a narrower one cuts them off.
  Object.assign(light.shadow.camera, { left: -25, right: 25, top: 25, bottom: -25, far: 100 });
  return light;
}

function glowingBackdrop([middle, edge]: readonly [string, string]): OffscreenCanvas {
  const { width, height } = previewSize;
  const canvas = new OffscreenCanvas(width, height);
  const paint = canvas.getContext('2d')!;
  // The inner circle sits above the outer one, which lifts the brightest spot to 42% of the
  // height. The outer radius of about 653 pixels exceeds the 600 from the middle to a corner, so
  // the colour still changes there.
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
  return canvas;
}

/**
 * Pairs of radius and height in centimetres, from top to bottom, to be turned around the vertical
 * axis.
 */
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
    return new Mesh(new LatheGeometry(points, 96), material);
  };
  const neck = turned(neckOutline, skin);
  neck.receiveShadow = true;
  const body = new Group();
  body.add(neck, turned(shirtOutline, shirt));
  // A turned shape is as deep as it is wide; this flattens it. The shirt's largest radius of 22
  // still gives 44 cm of width, but only about 27 cm of depth.
  body.scale.z = 0.62;
  body.position.z = -5;
  return body;
}
