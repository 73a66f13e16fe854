import { useEffect, useRef } from 'react';
import { stringOr } from '../../../base/json';
import type { FilterManifest } from '../../../document/filterManifest';
import { findProjectFile } from '../../../document/manifest/projectFiles';
import type { ProjectRecord } from '../../../document/projectRecord';
import { useProjectStore } from '../../../document/store/projectStore';
import { layoutFaceBox } from '../../store/layoutGeometry';
import { fitMediaAspect } from './fitMediaAspect';
import { isMediaLayer, listLayers } from './placedLayers';
import { useFrameAspect } from './useFrameAspect';

/** Gives new pictures their own proportions, until the author resizes them. */
export function useMediaAspectFit(): void {
  const frameAspect = useFrameAspect();
  const knownProjects = useRef(new WeakSet<ProjectRecord>());

  useEffect(() => {
    const fitAll = (project: ProjectRecord) => {
      knownProjects.current.add(project);
      const layers = fittedLayers(project, frameAspect);
      if (layers) useProjectStore.getState().updateManifest({ ...project.manifest, layers });
    };
    const { project } = useProjectStore.getState();
    if (project) fitAll(project);
    return useProjectStore.subscribe(({ project }) => {
      // One that was here before comes from undo or redo, which a new commit would cut short.
      if (project && !knownProjects.current.has(project)) fitAll(project);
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
    if (!isMediaLayer(layer) || !layer.source || layer.fit) return layer;
    const asset = findProjectFile(manifest, assets, stringOr(layer.source));
    const size = fitMediaAspect(layer, asset, faceBox, frameAspect);
    if (!size) return layer;
    isChanged = true;
    return { ...layer, transform: { ...layer.transform, size } };
  });
  return isChanged ? layers : undefined;
}
