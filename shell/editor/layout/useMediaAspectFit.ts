/*
 * Keeps media layers in their pictures' proportions by watching the project store. On mount, on a
 * new frame aspect and whenever the project object is replaced, the layers are checked, and the
 * manifest is settled only if some size came out different.
 */
import { useEffect } from 'react';
import { stringOr } from '../../../base/json';
import type { FilterManifest } from '../../../document/filterManifest';
import { findProjectFile } from '../../../document/manifest/projectFiles';
import type { ProjectRecord } from '../../../document/projectRecord';
import { useProjectStore } from '../../../document/store/projectStore';
import { layoutFaceBox } from '../../../scene/geometry/layoutGeometry';
import { fitMediaAspect } from './fitMediaAspect';
import { isMediaLayer, listLayers } from './placedLayers';
import { useFrameAspect } from './useFrameAspect';

/** Gives new pictures their own proportions, until the author resizes them. */
export function useMediaAspectFit(): void {
  const frameAspect = useFrameAspect();

  useEffect(() => {
    const fitAll = () => {
      const { project, settleManifest } = useProjectStore.getState();
      const layers = project && fittedLayers(project, frameAspect);
      // Settling may replace the project and so bring the subscriber back here; that ends because
      // fittedLayers gives undefined once no size changes.
      if (layers) settleManifest({ ...project.manifest, layers });
    };
    fitAll();
    return useProjectStore.subscribe(({ project }, before) => {
      if (project !== before.project) fitAll();
    });
  }, [frameAspect]);
}

function fittedLayers(
  { manifest, assets }: ProjectRecord,
  frameAspect: number,
): FilterManifest['layers'] | undefined {
  const faceBox = layoutFaceBox(frameAspect);
  let isChanged = false;
  const layers = listLayers(manifest.layers).map((layer) => {
    // A layer with a fit is left alone, and resizeMedia sets one, which is how a resize by hand
    // ends the fitting.
    if (!isMediaLayer(layer) || !layer.source || layer.fit) return layer;
    const asset = findProjectFile(manifest, assets, stringOr(layer.source));
    const size = fitMediaAspect(layer, asset, faceBox, frameAspect);
    if (!size) return layer;
    isChanged = true;
    return { ...layer, transform: { ...layer.transform, size } };
  });
  return isChanged ? layers : undefined;
}
