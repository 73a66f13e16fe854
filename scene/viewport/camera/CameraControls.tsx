import { OrbitControls } from '@react-three/drei';
import { invalidate, useThree } from '@react-three/fiber';
import { useEffect } from 'react';
import { PerspectiveCamera } from 'three';
import type { Vec3 } from '../../../base/json';
import { useLightsEditorStore } from '../../panels/lighting/lightsEditorStore';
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
    const now = { position: camera.position.toArray(), target: controls.target.toArray() };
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

/** Frames the face when the view opens and when the author asks for it. */
export function CameraFit() {
  const fitRequest = useViewportStore((view) => view.fitRequest);
  const placeCamera = usePlaceCamera();
  const isReady = placeCamera !== undefined;
  // biome-ignore lint/correctness/useExhaustiveDependencies: moves the camera only when asked to
  useEffect(() => placeCamera?.(faceFitCamera), [isReady, fitRequest]);
  return null;
}

/** Steps back for the lights' handles, which stand outside of what the face fills. */
function LightsInView() {
  const areShown = useLightsEditorStore((editor) => editor.visible);
  const fitRequest = useViewportStore((view) => view.fitRequest);
  const nonce = useViewportStore((view) => view.axisViewNonce);
  const placeCamera = usePlaceCamera();
  const isReady = placeCamera !== undefined;
  // biome-ignore lint/correctness/useExhaustiveDependencies: moves the camera only then
  useEffect(() => {
    // The views along an axis have the room already.
    if (areShown && useViewportStore.getState().axisView === null) placeCamera?.(lightsCamera);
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
    if (axisView === null) placeCamera?.(faceFitCamera, { fov: freeOrbitFov, up: [0, 1, 0] });
    else {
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
