/*
 * Carries recorded takes from the host to the clip store, for as long as the calling component is
 * mounted.
 */
import { useEffect } from 'react';
import { hostBridge } from '../../bridge/hostBridge';
import { readBlendshapeTake } from '../../scene/panels/blendshapes/blendshapeClip';
import { loadAppPart } from '../../workbench/appParts';

/** Receives the face takes that a connected phone records. `onTake` must be the same throughout. */
export function useBlendshapeTakes(onTake: (frameCount: number) => void): void {
  useEffect(() => hostBridge()?.onBlendshapeClip((take) => void keepTake(take, onTake)), [onTake]);
}

async function keepTake(message: unknown, onTake: (frameCount: number) => void): Promise<void> {
  const take = readBlendshapeTake(message);
  // An unreadable message ends here, before the part with the store is loaded.
  if (!take) return;
  const { useBlendshapeClipStore } = await loadAppPart('BlendshapeClips');
  useBlendshapeClipStore.getState().setClip(take);
  // Called last, so that whatever it brings up finds the take already stored.
  onTake(take.frames.length);
}
