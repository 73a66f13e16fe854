import { invalidate, type RootState, useFrame } from '@react-three/fiber';
import { useEffect, useRef } from 'react';

/*
 * The stage draws only when something has changed. The renderer notices new and changed objects by
 * itself, but neither those that are taken away nor what is changed without React.
 */

/** Draws the scene anew after every render of the component. */
export function useRedraw(): void {
  useEffect(() => invalidate());
}

interface WatchedStore {
  subscribe(listener: () => void): () => void;
}

/** Draws the scene anew when a store changes that its frames read by themselves. */
export function useRedrawOn(store: WatchedStore): void {
  useEffect(() => store.subscribe(() => invalidate()), [store]);
}

/**
 * Runs in every frame, and asks for the next one as long as it gives true. The first frame after a
 * rest takes no time, however long the rest was.
 */
export function useMotion(
  move: (seconds: number, state: RootState) => boolean,
  order?: number,
): void {
  const isMoving = useRef(false);
  useFrame((state, seconds) => {
    isMoving.current = move(isMoving.current ? seconds : 0, state);
    if (isMoving.current) state.invalidate();
  }, order);
}
