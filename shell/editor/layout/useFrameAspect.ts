import { targetAspectRatios, usePreviewSource } from '../../../engine/previewSource';
import { useEnginePreview } from '../../../engine/useEnginePreview';

const portrait = 9 / 16;

/** Width over height of the frame that the filter is made for. */
export function useFrameAspect(): number {
  const target = usePreviewSource((source) => source.targetAspect);
  const sourceAspect = useEnginePreview(({ frameSize }) =>
    frameSize ? frameSize.width / frameSize.height : portrait,
  );
  return target === 'source' ? sourceAspect : targetAspectRatios[target];
}

const usualOutputHeight = 1080;

/** Height in px of the engine's picture, which font sizes refer to. */
export function useOutputHeight(): number {
  return useEnginePreview(({ renderSize }) => renderSize?.height) || usualOutputHeight;
}
