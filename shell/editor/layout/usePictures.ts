import { useLayoutEffect, useState } from 'react';
import type { ProjectAsset } from '../../../document/projectRecord';

/** Addresses of the asset's frames, or of its one picture, for as long as the caller shows them. */
export function usePictures(asset: ProjectAsset | undefined): readonly string[] {
  const [pictures, setPictures] = useState<readonly string[]>([]);
  const { frames, data } = asset ?? {};
  // Before anything is painted, or the layer would seem to have lost its media for a moment.
  useLayoutEffect(() => {
    const sources = frames?.length ? frames : data ? [data] : [];
    const urls = sources.map((bytes) => URL.createObjectURL(new Blob([bytes as BlobPart])));
    setPictures(urls);
    return () => {
      for (const url of urls) URL.revokeObjectURL(url);
    };
  }, [frames, data]);
  return pictures;
}
