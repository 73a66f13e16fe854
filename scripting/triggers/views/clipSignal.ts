import { ownMember } from '../../../base/json';
import { useBlendshapeClipStore } from '../../../scene/panels/blendshapes/blendshapeClipStore';

export interface ClipSignal {
  /** The recorded clip's value at its playhead. */
  readonly score: number;
  /** Its lowest and highest value over the whole clip. */
  readonly range?: { readonly min: number; readonly max: number };
}

/** What the recorded face clip holds for a blendshape; null without a clip, or without that signal. */
export function useClipSignal(blendshape = ''): ClipSignal | null {
  const score = useBlendshapeClipStore(({ clip, scores }) =>
    clip ? ownMember(scores, blendshape) : undefined,
  );
  const range = useBlendshapeClipStore(({ ranges }) => ownMember(ranges, blendshape));
  return typeof score === 'number' ? { score, range: range as ClipSignal['range'] } : null;
}
