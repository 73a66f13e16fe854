import { useThree } from '@react-three/fiber';
import { useEffectEvent, useLayoutEffect } from 'react';
import { Matrix4, type Object3D } from 'three';
import { TransformControls } from 'three/addons/controls/TransformControls.js';
import { compactScale, type ModelTransform } from '../../../document/manifest/modelEntries';
import { joinPointer, mergeAtPointer } from '../../../document/manifest/pointer';
import { useProjectStore } from '../../../document/store/projectStore';
import type { AnchorOffsets } from '../../geometry/faceAnchor';
import { type GizmoMode, useViewportStore } from '../viewportStore';
import { placeModel, readPlacement } from './placement';
import { findManifestKeyForAsset } from './shownModels';

interface ModelGizmoProps {
  readonly model: Object3D;
  readonly assetId: string;
  readonly placement: ModelTransform;
  readonly offsets: AnchorOffsets;
}

const draggedParts: Readonly<Record<GizmoMode, keyof ModelTransform>> = {
  translate: 'position',
  rotate: 'rotation',
  scale: 'scale',
};

/** Handles that move, turn and resize the selected model. The filter changes when they are let go. */
export function ModelGizmo({ model, assetId, placement, offsets }: ModelGizmoProps) {
  const isEnabled = useViewportStore((view) => view.gizmoEnabled);
  const mode = useViewportStore((view) => view.gizmoMode);
  useTransformHandles(isEnabled ? model : null, mode, () => {
    const part = draggedParts[mode];
    const next = { ...placement, [part]: readPlacement(model, offsets)[part] };
    // By hand, for when rounding leads back to the old values, which would change nothing.
    placeModel(model, next, offsets);
    const isChanged = next[part].some((value, axis) => value !== placement[part][axis]);
    if (isChanged) writePlacement(assetId, next, part);
  });
  return null;
}

/** The handles reckon in the scene's own space, so they can't stand within the moving head. */
function useTransformHandles(model: Object3D | null, mode: GizmoMode, onDragged: () => void): void {
  const get = useThree((state) => state.get);
  const dragged = useEffectEvent(onDragged);
  useLayoutEffect(() => {
    if (!model) return;
    const { camera, scene, gl, events } = get();
    const surface: HTMLElement = events.connected ?? gl.domElement;
    const handles = new TransformControls(camera, surface);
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
    handles.setMode(mode);
    handles.attach(model);
    const helper = handles.getHelper();
    scene.add(helper);

    const letGo = () => handles.pointerUp(null);
    const endings = ['pointercancel', 'blur'] as const;
    for (const ending of endings) window.addEventListener(ending, letGo);
    return () => {
      for (const ending of endings) window.removeEventListener(ending, letGo);
      if (handles.dragging) holdCamera(false);
      scene.remove(helper);
      handles.dispose();
      // The handles take this back, but the camera still needs it.
      surface.style.touchAction = 'none';
    };
  }, [get, model, mode]);
}

function writePlacement(assetId: string, next: ModelTransform, part: keyof ModelTransform): void {
  const { setModelPosition, setModelRotation, setModelScale } = useViewportStore.getState();
  setModelPosition(next.position);
  setModelRotation(next.rotation);
  setModelScale(next.scale);

  const { setAssetTransform, updateManifest } = useProjectStore.getState();
  setAssetTransform(assetId, { [part]: next[part] });
  const { project } = useProjectStore.getState();
  const key = project && findManifestKeyForAsset(project.manifest, assetId, project.assets);
  if (!project || key === null) return;
  const stored = part === 'scale' ? compactScale(next.scale) : next[part];
  updateManifest(mergeAtPointer(project.manifest, joinPointer('/assets', key), { [part]: stored }));
}
