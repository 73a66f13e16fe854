import { _roots, advance } from '@react-three/fiber';
import { createRoot } from 'react-dom/client';
import { useProjectStore } from '../../../document/store/projectStore';
import { useMotionPreviewStore } from '../../panels/motion/motionPreviewStore';
import { useAnimationPlaybackStore } from '../../panels/playback/playbackStore';
import { findAssetObject } from '../screenRects';
import { Viewport3D } from '../Viewport3D';
import { useViewportStore } from '../viewportStore';
import { riggedPlate } from './sampleModels';

const frames = 20;
const ids = ['one', 'two', 'three'];

const stage = () => [..._roots.values()][0]!.store.getState();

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
  while (!_roots.size || !ids.every((id) => findAssetObject(stage().scene, id))) {
    await new Promise((resolve) => setTimeout(resolve, 50));
  }
  return ids.length;
}

/** Waits for the graphics card, which otherwise draws on behind our back. */
function time(draw: () => void): number {
  const context = stage().gl.getContext();
  const pixel = new Uint8Array(4);
  const startedAt = performance.now();
  for (let frame = 0; frame < frames; frame++) {
    draw();
    context.readPixels(0, 0, 1, 1, context.RGBA, context.UNSIGNED_BYTE, pixel);
  }
  return (performance.now() - startedAt) / frames;
}

export const frameTime = () => time(() => advance(performance.now()));

export const bareFrameTime = () => {
  const { gl, scene, camera } = stage();
  return time(() => gl.render(scene, camera));
};
