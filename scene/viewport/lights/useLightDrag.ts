/*
 * Turns pointer events on a light's handle into a drag. A press selects the light, holds the
 * camera still and stores a function that ends the drag; moves write only to the editor's preview;
 * the end clears up and, if the drag is kept, writes the last direction to the manifest.
 */
import { type ThreeEvent, useThree } from '@react-three/fiber';
import { useEffect, useRef } from 'react';
import { ownMember, vec3Or } from '../../../base/json';
import { updateLight } from '../../../document/manifest/lighting';
import { editManifest } from '../../../document/store/editManifest';
import { useLightsEditorStore } from '../../panels/lighting/lightsEditorStore';
import { takesClicks } from '../clicks';
import { pickHandleDirection } from './pickHandleDirection';

interface Captures {
  setPointerCapture(pointerId: number): void;
  releasePointerCapture(pointerId: number): void;
}

/** Pointer handlers that move a light around the head. The filter changes once, at the end. */
export function useLightDrag(id: string) {
  const get = useThree((state) => state.get);
  // Null while nothing is dragged, so it also tells move whether a drag is on.
  const endDrag = useRef<((keeps: boolean) => void) | null>(null);
  // A handle that goes away, with its light or the whole view, writes nothing.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another id is another light
  useEffect(() => () => endDrag.current?.(false), [id]);

  // The view may have no controls, and then there is nothing to hold.
  const holdCamera = (isHeld: boolean) => {
    const controls = get().controls as { enabled?: boolean } | null;
    if (controls) controls.enabled = !isHeld;
  };

  const press = (event: ThreeEvent<PointerEvent>) => {
    if (event.button !== 0) return;
    event.stopPropagation();
    // A drag still running is finished first; overwriting its function would leave its window
    // listeners behind.
    endDrag.current?.(true);
    useLightsEditorStore.getState().select(id);
    const { pointerId } = event;
    const sphere = event.target as unknown as Captures;
    // With the pointer captured, moves still arrive when it runs ahead of the ball.
    sphere.setPointerCapture(pointerId);
    holdCamera(true);

    const release = () => endDrag.current?.(true);
    const endings = ['pointerup', 'pointercancel', 'blur'] as const;
    for (const ending of endings) window.addEventListener(ending, release);
    endDrag.current = (keeps) => {
      // Cleared first, so that a second ending event finds nothing left to end.
      endDrag.current = null;
      for (const ending of endings) window.removeEventListener(ending, release);
      sphere.releasePointerCapture(pointerId);
      holdCamera(false);
      const { preview, setPreview } = useLightsEditorStore.getState();
      const direction = vec3Or(ownMember(preview, id), undefined);
      // A press without a move has no previewed direction, and so leaves the manifest alone.
      if (!direction) return;
      setPreview(id);
      if (keeps) editManifest((manifest) => updateLight(manifest, id, { direction }));
    };
  };

  const move = (event: ThreeEvent<PointerEvent>) => {
    // Moves also come from mere hovering, which must pass through untouched.
    if (!endDrag.current) return;
    event.stopPropagation();
    useLightsEditorStore.getState().setPreview(id, pickHandleDirection(event.ray));
  };

  // No callback is needed, but the click must still not reach what is behind the handle.
  return { onPointerDown: press, onPointerMove: move, ...takesClicks() };
}
