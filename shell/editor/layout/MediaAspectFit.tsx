/*
 * Gives media layers the proportions of their files by writing corrected sizes into the project.
 * An effect runs when the project or the frame's aspect changes, works out the sizes and commits
 * them together. The commit brings a new project and so another run, which ends because fitted
 * layers yield no new size.
 */
import { useEffect, useRef } from 'react';
import type { FilterManifest } from '../../../document/filterManifest';
import type { ProjectRecord } from '../../../document/projectRecord';
import { useProjectStore } from '../../../document/store/projectStore';
import { layoutFaceBox } from '../../store/layoutGeometry';
import { fitMediaAspect } from './fitMediaAspect';
import { mediaAsset } from './mediaAsset';
import { isMediaLayer, listLayers } from './placedLayers';
import { useFrameAspect } from './useFrameAspect';

/** Draws nothing: gives new pictures their own proportions, until the author resizes them. */
export function MediaAspectFit() {
  const project = useProjectStore((store) => store.project);
  const frameAspect = useFrameAspect();
  const checked = useRef({ frameAspect, projects: new WeakSet<ProjectRecord>() });

  useEffect(() => {
    const { projects } = checked.current;
    // A new aspect makes even a known project worth checking, as sizes are shares of the frame: a
    // 2:1 picture 0.4 wide needs a height of 0.1125 at 9:16 but 0.2 at 1:1.
    const hasNewFrame = checked.current.frameAspect !== frameAspect;
    checked.current.frameAspect = frameAspect;
    // A project that was here before comes from undo or redo, which a new commit would cut short.
    if (!project || (projects.has(project) && !hasNewFrame)) return;
    projects.add(project);
    const layers = fittedLayers(project, frameAspect);
    if (layers) useProjectStore.getState().updateManifest({ ...project.manifest, layers });
  }, [project, frameAspect]);

  return null;
}

function fittedLayers(
  { manifest, assets }: ProjectRecord,
  frameAspect: number,
): FilterManifest['layers'] | undefined {
  const faceBox = layoutFaceBox(frameAspect);
  let isChanged = false;
  const layers = listLayers(manifest.layers).map((layer) => {
    // A fit marks a layer that has been sized by hand; resizing sets it, which ends the automatic
    // fitting.
    if (!isMediaLayer(layer) || !layer.source || layer.fit) return layer;
    const asset = mediaAsset(layer, manifest.assets, assets);
    const size = fitMediaAspect(layer, asset, faceBox, frameAspect);
    if (!size) return layer;
    isChanged = true;
    return { ...layer, transform: { ...layer.transform, size } };
  });
  // Undefined when nothing changed, so that the caller commits nothing.
  return isChanged ? layers : undefined;
}
