import { useEffect } from 'react';
import { hostBridge } from '../../base/hostBridge';
import type { BlendshapeClip } from '../../scene/panels/blendshapes/blendshapeClip';
import { loadAppPart } from '../store/appParts';

/** Receives the face takes that a connected phone records. `onTake` must be the same throughout. */
export function useBlendshapeTakes(onTake: (frameCount: number) => void): void {
  useEffect(() => hostBridge()?.onBlendshapeClip((take) => void keepTake(take, onTake)), [onTake]);
}

async function keepTake(take: unknown, onTake: (frameCount: number) => void): Promise<void> {
  const { names, frames } = (take ?? {}) as Partial<BlendshapeClip>;
  if (!Array.isArray(names) || !Array.isArray(frames) || frames.length === 0) return;
  const { useBlendshapeClipStore } = await loadAppPart('BlendshapeClips');
  const end = Number((frames as BlendshapeClip['frames']).at(-1)?.t);
  const duration = end > 0 ? end : 1;
  useBlendshapeClipStore.getState().setClip({ names, frames, duration });
  onTake(frames.length);
}
