import { useEffect } from 'react';
import { hostBridge } from '../../base/hostBridge';
import type { BlendshapeClip } from '../../scene/panels/blendshapes/blendshapeClip';
import { toast } from '../../ui/notices/toast';
import { loadAppPart } from './appParts';

/** Receives the face takes that a connected phone records. */
export function useBlendshapeTakes(): void {
  useEffect(() => hostBridge()?.onBlendshapeClip((take) => void keepTake(take)), []);
}

async function keepTake(take: unknown): Promise<void> {
  const { names, frames } = (take ?? {}) as Partial<BlendshapeClip>;
  if (!Array.isArray(names) || !Array.isArray(frames) || frames.length === 0) return;
  const clips = await loadAppPart('BlendshapeClips');
  if (!clips) return;
  const end = Number((frames as BlendshapeClip['frames']).at(-1)?.t);
  const duration = end > 0 ? end : 1;
  clips.useBlendshapeClipStore.getState().setClip({ names, frames, duration });
  toast.success(
    'Blendshape take received',
    `${frames.length} frames. Open a 3D object's Shapes tab to scrub it.`,
  );
}
