import { useRef } from 'react';
import type { MediaLayer, TextLayer } from '../../../document/filterManifest';
import type { ProjectAsset } from '../../../document/projectRecord';
import { useProjectStore } from '../../../document/store/projectStore';
import { mediaAsset } from './mediaAsset';
import {
  areSamePlaces,
  isMediaLayer,
  isTextLayer,
  type PlacedLayer,
  placedLayers,
} from './placedLayers';

/** The same list for as long as layers only move: each item follows its own layer. */
export function usePlacedLayers(): readonly PlacedLayer[] {
  const known = useRef<readonly PlacedLayer[]>([]);
  return useProjectStore(({ project }) => {
    const places = placedLayers(project?.manifest.layers);
    if (!areSamePlaces(known.current, places)) known.current = places;
    return known.current;
  });
}

/** Undefined for the moment in which the layer has gone and its item not yet. */
export function useMediaLayer(index: number): MediaLayer | undefined {
  return useProjectStore(({ project }) => {
    const layer = project?.manifest.layers?.[index];
    return isMediaLayer(layer) ? layer : undefined;
  });
}

export function useTextLayer(index: number): TextLayer | undefined {
  return useProjectStore(({ project }) => {
    const layer = project?.manifest.layers?.[index];
    return isTextLayer(layer) ? layer : undefined;
  });
}

export function useMediaAsset(index: number): ProjectAsset | undefined {
  return useProjectStore(({ project }) => {
    const layer = project?.manifest.layers?.[index];
    if (!project || !isMediaLayer(layer)) return undefined;
    return mediaAsset(layer, project.manifest.assets, project.assets);
  });
}
