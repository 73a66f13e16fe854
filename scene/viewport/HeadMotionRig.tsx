/*
 * Moves and turns a group around its children by the simulated head motion. In each step the
 * preview is advanced first and its pose read afterwards, so the group doesn't lag a step behind.
 */
import { type ReactNode, useRef } from 'react';
import { type Group, MathUtils } from 'three';
import { currentHeadMotion, useMotionPreviewStore } from '../panels/motion/motionPreviewStore';
import { frameOrder } from './frameOrder';
import { useMotion, useRedrawOn } from './redraw';

/** Carries all that sits on the head through its simulated movement. */
export function HeadMotionRig({ children }: { readonly children: ReactNode }) {
  const head = useRef<Group>(null);
  useRedrawOn(useMotionPreviewStore);
  useMotion((seconds) => {
    // Taken before the advance: a step that ends playback still returns true.
    const { playing, advance } = useMotionPreviewStore.getState();
    advance(seconds);
    const { position, rotation } = currentHeadMotion();
    head.current?.position.set(...position);
    const [pitch, yaw, roll] = rotation;
    head.current?.rotation.set(
      MathUtils.degToRad(pitch),
      MathUtils.degToRad(yaw),
      MathUtils.degToRad(roll),
    );
    return playing;
  }, frameOrder.head);
  return <group ref={head}>{children}</group>;
}
