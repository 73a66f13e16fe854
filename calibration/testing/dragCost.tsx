/*
 * Runs the real fitting tool in a page so that a step of a drag can be timed. openTool mounts it,
 * feeds a sample model through its file input and waits for the handles; stepTime then moves the
 * object they hold, so it needs openTool to have finished.
 */
import { _roots, advance } from '@react-three/fiber';
import { flushSync } from 'react-dom';
import { createRoot } from 'react-dom/client';
import type { Object3D } from 'three';
import type { TransformControls } from 'three/addons/controls/TransformControls.js';
import { frameTimeOf, stage } from '../../scene/viewport/testing/drawnFrames';
import { riggedPlate } from '../../scene/viewport/testing/sampleModels';
import { ShoeAlignTool } from '../ShoeAlignTool';

export { bareFrameTime } from '../../scene/viewport/testing/drawnFrames';

const findHandles = () =>
  stage().scene.children.find(
    (child): child is Object3D & { controls: TransformControls } => 'controls' in child,
  )?.controls;

export async function openTool(): Promise<void> {
  const host = document.body.appendChild(document.createElement('div'));
  host.style.cssText = 'position: fixed; inset: 0';
  createRoot(host).render(<ShoeAlignTool />);
  const until = async (isReady: () => unknown) => {
    while (!isReady()) await new Promise((resolve) => setTimeout(resolve, 50));
  };
  // The input must be in the page and the 3D view registered before a file is handed over.
  await until(() => host.querySelector('input') && _roots.size);
  // A FileList has no constructor; a DataTransfer supplies one.
  const files = new DataTransfer();
  files.items.add(new File([riggedPlate()], 'shoe.glb'));
  const input = host.querySelector('input')!;
  input.files = files.files;
  // Has to bubble, since React listens at the root.
  input.dispatchEvent(new Event('change', { bubbles: true }));
  await until(findHandles);
}

/** A step of a drag: the numbers beside the view change, and the view is drawn. */
export const stepTime = () =>
  frameTimeOf(() => {
    const handles = findHandles()!;
    handles.object!.position.x += 0.0001;
    // Makes React render within the measured time instead of later.
    flushSync(() => handles.dispatchEvent({ type: 'objectChange' }));
    advance(performance.now());
  });
