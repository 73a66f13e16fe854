import type { MediaLayer, Vec2 } from '../../../document/filterManifest';
import type { ProjectAsset } from '../../../document/projectRecord';
import { type FrameBox, isFaceAttached } from '../../../scene/geometry/layoutGeometry';
import { sixDecimals } from './dragLayer';

const smallestHeight = 0.02;
const tolerance = 0.01;

/** The size that gives the layer its picture's proportions; undefined when it is right as it is. */
export function fitMediaAspect(
  layer: MediaLayer,
  asset: ProjectAsset | undefined,
  faceBox: FrameBox,
  frameAspect: number,
): Vec2 | undefined {
  const size = layer.transform?.size;
  const { width: pictureWidth = 0, height: pictureHeight = 0 } = asset?.metadata ?? {};
  if (layer.fit || !size || !(pictureWidth > 0 && pictureHeight > 0)) return undefined;

  const unit = isFaceAttached(layer) ? faceBox : { width: 1, height: 1 };
  const width = size[0] * unit.width;
  const height = size[1] * unit.height;
  if (!(width > 0 && height > 0)) return undefined;

  const pictureAspect = pictureWidth / pictureHeight;
  if (Math.abs((width / height) * frameAspect - pictureAspect) < tolerance) return undefined;

  const fitted = (width * frameAspect) / pictureAspect / unit.height;
  const next = Math.max(smallestHeight, sixDecimals(fitted));
  // A very wide picture stays at the smallest height: without this, it would be fitted for ever.
  return next === size[1] ? undefined : [size[0], next];
}
