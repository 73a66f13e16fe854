/*
 * Fills the project with three models, mounts the real viewport and times its frames. The stores
 * are set before the viewport is rendered, and openScene has to finish before a frame is timed,
 * because the timers work on the mounted view. One timer runs a whole frame of the viewport, the
 * re-exported one only renders the same scene, so the gap between them is what the viewport adds.
 */
import { _roots, advance } from '@react-three/fiber';
import { createRoot } from 'react-dom/client';
import { useProjectStore } from '../../../document/store/projectStore';
import { useMotionPreviewStore } from '../../panels/motion/motionPreviewStore';
import { useAnimationPlaybackStore } from '../../panels/playback/playbackStore';
import { findAssetObject } from '../screenRects';
import { Viewport3D } from '../Viewport3D';
import { useViewportStore } from '../viewportStore';
import { frameTimeOf, stage } from './drawnFrames';
import { riggedPlate } from './sampleModels';

export { bareFrameTime } from './drawnFrames';

const ids = ['one', 'two', 'three'];

/** Shows three models that play, swing and move with the head; frames are drawn only when asked for. */
export async function openScene(): Promise<number> {
  const { createNewProject, addAsset } = useProjectStore.getState();
  createNewProject('Bench');
  const physicsConfig = { enabled: true, boneGroups: [{ bones: ['Ear.L', 'EarTip.L'] }] };
  for (const [index, id] of ids.entries()) {
    const transform = { position: [index, 4, 9], rotation: [0, 0, 0], scale: [1, 1, 1] } as const;
    const data = riggedPlate();
    addAsset({ id, type: 'model', name: id, data, metadata: {}, transform, physicsConfig });
  }
  useViewportStore.getState().setSelectedModelAssetId('one');
  useAnimationPlaybackStore.getState().setSelectedAnimationModelId('one');
  useMotionPreviewStore.getState().togglePlay();
  const host = document.body.appendChild(document.createElement('div'));
  host.style.cssText = 'position: fixed; inset: 0; width: 800px; height: 600px';
  createRoot(host).render(<Viewport3D isShown={false} />);
  // The number of roots is checked first, since stage() takes the first one for granted. Models
  // arrive some time after the render, so this looks again every 50 ms until all three are in the
  // scene.
  while (!_roots.size || !ids.every((id) => findAssetObject(stage().scene, id))) {
    await new Promise((resolve) => setTimeout(resolve, 50));
  }
  return ids.length;
}

/**
 * Unlike the bare render, advance also runs the callbacks registered for each frame.
 */
export const frameTime = () => frameTimeOf(() => advance(performance.now()));
