/*
 * Works out in each frame where the face and the selected model lie on screen, and writes both to
 * the screen rectangle store. The last values are kept in a ref, so that the store is written only
 * when a rectangle differs from the one before. It draws nothing itself.
 */
import { useFrame } from '@react-three/fiber';
import { useEffect, useRef } from 'react';
import type { Vec3 } from '../../base/json';
import { faceBox } from './camera/faceFraming';
import { useRedraw } from './redraw';
import { type ScreenRect, useScreenRectStore } from './screenRectStore';
import { boxScreenRect, findAssetObject, objectScreenRect, sameScreenRect } from './screenRects';
import { useViewportStore } from './viewportStore';

const [x, y, z] = faceBox.centre;
/**
 * Both corners share one z: the face is measured as a flat rectangle.
 */
const faceMin: Vec3 = [x - faceBox.width / 2, y - faceBox.height / 2, z];
const faceMax: Vec3 = [x + faceBox.width / 2, y + faceBox.height / 2, z];

/** Tells the shell where the face and the selected model stand, so that it can frame them. */
export function ScreenRectTracker() {
  const assetId = useViewportStore((view) => view.selectedModelAssetId);
  useRedraw();
  const last = useRef<{ face: ScreenRect | null; model: ScreenRect | null }>({
    face: null,
    model: null,
  });
  useFrame(({ scene, camera, size }) => {
    // The camera may have moved in this very frame, and no other may follow.
    camera.updateMatrixWorld();
    const { setRect, setFaceRect } = useScreenRectStore.getState();
    const face = boxScreenRect(faceMin, faceMax, camera, size);
    if (!sameScreenRect(face, last.current.face)) {
      last.current.face = face;
      setFaceRect(face);
    }
    const object = assetId === null ? null : findAssetObject(scene, assetId);
    // Without a selection this is null, and the comparison below then clears the former model's
    // rectangle.
    const model = object && objectScreenRect(object, camera, size);
    if (!sameScreenRect(model, last.current.model)) {
      last.current.model = model;
      setRect(model);
    }
  });
  useEffect(
    () => () => {
      // The store outlives the view, and would go on giving rectangles for a view that is gone.
      const { setRect, setFaceRect } = useScreenRectStore.getState();
      setRect(null);
      setFaceRect(null);
    },
    [],
  );
  return null;
}
