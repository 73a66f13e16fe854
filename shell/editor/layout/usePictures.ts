import { useLayoutEffect, useState } from 'react';
import { releaseAddress, shareAddress } from '../../../base/pictureAddress';
import type { ProjectAsset } from '../../../document/projectRecord';

/** Addresses of the asset's frames, or of its one picture, for as long as the caller shows them. */
export function usePictures(asset: ProjectAsset | undefined): readonly string[] {
  const [pictures, setPictures] = useState<readonly string[]>([]);
  const { frames, data } = asset ?? {};
  // Before anything is painted, or the layer would seem to have lost its media for a moment.
  useLayoutEffect(() => {
    const sources = frames?.length ? frames : data ? [data] : [];
    setPictures(sources.map(shareAddress));
    return () => sources.forEach(releaseAddress);
  }, [frames, data]);
  return pictures;
}
