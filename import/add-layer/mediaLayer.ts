import { freeName } from '../../base/freeName';
import { sniffImageSize } from '../../base/imageSize';
import { asList, asObject } from '../../base/json';
import type { FilterLayer, FilterManifest, MediaLayer, Vec2 } from '../../document/filterManifest';
import type { ProjectAsset } from '../../document/projectRecord';
import { useEnginePreview } from '../../engine/useEnginePreview';
import { faceOvalAspect } from '../../scene/geometry/faceLandmarks';

type Pictured = Pick<ProjectAsset, 'metadata' | 'data' | 'frames'>;

export const newMediaLayerName = 'Media layer';

/** Adds an empty media layer; a picture only sizes its box. */
export function addMediaLayer(manifest: FilterManifest, picture?: Pictured) {
  const layers = asList(manifest.layers) as readonly FilterLayer[];
  const ids = new Set(layers.map((layer) => asObject(layer).id));
  const id = freeName('media_media', (name) => ids.has(name));
  const layer: MediaLayer = {
    id,
    type: 'media',
    name: newMediaLayerName,
    source: '',
    attachment: 'frame',
    transform: { position: [0.5, 0.5], size: mediaFrameSize(picture), rotation: 0 },
    opacity: 1,
    blendMode: 'normal',
    fit: 'contain',
    stage: 'after3D',
    enabled: true,
  };
  return { id, assetKey: '', manifest: { ...manifest, layers: [...layers, layer] } };
}

/** A box that shows the picture undistorted, in fractions of the frame. */
export function mediaFrameSize(picture?: Pictured): Vec2 {
  const { frameSize } = useEnginePreview.getState();
  const frameAspect = frameSize ? frameSize.width / frameSize.height : 9 / 16;
  return boxSize(0.4 * heightOverWidth(picture) * frameAspect, 0.4, 0.72);
}

/** The same for a layer on the face, in widths and heights of the face. */
export function faceAttachedMediaSize(picture?: Pictured): Vec2 {
  return boxSize(heightOverWidth(picture) * faceOvalAspect, 1, 2);
}

const smallestSide = 0.04;

function boxSize(height: number, width: number, tallest: number): Vec2 {
  return height > tallest
    ? [Math.max(smallestSide, (width * tallest) / height), tallest]
    : [width, Math.max(smallestSide, height)];
}

function heightOverWidth(picture: Pictured | undefined): number {
  const { width = 0, height = 0 } = picture?.metadata ?? {};
  if (width > 0 && height > 0) return height / width;
  // Pictures of an opened package come without notes on their size.
  const bytes = picture?.frames?.[0] ?? picture?.data;
  const size = bytes && sniffImageSize(bytes);
  return size ? size.height / size.width : 3 / 4;
}
