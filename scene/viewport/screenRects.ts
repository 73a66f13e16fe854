/*
 * Works out which rectangle of the picture an object covers, by projecting the eight corners of
 * its world bounds, and tells whether two such rectangles are near enough to count as equal. The
 * two scratch objects are shared between calls, so no result may hold on to them.
 */
import { Box3, type Camera, type Object3D, Vector3 } from 'three';
import type { Vec3 } from '../../base/json';
import { worldBounds } from '../rig/worldBounds';
import type { ScreenRect } from './screenRectStore';

interface CanvasSize {
  readonly width: number;
  readonly height: number;
}

const corner = new Vector3();
const box = new Box3();

/** What a box covers of the picture. */
export function boxScreenRect(
  min: Vec3,
  max: Vec3,
  camera: Camera,
  { width, height }: CanvasSize,
): ScreenRect {
  let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity];
  let isBefore = false;
  for (let index = 0; index < 8; index++) {
    // The three bits of the index choose max or min for x, y and z: 5 is binary 101, so max x, min
    // y, max z.
    corner.set((index & 1 ? max : min)[0], (index & 2 ? max : min)[1], (index & 4 ? max : min)[2]);
    corner.project(camera);
    const x = (corner.x * 0.5 + 0.5) * width;
    // Projected y points up and runs from -1 to 1, whereas pixels count downwards, so y = 1 lands
    // on 0.
    const y = (-corner.y * 0.5 + 0.5) * height;
    [left, right] = [Math.min(left, x), Math.max(right, x)];
    [top, bottom] = [Math.min(top, y), Math.max(bottom, y)];
    // Depth above 1 is outside the view's far end; one corner short of that is enough.
    if (corner.z <= 1) isBefore = true;
  }
  const size = { width: right - left, height: bottom - top };
  return {
    x: left,
    y: top,
    ...size,
    visible: isBefore && size.width > 0.5 && size.height > 0.5,
  };
}

export function objectScreenRect(object: Object3D, camera: Camera, size: CanvasSize): ScreenRect {
  worldBounds(object, box);
  // An empty box has infinite corners, which would project to NaN.
  if (box.isEmpty()) return { x: 0, y: 0, width: 0, height: 0, visible: false };
  const { min, max } = box;
  return boxScreenRect([min.x, min.y, min.z], [max.x, max.y, max.z], camera, size);
}

export function sameScreenRect(
  a: ScreenRect | null | undefined,
  b: ScreenRect | null | undefined,
): boolean {
  // With one side missing, only the same kind of nothing matches: null and undefined differ.
  if (!a || !b) return a === b;
  return (
    a.visible === b.visible &&
    (['x', 'y', 'width', 'height'] as const).every((side) => Math.abs(a[side] - b[side]) < 0.5)
  );
}

/** The model of a project asset, by the mark that its preview leaves on it. */
export function findAssetObject(scene: Object3D, assetId: string): Object3D | null {
  if (scene.userData.kelvraAssetId === assetId) return scene;
  for (const child of scene.children) {
    const found = findAssetObject(child, assetId);
    if (found) return found;
  }
  return null;
}
