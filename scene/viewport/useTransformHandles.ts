import { useThree } from '@react-three/fiber';
import { useEffectEvent, useLayoutEffect } from 'react';
import { Matrix4, type Object3D } from 'three';
import { TransformControls } from 'three/addons/controls/TransformControls.js';
import { preferMiddleHandle } from './middleHandle';
import { scaleByDrag } from './scaleByDrag';
import type { GizmoMode } from './viewportStore';

interface DragListeners {
  /** With every step of a drag. */
  readonly onDrag?: () => void;
  /** Once it is let go, if it has changed. */
  readonly onDragged?: () => void;
}

/**
 * Handles that move, turn or resize an object, while the camera stands still. They reckon in the scene's
 * own space, so they can't stand within anything that moves.
 */
export function useTransformHandles(
  model: Object3D | null,
  mode: GizmoMode,
  { onDrag, onDragged }: DragListeners,
): void {
  const get = useThree((state) => state.get);
  const drag = useEffectEvent(() => onDrag?.());
  const dragged = useEffectEvent(() => onDragged?.());
  useLayoutEffect(() => {
    if (!model) return;
    const { camera, scene, gl, events, invalidate } = get();
    const surface: HTMLElement = events.connected ?? gl.domElement;
    const handles = new TransformControls(camera, surface);
    scaleByDrag(handles);
    preferMiddleHandle(handles);
    const before = new Matrix4();
    const holdCamera = (isHeld: boolean) => {
      const orbit = get().controls as { enabled?: boolean } | null;
      if (orbit) orbit.enabled = !isHeld;
    };
    handles.addEventListener('dragging-changed', ({ value }) => holdCamera(value === true));
    handles.addEventListener('mouseDown', () => {
      model.updateMatrix();
      before.copy(model.matrix);
    });
    handles.addEventListener('mouseUp', () => {
      model.updateMatrix();
      if (!model.matrix.equals(before)) dragged();
    });
    handles.addEventListener('objectChange', drag);
    // For a view that draws only what has changed.
    handles.addEventListener('change', () => invalidate());
    handles.setMode(mode);
    handles.attach(model);
    const helper = handles.getHelper();
    scene.add(helper);
    invalidate();

    const letGo = () => handles.pointerUp(null);
    const endings = ['pointercancel', 'blur'] as const;
    for (const ending of endings) window.addEventListener(ending, letGo);
    return () => {
      for (const ending of endings) window.removeEventListener(ending, letGo);
      if (handles.dragging) holdCamera(false);
      scene.remove(helper);
      handles.dispose();
      invalidate();
      // Disposing the handles gives touches to the browser; they still have to move the camera.
      surface.style.touchAction = 'none';
    };
  }, [get, model, mode]);
}
