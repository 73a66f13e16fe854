import { OrbitControls } from '@react-three/drei';
import { invalidate, type RootState, useFrame, useThree } from '@react-three/fiber';
import { useEffect, useRef } from 'react';
import { Box3, PerspectiveCamera } from 'three';
import type { Vec3 } from '../../../base/json';
import { useProjectStore } from '../../../document/store/projectStore';
import { useLightsEditorStore } from '../../panels/lighting/lightsEditorStore';
import { worldBounds } from '../../rig/worldBounds';
import { listShownModels } from '../models/shownModels';
import { findAssetObject } from '../screenRects';
import { useViewportStore } from '../viewportStore';
import {
  AXIS_VIEWS,
  axisViewCamera,
  axisViewFov,
  type CameraPlace,
  faceFitCamera,
  freeOrbitFov,
  lightsCamera,
  orbitDistance,
  sceneFitCamera,
} from './faceFraming';

/** The camera with all that moves it. */
export function CameraControls() {
  return (
    <>
      <OrbitControls
        makeDefault
        enableDamping={false}
        minDistance={orbitDistance.min}
        maxDistance={orbitDistance.max}
      />
      <CameraFit />
      <AxisViewController />
      <LightsInView />
    </>
  );
}

interface Orbit {
  readonly target: { set(...point: Vec3): void; toArray(): [number, number, number] };
  update(): void;
}

/** Where the camera is, once there is something to move it. */
function cameraPlace({ camera, controls }: RootState): CameraPlace | undefined {
  const orbit = controls as unknown as Orbit | null;
  return orbit
    ? { position: camera.position.toArray(), target: orbit.target.toArray() }
    : undefined;
}

/** In scene units; the controls reckon anew where the camera is, and round. */
const slightly = 0.01;

function isSamePlace(a: CameraPlace | undefined, b: CameraPlace | undefined): boolean {
  const isNear = (part: keyof CameraPlace) =>
    a && b && a[part].every((value, axis) => Math.abs(value - b[part][axis]!) < slightly);
  return !!isNear('position') && !!isNear('target');
}

/** Gives the function that puts the camera somewhere, once there is an orbit to tell of it. */
function usePlaceCamera() {
  const controls = useThree((state) => state.controls) as unknown as Orbit | null;
  const get = useThree((state) => state.get);
  if (!controls) return undefined;
  return (
    findPlace: (fov: number, aspect: number, now: CameraPlace) => CameraPlace,
    lens?: { fov: number; up: Vec3 },
  ) => {
    const { camera, size } = get();
    if (!(camera instanceof PerspectiveCamera)) return;
    if (lens) {
      camera.fov = lens.fov;
      camera.up.set(...lens.up);
    }
    const aspect = size.height > 0 ? size.width / size.height : 1;
    const now = cameraPlace(get())!;
    const { position, target } = findPlace(camera.fov, aspect, now);
    camera.position.set(...position);
    camera.lookAt(...target);
    camera.updateProjectionMatrix();
    controls.target.set(...target);
    controls.update();
    // Another lens alone is no movement to the controls.
    invalidate();
  };
}

interface Framing {
  /** Models that were there when the view opened; what comes later leaves the camera alone. */
  readonly awaited: Set<string>;
  readonly models: Box3;
  place: CameraPlace | undefined;
}

/** Frames the face and the models when the view opens and when the author asks for it. */
export function CameraFit() {
  const fitRequest = useViewportStore((view) => view.fitRequest);
  const placeCamera = usePlaceCamera();
  const isReady = placeCamera !== undefined;
  const get = useThree((state) => state.get);
  const framing = useRef<Framing | null>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: moves the camera only when asked to
  useEffect(() => {
    if (!placeCamera) return;
    const { project } = useProjectStore.getState();
    const awaited = new Set(project ? listShownModels(project).map(({ asset }) => asset.id) : []);
    placeCamera(faceFitCamera);
    framing.current = { awaited, models: new Box3(), place: cameraPlace(get()) };
  }, [isReady, fitRequest]);

  useFrame((state) => {
    const { current } = framing;
    if (!current?.awaited.size) return;
    if (!isSamePlace(current.place, cameraPlace(state))) {
      framing.current = null;
      return;
    }
    const { awaited, models } = current;
    const before = awaited.size;
    for (const id of awaited) {
      const object = findAssetObject(state.scene, id);
      if (!object) continue;
      awaited.delete(id);
      models.union(worldBounds(object));
    }
    if (awaited.size === before) return;
    placeCamera?.((fov, aspect) => sceneFitCamera(models, fov, aspect));
    current.place = cameraPlace(get());
  });
  return null;
}

/** Steps back for the lights' handles, which stand outside of what the face fills, and returns. */
function LightsInView() {
  const areShown = useLightsEditorStore((editor) => editor.visible);
  const fitRequest = useViewportStore((view) => view.fitRequest);
  const nonce = useViewportStore((view) => view.axisViewNonce);
  const placeCamera = usePlaceCamera();
  const isReady = placeCamera !== undefined;
  const get = useThree((state) => state.get);
  const stepBack = useRef<{ from: CameraPlace | undefined; to: CameraPlace | undefined }>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: moves the camera only then
  useEffect(() => {
    if (!areShown) {
      const { from, to } = stepBack.current ?? {};
      stepBack.current = null;
      // Unless the author has moved it since.
      if (from && isSamePlace(to, cameraPlace(get()))) placeCamera?.(() => from);
    } else if (useViewportStore.getState().axisView === null) {
      // The views along an axis have the room already.
      const from = cameraPlace(get());
      placeCamera?.(lightsCamera);
      stepBack.current = { from, to: cameraPlace(get()) };
    }
  }, [isReady, areShown, fitRequest, nonce]);
  return null;
}

/** Looks along an axis when one is chosen, and offers pictures of the scene. */
export function AxisViewController() {
  const axisView = useViewportStore((view) => view.axisView);
  const nonce = useViewportStore((view) => view.axisViewNonce);
  const placeCamera = usePlaceCamera();
  const isReady = placeCamera !== undefined;
  // biome-ignore lint/correctness/useExhaustiveDependencies: every choice counts, also of the same view
  useEffect(() => {
    if (nonce === 0) return;
    if (axisView === null) {
      placeCamera?.(faceFitCamera, { fov: freeOrbitFov, up: [0, 1, 0] });
      // For the models that stand out of the face.
      useViewportStore.getState().requestFit();
    } else {
      placeCamera?.((_, aspect) => axisViewCamera(axisView, aspect), {
        fov: axisViewFov,
        up: AXIS_VIEWS[axisView].up,
      });
    }
  }, [isReady, axisView, nonce]);
  useCapture();
  return null;
}

function useCapture(): void {
  const gl = useThree((state) => state.gl);
  const scene = useThree((state) => state.scene);
  const camera = useThree((state) => state.camera);
  useEffect(
    () =>
      useViewportStore.getState().registerViewportCapture(async () => {
        gl.render(scene, camera);
        return gl.domElement.toDataURL('image/png');
      }),
    [gl, scene, camera],
  );
}
