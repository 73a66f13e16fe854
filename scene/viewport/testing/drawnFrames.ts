import { _roots } from '@react-three/fiber';

const frames = 20;

/** The one 3D view of the page. */
export const stage = () => [..._roots.values()][0]!.store.getState();

/** Milliseconds a frame. Waits for the graphics card, which otherwise draws on behind our back. */
export function frameTimeOf(draw: () => void): number {
  const context = stage().gl.getContext();
  const pixel = new Uint8Array(4);
  const startedAt = performance.now();
  for (let frame = 0; frame < frames; frame++) {
    draw();
    context.readPixels(0, 0, 1, 1, context.RGBA, context.UNSIGNED_BYTE, pixel);
  }
  return (performance.now() - startedAt) / frames;
}

/** Drawing the same in bare three.js. */
export function bareFrameTime(): number {
  const { gl, scene, camera } = stage();
  return frameTimeOf(() => gl.render(scene, camera));
}
