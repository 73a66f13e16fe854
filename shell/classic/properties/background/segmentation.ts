/*
 * Reads and writes the background settings in the project's manifest.
 */
import type { BackgroundSegmentationConfig } from '../../../../document/manifest/backdrop';
import { useProjectStore } from '../../../../document/store/projectStore';

/**
 * The base of the first write only: a patch of fullFrame alone then also stores blur mode with
 * strength 15, still disabled.
 */
const newBackground: BackgroundSegmentationConfig = {
  enabled: false,
  mode: 'blur',
  blurStrength: 15,
  edgeSoftness: 0.15,
  hairDetail: 0.7,
  spillSuppression: 0.3,
};

export const storedSegmentation = () =>
  useProjectStore.getState().project?.manifest.metadata?.backgroundSegmentation as
    | BackgroundSegmentationConfig
    | undefined;

/** What the filter draws behind the person; empty until something is set. */
export const useSegmentation = (): BackgroundSegmentationConfig =>
  useProjectStore(({ project }) => project?.manifest.metadata?.backgroundSegmentation) ?? nothing;

/**
 * One shared object, so an unset background keeps the same identity between renders.
 */
const nothing: BackgroundSegmentationConfig = {};

/**
 * The merge is shallow: a patched field replaces the old one whole.
 */
export function writeSegmentation(patch: Partial<BackgroundSegmentationConfig>): void {
  const config = { ...(storedSegmentation() ?? newBackground), ...patch };
  useProjectStore.getState().setBackgroundSegmentationConfig(config);
}
