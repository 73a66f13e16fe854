export interface ClipSignal {
  /** The recorded clip's value at its playhead. */
  readonly score: number;
  /** Its lowest and highest value over the whole clip. */
  readonly range?: { readonly min: number; readonly max: number };
}

/** What the recorded face clip holds for a blendshape; null without a clip, or without that signal. */
export function useClipSignal(_blendshape: string | undefined): ClipSignal | null {
  return null;
}
