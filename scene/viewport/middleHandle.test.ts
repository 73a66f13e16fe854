/*
 * Checks that pointing at the middle of the transform handles grips the middle one, from several
 * places, eyes and turns. It runs the real TransformControls without a renderer: gripped sets up
 * the view, hovers at a point and reads which axis the controls chose. Camera, model and controls
 * are shared, so each call sets all that it depends on except the mode.
 */
import { Object3D, PerspectiveCamera, Scene, Vector3 } from 'three';
import { TransformControls } from 'three/addons/controls/TransformControls.js';
import { expect, test } from 'vitest';
import type { Vec3 } from '../../base/json';
import { preferMiddleHandle } from './middleHandle';

const camera = new PerspectiveCamera(50, 1);
const model = new Object3D();
const handles = new TransformControls(camera);
preferMiddleHandle(handles);
handles.attach(model);
/**
 * The handles' helper has to be in the scene, or updating the scene's matrices would pass it by.
 */
const scene = new Scene().add(camera, model, handles.getHelper());

/** The handle that is gripped at a point, given from the model's middle in shares of the view. */
function gripped(place: Vec3, eye: Vec3, turn: number, [x = 0, y = 0]: readonly number[] = []) {
  camera.position.set(...eye);
  camera.lookAt(0, 0, 0);
  model.position.set(...place);
  model.rotation.set(turn, turn, 0);
  // Nothing is rendered here, so the matrices that projecting and picking rely on must be brought
  // up to date by hand.
  scene.updateMatrixWorld();
  const seen = new Vector3(...place).project(camera);
  // Projected coordinates run from -1 to 1 across the view, so an offset of 0.015 is a small step
  // from the middle.
  const point = { x: seen.x + x, y: seen.y + y, button: 0 };
  handles.pointerHover(point as unknown as PointerEvent);
  return handles.axis;
}

const places: Readonly<Record<string, Vec3>> = {
  nose: [0, 0, 7],
  forehead: [0, 8, 5],
  chin: [0, -9, 4],
  ear: [7, 0, -2],
};
/**
 * From the front the Z axis points roughly at the camera, and from the side the X axis does.
 */
const eyes: Readonly<Record<string, Vec3>> = {
  front: [0, 0, 33],
  side: [33, 0, 0],
  between: [20, 9, 24],
};

test.each(['translate', 'scale'] as const)('whoever points at the middle grips it: %s', (mode) => {
  handles.setMode(mode);
  for (const [place, position] of Object.entries(places)) {
    for (const [eye, from] of Object.entries(eyes)) {
      for (const turn of [0, 0.4]) {
        for (const point of [
          [0, 0],
          [0.015, 0.015],
          [-0.015, 0.01],
        ]) {
          // Names the failing case, since one test runs 72 of them.
          const where = `${place}, ${eye}, turned by ${turn}, at ${point}`;
          expect(gripped(position, from, turn, point), where).toBe('XYZ');
        }
      }
    }
  }
  // The arms around it stay what they are.
  expect(gripped(places.forehead!, eyes.front!, 0, [0.15, 0])).toBe('X');
  // The camera looks up at the forehead, so the arm that comes towards it appears slightly above
  // the middle.
  expect(gripped(places.forehead!, eyes.front!, 0, [0, 0.07])).toBe('Z');
});
