/*
 * Drives the whole 3D view in a browser and judges it by its picture. The tests fill the project
 * store through openProject, mount the view with show, change stores or use the mouse, and then
 * poll the red area of the picture with sees until it has the expected place and size. The stores
 * outlive a test, so beforeEach resets the viewport, playback, motion, light and blendshape
 * stores, and openProject begins a new project. The last test compares whole pictures instead,
 * each taken once atRest finds that drawing has stopped.
 */
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { beforeEach, expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import type { JsonObject } from '../../base/json';
import type { ProjectAsset } from '../../document/projectRecord';
import { useProjectStore } from '../../document/store/projectStore';
import { mount } from '../../ui/testing/mount';
import { useBlendshapeClipStore } from '../panels/blendshapes/blendshapeClipStore';
import { useLightsEditorStore } from '../panels/lighting/lightsEditorStore';
import { useMotionPreviewStore } from '../panels/motion/motionPreviewStore';
import { useAnimationPlaybackStore } from '../panels/playback/playbackStore';
import { useScreenRectStore } from './screenRectStore';
import { stage } from './testing/drawnFrames';
import { redArea } from './testing/redArea';
import { riggedPlate } from './testing/sampleModels';
import { Viewport3D } from './Viewport3D';
import { useViewportStore } from './viewportStore';

const plate = riggedPlate();
const view = useViewportStore;
const playback = useAnimationPlaybackStore;
/**
 * Read anew at each call, since a manifest held from earlier would undo later changes when it is
 * spread into an update. Needs an open project.
 */
const manifest = () => useProjectStore.getState().project!.manifest;

/**
 * The patch comes last, so it can replace even the model's bytes.
 */
const modelAsset = (id: string, patch: Partial<ProjectAsset> = {}): ProjectAsset => ({
  ...{ id, type: 'model', name: `${id}.glb`, manifestKey: id, data: plate, metadata: {} },
  ...patch,
});

/** A project with one model, "ear", that stands in front of the forehead. */
function openProject(entry: JsonObject = {}, patch: Partial<ProjectAsset> = {}): void {
  const { createNewProject, addAsset, updateManifest } = useProjectStore.getState();
  createNewProject('Scene');
  addAsset(modelAsset('ear', patch));
  const ear = {
    type: 'model3d',
    file: 'ear.glb',
    faceAnchor: 'canonical',
    position: [0, 4, 9],
  } as const;
  // Replaces all entries, so "ear" is the only one. The given entry wins over the defaults: a
  // position of [0, 14, 0] takes the model from the forehead to the crown.
  updateManifest({ ...manifest(), assets: { ear: { ...ear, ...entry } } });
}

/**
 * Points given as plain numbers in the drags below count on the default size of 500, where 250 is
 * the middle.
 */
function show(size = 500): HTMLElement {
  const host = mount(
    <div style={{ width: size, height: size }}>
      <Viewport3D chrome={false} />
    </div>,
  );
  return host;
}

interface Point {
  readonly x: number;
  readonly y: number;
}

/** With the real mouse, between two points of the view. */
async function drag(host: HTMLElement, from: Point, to: Point): Promise<void> {
  // The drag starts and ends on the same canvas; only the two positions within it differ.
  const canvas = host.querySelector('canvas')!;
  await userEvent.dragAndDrop(canvas, canvas, {
    sourcePosition: from,
    targetPosition: to,
    steps: 5,
  });
}

type Area = NonNullable<Awaited<ReturnType<typeof redArea>>>;

/** Waits until the model looks as expected. */
const sees = (check: (area: Area) => void) =>
  vi.waitFor(
    async () => {
      // A picture without red gives null. That fails here and is tried again, as is a failed
      // check, until the time is up. A check that does nothing therefore just waits for the first
      // red.
      const area = await redArea();
      expect(area).not.toBeNull();
      check(area!);
      return area!;
    },
    { timeout: 25_000, interval: 100 },
  );

/**
 * The margin itself still passes: with the default, 104 is near 100 and 105 is not.
 */
const isNear = (value: number, wanted: number, margin = 4) =>
  expect(Math.abs(value - wanted), `${value} near ${wanted}`).toBeLessThanOrEqual(margin);

beforeEach(() => {
  // The true replaces the whole state, so that keys added by an earlier test go as well.
  view.setState(view.getInitialState(), true);
  playback.setState(playback.getInitialState(), true);
  useMotionPreviewStore.setState(useMotionPreviewStore.getInitialState(), true);
  useLightsEditorStore.setState(useLightsEditorStore.getInitialState(), true);
  // Merged, not replaced: what isn't named here stays as it was.
  useBlendshapeClipStore.setState({ clip: null, scores: {}, driveMode: 'clip', playing: false });
  // Has to follow the reset above, which would overwrite it. Tests that need the handles switch
  // them on themselves.
  view.getState().setGizmoEnabled(false);
});

// Goes through the sources of a pose one after the other. Each is taken back to the rest shape
// before the next begins, so that every measurement can be compared with the one at the start.
test('clips, shapes and springs pose a rigged model', async () => {
  openProject({ blendshapes: { morph_1: [{ source: 'mouthPucker', weight: 0.5 }] } });
  // The same plate, but invisible: if it were drawn, it would add to the red that is measured.
  useProjectStore.getState().addAsset(modelAsset('hidden', { visible: false }));
  show();
  const rest = await sees(({ height, width }) => isNear(height, 2 * width));
  expect(rest.corner).toBe(0);

  // Both clips have the same name: the second lifts the model, the first lays it on its side.
  playback.getState().setSelectedAnimationModelId('ear');
  // The clips are known only some time after the model is chosen, and selecting one has to wait
  // for them.
  await vi.waitFor(() => expect(playback.getState().clips).toHaveLength(2));
  playback.getState().selectClip(1);
  playback.getState().setCurrentTime(1);
  // Screen heights count from the top, so a model lifted by three quarters of its height has a
  // smaller top.
  await sees(({ top }) => isNear(top, rest.top - 0.75 * rest.height, 8));
  playback.getState().selectClip(0);
  playback.getState().setCurrentTime(1);
  // Upright the plate is twice as high as wide; on its side it is the other way round.
  await sees(({ height, width }) => isNear(width, 2 * height));
  playback.getState().stop();
  await sees(({ height }) => isNear(height, rest.height));

  // What the filter says comes before the timeline, and the timeline shows it.
  const { ear } = manifest().assets!;
  const { updateManifest } = useProjectStore.getState();
  updateManifest({ ...manifest(), assets: { ear: { ...ear!, animation: { clip: 1 } } } });
  await vi.waitFor(() => expect(playback.getState().selectedClipIndex).toBe(1));
  playback.getState().setCurrentTime(1);
  await sees(({ top }) => isNear(top, rest.top - 0.75 * rest.height, 8));
  // With the animation gone from the entry, the timeline falls back to the first clip and the
  // model to its rest shape.
  updateManifest({ ...manifest(), assets: { ear: ear! } });
  await vi.waitFor(() => expect(playback.getState().selectedClipIndex).toBe(0));
  await sees(({ height }) => isNear(height, rest.height));

  // The score jawOpen finds the target Jaw_Open by its normalised name and counts once, while
  // morph_1 gets 1 × 0.5 = 0.5 through its binding.
  useBlendshapeClipStore.getState().setScores({ jawOpen: 1, mouthPucker: 1 });
  await sees(({ height, width }) => {
    isNear(width, 2 * rest.width);
    isNear(height, 1.25 * rest.height);
  });
  expect(useBlendshapeClipStore.getState().resolvedWeights).toEqual({ Jaw_Open: 1, morph_1: 0.5 });
  // No slider has been moved, so the manual weights are 0 and the face's scores no longer count.
  useBlendshapeClipStore.getState().setDriveMode('manual');
  await sees(({ width }) => isNear(width, rest.width));

  // Held still in a fast shake, the head still drives the springs.
  const bend = {
    enabled: true,
    stiffness: 1,
    wind: 2,
    boneGroups: [{ bones: ['nobody', 'Ear.L'] }],
  };
  // The group's own stiffness of 20 goes before the general 1. As "nobody" matches no bone, the
  // tip is alone in its chain and swings with full weight.
  useProjectStore.getState().setAssetPhysicsConfig('ear', {
    ...bend,
    boneGroups: [{ name: 'Ear', bones: ['nobody', 'EarTip.L'], limit: 80, stiffness: 20 }],
  });
  const { getState: motion } = useMotionPreviewStore;
  motion().setPreset('headNod');
  motion().setAmplitude(35);
  motion().setSway(0);
  motion().setEnabled(true);
  // The bent ear shows less red than the flat one. Without a physics config it has to come back to
  // nearly the same count.
  await sees(({ count }) => expect(count).toBeLessThan(0.9 * rest.count));
  useProjectStore.getState().setAssetPhysicsConfig('ear', null);
  motion().setEnabled(false);
  await sees(({ count }) => isNear(count, rest.count, 40));
});

// Adds one model that fails to load and one that never finishes, and checks each time that the
// first model stays where it was on screen.
test('a model that comes in later, is broken or takes long leaves camera and scene alone', async () => {
  openProject();
  const host = show();
  await sees(() => undefined);
  view.getState().setAxisView('right');
  // Seen from the side the plate is only an edge. This proves that the camera has turned, so the
  // wait for the front view below can't end on the old picture.
  await sees(({ width }) => expect(width).toBeLessThan(5));
  view.getState().setAxisView('front');
  const before = await sees(({ width }) => expect(width).toBeGreaterThan(5));

  const { addAsset } = useProjectStore.getState();
  const elsewhere = {
    asset: { version: '2.0' },
    buffers: [{ uri: 'https://a.test/b', byteLength: 1 }],
  };
  const broken = {
    ...elsewhere,
    bufferViews: [{ buffer: 0 }],
    images: [],
    scenes: [{ nodes: [0] }],
  };
  // A model as plain JSON text whose only buffer lies outside it. The error shown has to name both
  // the model and that buffer.
  const data = new TextEncoder().encode(JSON.stringify({ ...broken, ...needsBuffer }));
  addAsset(modelAsset('broken', { data }));
  await vi.waitFor(
    () => expect(host.textContent).toMatch(/broken\.glb can't be shown.*https:\/\/a\.test\/b/),
    { timeout: 20_000 },
  );
  await sees((area) => isNear(area.left, before.left, 1));

  // Parsing now gives a promise that never settles, as for a model that takes for ever.
  const reading = vi
    .spyOn(GLTFLoader.prototype, 'parseAsync')
    .mockReturnValue(new Promise(() => {}));
  addAsset(modelAsset('endless', { data: riggedPlate() }));
  await vi.waitFor(() => expect(reading).toHaveBeenCalled());
  // The scene has to come to rest even while a model is still being read.
  await atRest();
  await sees((area) => isNear(area.left, before.left, 1));
  // The spy sits on the loader's prototype, so later tests couldn't load a model if it stayed.
  reading.mockRestore();
});

/**
 * One mesh whose positions lead through the accessor and the buffer view to the outside buffer, so
 * it can't be built without it.
 */
const needsBuffer = {
  nodes: [{ mesh: 0 }],
  meshes: [{ primitives: [{ attributes: { POSITION: 0 } }] }],
  accessors: [{ bufferView: 0, componentType: 5126, count: 1, type: 'VEC3' }],
};

// Moves the model along X only and compares all other stored values with those before.
test('a drag of the handles writes what its mode drags, and nothing else', async () => {
  // These values would show a careless write: read back from the model, 0.4 degrees would be
  // rounded to a whole number and the scale would become a list of three.
  openProject({ scale: 0.5, rotation: [0, 0, 0.4] });
  view.getState().setSelectedModelAssetId('ear');
  const host = show();
  await sees(() => undefined);
  view.getState().setGizmoEnabled(true);
  // The rectangle arrives from a drawn frame, not at once. It is taken before the drag and serves
  // afterwards to check the undo.
  const { x, y, width, height } = (await vi.waitFor(() => {
    const { rect } = useScreenRectStore.getState();
    expect(rect).not.toBeNull();
    return rect;
  }))!;
  // The arrow along X begins at the model's foot.
  const foot = { x: x + width / 2, y: y + height };
  // Takes hold of the arrow 35 pixels from its foot and pulls it 60 pixels to the right.
  await drag(host, { x: foot.x + 35, y: foot.y }, { x: foot.x + 95, y: foot.y });
  const { position, rotation, scale } = manifest().assets!.ear!;
  expect(position![0]).toBeGreaterThan(1);
  expect(position!.slice(1)).toEqual([4, 9]);
  expect({ rotation, scale }).toEqual({ rotation: [0, 0, 0.4], scale: 0.5 });
  // The new place stands both in the manifest's entry and in the asset's transform; the two have
  // to agree.
  expect(useProjectStore.getState().project!.assets[0]!.transform!.position).toEqual(position);

  // One undo takes back the whole drag.
  useProjectStore.getState().undo();
  await vi.waitFor(() => isNear(useScreenRectStore.getState().rect!.x, x, 1));
});

test('a crown is in view from the start, and a click selects what can be seen of the models', async () => {
  openProject({ position: [0, 14, 0], scale: 3 });
  // Stands behind the head, where a click on the face must not reach it.
  const behind = { ...still, position: [0, -2, -9] } as const;
  useProjectStore.getState().addAsset(modelAsset('hidden', { transform: behind }));
  const host = show();
  // A top above 5 means that the crown isn't cut off by the upper edge.
  const crown = await sees(({ top, height }) => {
    expect(top).toBeGreaterThan(5);
    expect(height).toBeGreaterThan(50);
  });
  const selected = () => view.getState().selectedModelAssetId;
  const click = (x: number, y: number) =>
    userEvent.click(host.querySelector('canvas')!, { position: { x, y } });
  const face = useScreenRectStore.getState().faceRect!;
  await click(face.x + face.width / 2, face.y + face.height / 2);
  expect(selected()).toBeNull();
  // Ten pixels below its upper edge, the crown itself is hit.
  await click(crown.left + crown.width / 2, crown.top + 10);
  await vi.waitFor(() => expect(selected()).toBe('ear'));

  const { setVisible } = useLightsEditorStore.getState();
  setVisible(true);
  // While the lights are shown the crown appears smaller; hiding them has to give back the former
  // height.
  await sees(({ height }) => expect(height).toBeLessThan(0.9 * crown.height));
  setVisible(false);
  await sees(({ height }) => isNear(height, crown.height, 2));
});

test('each filter is framed as it opens, wherever the camera was in the one before', async () => {
  const crown = { position: [0, 14, 0], scale: 3 } as const;
  openProject(crown);
  const host = show();
  const { height, left } = await sees((area) => expect(area.height).toBeGreaterThan(50));
  const canvas = host.querySelector('canvas')!;
  // Ways to take the camera off its first framing. The key names the case in a failure message.
  const leave: Readonly<Record<string, () => void>> = {
    'from afar': () => {
      for (let step = 0; step < 20; step += 1) {
        canvas.dispatchEvent(new WheelEvent('wheel', { deltaY: 400, bubbles: true }));
      }
    },
    'from behind': () => view.getState().setAxisView('back'),
  };
  for (const [name, act] of Object.entries(leave)) {
    act();
    // The view must have changed clearly first, or the comparison after reopening would pass on a
    // camera that never left.
    await sees((area) => expect(Math.abs(area.height - height), name).toBeGreaterThan(20));
    openProject(crown);
    await sees((area) => {
      isNear(area.height, height, 2);
      isNear(area.left, left, 2);
    });
  }
});

// Pulls the handle to the middle of the view, which has to turn the light from the side to
// straight ahead.
test('a light is aimed by its handle, in one change, and the camera turns again after it', async () => {
  openProject();
  const key = { direction: [0.6, 0, 0.8], intensity: 1 };
  useProjectStore.getState().updateManifest({ ...manifest(), lighting: { key } });
  view.getState().setAxisView('front');
  useLightsEditorStore.getState().setVisible(true);
  const host = show();
  const before = await sees(() => undefined);
  const changes = vi.fn();
  // Subscribed only now, so that opening the project and setting the light don't count.
  const stopCounting = useProjectStore.subscribe(changes);
  await drag(host, { x: 413, y: 313 }, { x: 250, y: 313 });
  stopCounting();
  // However many moves the drag has, the project changes once; the preview has to be empty again
  // afterwards.
  expect(changes).toHaveBeenCalledTimes(1);
  const [x, , z] = (manifest().lighting!.key as typeof key).direction;
  isNear(x!, 0, 0.05);
  isNear(z!, 1, 0.05);
  expect(useLightsEditorStore.getState().preview).toEqual({});

  // Begins away from the handle, so it turns the camera and shifts the model on screen.
  await drag(host, { x: 40, y: 440 }, { x: 140, y: 440 });
  await sees(({ left }) => expect(Math.abs(left - before.left)).toBeGreaterThan(5));
});

test('the face mask shows its artwork, and its own shader', async () => {
  // The model is switched off, so that all the red seen comes from the mask.
  openProject({ enabled: false });
  const half = new OffscreenCanvas(8, 8);
  const context = half.getContext('2d')!;
  context.fillStyle = '#e00000';
  // Only the upper half is painted and the rest stays transparent, so the place of the red tells
  // which way up the picture lies.
  context.fillRect(0, 0, 8, 4);
  const data = new Uint8Array(await (await half.convertToBlob()).arrayBuffer());
  const { addAsset, patchFaceMaskConfig } = useProjectStore.getState();
  const artwork = { type: 'texture', metadata: {}, data } as const;
  addAsset({ ...artwork, id: 'other', name: 'terrain.png', originalPath: 'assets/terrain.png' });
  addAsset({ ...artwork, id: 'mask', name: 'rain.png', originalPath: 'assets/rain.png' });
  patchFaceMaskConfig({ enabled: true, textureFile: 'assets/rain.png' });
  show();
  const forehead = await sees(({ width }) => expect(width).toBeGreaterThan(100));
  // With the default mapping the red ends on the forehead. The canonical one moves it to the lower
  // part of the face, and without the flip it goes back up.
  expect(forehead.top + forehead.height).toBeLessThan(280);

  patchFaceMaskConfig({ uvMode: 'canonical' });
  await sees(({ top }) => expect(top).toBeGreaterThan(220));
  patchFaceMaskConfig({ flipUvY: false });
  await sees(({ top }) => expect(top).toBeLessThan(220));

  // What it reads must be as bright as the plain artwork, or nothing here counts as red.
  const fragmentShader = `uniform sampler2D uTexture;
uniform vec3 uTint;
void main() {
  gl_FragColor = vec4(uTint * texture2D(uTexture, vec2(0.5, 0.25)).rgb, 1.0);
}`;
  // This shader reads a single point of the picture for every pixel, so the red fills the face and
  // not just half of it.
  patchFaceMaskConfig({ shaderMode: 'shader', fragmentShader, tintColor: '#f00000' });
  await sees(({ height, width, count }) => {
    expect(height).toBeGreaterThan(1.5 * forehead.height);
    // A face fills more of its box than this, unless the head shows through.
    expect(count / (width * height)).toBeGreaterThan(0.8);
  });

  // A clip of an opened package is there as pictures in the folder that its entry names.
  addAsset({ ...artwork, id: 'frame', name: 'f.png', originalPath: 'assets/fog/frame000001.png' });
  const fog = { type: 'sequence', folder: 'fog', frameCount: 1, fps: 12 };
  useProjectStore.getState().updateManifest({ ...manifest(), assets: { fog } });
  // Here the texture is named by an entry of the manifest, not by a file's path. Back in texture
  // mode only half of the picture is red, so the area shrinks again.
  patchFaceMaskConfig({ shaderMode: 'texture', textureFile: 'fog', tintColor: '#ffffff' });
  await sees(({ height }) => expect(height).toBeLessThan(1.2 * forehead.height));
});

/** Waits until the page draws several frames and the scene none. Gives what the canvas shows then. */
async function atRest(): Promise<string> {
  const { gl } = stage();
  let idle = 0;
  // Begins at -1, which no frame count equals, so the first pass can't count as idle. If the count
  // stays at 7, the second to the sixth pass raise idle from 1 to 5. Any new frame sets it back to
  // 0, so a scene that keeps drawing holds the test until its time is up.
  for (let drawn = -1; idle < 5; drawn = gl.info.render.frame) {
    await new Promise(requestAnimationFrame);
    idle = gl.info.render.frame === drawn ? idle + 1 : 0;
  }
  return gl.domElement.toDataURL();
}

// Makes one change after another and checks that the view has drawn it by itself, that it can be
// seen, and that drawing then stops.
test('the scene is drawn only when it changes, and never shows what is past', async () => {
  openProject();
  const { addAsset, removeAsset, patchFaceMaskConfig, updateManifest } = useProjectStore.getState();
  addAsset(modelAsset('other', { transform: { ...still, position: [3, 4, 3] } }));
  show(200);
  await sees(() => undefined);
  const light = (patch: JsonObject) => updateManifest({ ...manifest(), lighting: patch });
  const shader = 'void main() { gl_FragColor = vec4(1.0, 0.0, 1.0, 1.0); }';
  // Run in this order, each on what the one before has left: the clip's end, for instance, needs
  // the model chosen just before it.
  const changes: Readonly<Record<string, () => void>> = {
    'a camera view': () => view.getState().setAxisView('front'),
    'another lens': () => view.getState().setAxisView(null),
    'two lights': () => light({ lights: [{ direction: [1, 0, 0] }, { direction: [-1, 0, 0] }] }),
    'one of them': () => light({ lights: [{ direction: [1, 0, 0] }] }),
    handles: () => {
      view.getState().setSelectedModelAssetId('ear');
      view.getState().setGizmoEnabled(true);
    },
    'no handles': () => view.getState().setGizmoEnabled(false),
    'a clip': () => playback.getState().setSelectedAnimationModelId('ear'),
    'its end': () => playback.getState().setCurrentTime(1),
    'a face': () => useBlendshapeClipStore.getState().setScores({ jawOpen: 1 }),
    'a turned head': () => useMotionPreviewStore.setState({ enabled: true, progress: 0.25 }),
    'a shader': () =>
      patchFaceMaskConfig({ enabled: true, shaderMode: 'shader', fragmentShader: shader }),
    'no shader': () => patchFaceMaskConfig({ enabled: false }),
    'a missing model': () => removeAsset('other'),
  };
  let before = await atRest();
  for (const [name, change] of Object.entries(changes)) {
    change();
    const shown = await atRest();
    // If a change asked for no new frame, the canvas would still show the old picture and differ
    // from the capture. Comparing to true keeps two long image strings out of the failure message.
    expect(shown === (await view.getState().viewportCapture!()), `${name} is shown`).toBe(true);
    // Choosing the clip's model need not alter the picture yet; moving to its end does.
    if (name !== 'a clip') expect(shown !== before, `${name} can be seen`).toBe(true);
    before = shown;
  }

  const { gl } = stage();
  const card = gl.getContext().getExtension('WEBGL_lose_context')!;
  for (const event of ['lost', 'restored'] as const) {
    // Listens before the context is lost or restored, so that the event can't be missed.
    const happened = new Promise((resolve) =>
      gl.domElement.addEventListener(`webglcontext${event}`, resolve, { once: true }),
    );
    if (event === 'lost') card.loseContext();
    else card.restoreContext();
    await happened;
    // It can come back only when all have heard of it.
    await new Promise(requestAnimationFrame);
  }
  expect((await atRest()) === before, 'all is there again after a restart of the card').toBe(true);
}, 120_000);

/**
 * A transform that changes nothing, to be spread and altered in part. The tests above may use it,
 * because they run only after the whole module has been evaluated.
 */
const still = { position: [0, 0, 0], rotation: [0, 0, 0], scale: [1, 1, 1] } as const;
