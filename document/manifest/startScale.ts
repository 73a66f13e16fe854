import { finiteOr } from '../../base/json';
import { readModelData } from '../../gltf/modelData';
import { modelExtent } from '../../gltf/modelExtent';
import type { ProjectAsset } from '../projectRecord';

const centimetresPerMetre = 100;

/** The scene counts centimetres. Hardly anything on a face is smaller than one; in metres, all is. */
const smallestInCentimetres = 1;

/** The `scale` that a model starts with, and from which every other usual size counts. */
export function startScale(model: ProjectAsset | undefined): number {
  const { startScale: known, convertedFrom } = model?.metadata ?? {};
  if (finiteOr(known, 0) > 0) return known!;
  // The converter writes metres.
  return convertedFrom === 'fbx' || isInMetres(model) ? centimetresPerMetre : 1;
}

/** Told by the size, since the file doesn't say. */
export function isInMetres(model: ProjectAsset | undefined): boolean {
  return extentOf(model) < smallestInCentimetres;
}

/**
 * What a model's sizes are to be multiplied by for its new version to look as large. Versions differ
 * somewhat in size anyway; only another unit makes one a hundred times as large.
 */
export function unitChange(earlier: ProjectAsset, later: ProjectAsset): number {
  const power = Math.round(Math.log10(extentOf(earlier) / extentOf(later)));
  return Math.abs(power) >= 2 ? 10 ** power : 1;
}

/** Not a number for what has no size. */
function extentOf(model: ProjectAsset | undefined): number {
  const opened = model?.type === 'model' && model.data && readModelData(model.data);
  return (opened && modelExtent(opened)) || Number.NaN;
}
