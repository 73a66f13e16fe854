import { Object3D, PerspectiveCamera, Scene } from 'three';
import { TransformControls } from 'three/addons/controls/TransformControls.js';
import { expect, test } from 'vitest';
import { scaleByDrag } from './scaleByDrag';

/** In shares of the view, from its middle. The handles reach to about 0.24. */
type Point = readonly [x: number, y: number];

/** The size of an object of size 2 after a drag. */
function sizeAfter(from: Point, to: Point): number[] {
  const camera = new PerspectiveCamera(50, 1);
  camera.position.z = 40;
  const scene = new Scene();
  const model = new Object3D();
  model.scale.setScalar(2);
  const handles = new TransformControls(camera);
  scaleByDrag(handles);
  handles.setMode('scale');
  handles.attach(model);
  scene.add(camera, model, handles.getHelper());
  scene.updateMatrixWorld();
  const pointer = ([x, y]: Point, button: number) => ({ x, y, button }) as unknown as PointerEvent;
  handles.pointerHover(pointer(from, 0));
  scene.updateMatrixWorld();
  handles.pointerDown(pointer(from, 0));
  handles.pointerMove(pointer(to, -1));
  return model.scale.toArray().map((size) => Number(size.toFixed(1)));
}

test('size follows the way of the drag, wherever the handle was gripped, and keeps its sign', () => {
  const cases: [from: Point, to: Point, size: number[]][] = [
    // The middle handle: a little way is a little change, and none leads through nothing.
    [
      [0.001, 0],
      [0.025, 0],
      [2.2, 2.2, 2.2],
    ],
    [
      [-0.02, -0.01],
      [0.004, -0.01],
      [2.2, 2.2, 2.2],
    ],
    [
      [0.01, 0],
      [-0.2275, 0],
      [1, 1, 1],
    ],
    [
      [0, 0],
      [0, 0.2375],
      [4, 4, 4],
    ],
    // One axis, from either end and through the centre.
    [
      [0.2, 0],
      [0.4375, 0],
      [4, 2, 2],
    ],
    [
      [-0.2, 0.01],
      [-0.4375, 0.01],
      [4, 2, 2],
    ],
    [
      [0.2, 0],
      [-0.275, 0],
      [0.7, 2, 2],
    ],
    [
      [0, 0.1],
      [0, 0.3375],
      [2, 4, 2],
    ],
  ];
  for (const [from, to, size] of cases) expect(sizeAfter(from, to), `${from} ${to}`).toEqual(size);
});
