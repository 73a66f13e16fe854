/*
 * Reads and changes the box of a media layer: its position, size and attachment, and whether its
 * sides keep their ratio. Readers fill gaps with the defaults of the attachment, so callers get a
 * complete box. The editing functions return a manifest built by merging and read the layer from
 * the one they are given. A new source, a new attachment or restored proportions take their size
 * from the picture's natural shape, while a changed side scales the present box.
 */
import { asObject, stringOr, vec2Or } from '../../base/json';
import type {
  FilterManifest,
  ManifestPointer,
  MediaLayer,
  Vec2,
} from '../../document/filterManifest';
import { getAtPointer, joinPointer, mergeAtPointer } from '../../document/manifest/pointer';
import { findProjectFile } from '../../document/manifest/projectFiles';
import type { ProjectAsset } from '../../document/projectRecord';
import { faceAttachedMediaSize, mediaFrameSize } from '../../import/add-layer/mediaLayer';

export type Attachment = 'frame' | 'face';

/** Where a media layer lies: in fractions of the frame, or in widths and heights of the face. */
export interface MediaBox {
  readonly position: Vec2;
  readonly size: Vec2;
}

/**
 * The frame's default is a square in a 9:16 frame, as 0.4 × 9 / 16 = 0.225.
 */
const defaultBoxes: Readonly<Record<Attachment, MediaBox>> = {
  frame: { position: [0.5, 0.5], size: [0.4, 0.225] },
  face: { position: [0, 0], size: [1, 0.75] },
};

export const attachmentOf = ({ attachment }: Partial<MediaLayer>): Attachment =>
  attachment === 'face' ? 'face' : 'frame';

/**
 * A layer without a fit counts as keeping its proportions; only an explicit stretch frees them.
 */
export const keepsProportions = ({ fit }: Partial<MediaLayer>) => fit !== 'stretch';

export function mediaLayerAt(
  manifest: FilterManifest,
  pointer: ManifestPointer,
): Partial<MediaLayer> {
  return asObject(getAtPointer(manifest, pointer));
}

/**
 * Position and size fall back separately: a frame layer that stores only a size of [0.4, 0.3]
 * still gets the position [0.5, 0.5].
 */
export function mediaBoxOf(layer: Partial<MediaLayer>): MediaBox {
  const { position, size } = asObject(layer.transform);
  const fallback = defaultBoxes[attachmentOf(layer)];
  return {
    position: vec2Or(position, fallback.position),
    size: vec2Or(size, fallback.size),
  };
}

/** Shows another file of the project, in a box of its shape. */
export function setMedia(
  manifest: FilterManifest,
  pointer: ManifestPointer,
  source: string,
  assets: readonly ProjectAsset[],
): FilterManifest {
  const layer = mediaLayerAt(manifest, pointer);
  const size = naturalSize(manifest, assets, source, attachmentOf(layer));
  const placed = placeMedia(manifest, pointer, { size });
  // A stretched layer stays stretched when its source changes.
  return mergeAtPointer(placed, pointer, { source, fit: layer.fit ?? 'contain' });
}

export function attachMedia(
  manifest: FilterManifest,
  pointer: ManifestPointer,
  attachment: Attachment,
  assets: readonly ProjectAsset[],
): FilterManifest {
  const { source } = mediaLayerAt(manifest, pointer);
  const size = naturalSize(manifest, assets, stringOr(source), attachment);
  // The old position is in the units of the old attachment and would mean another place, so it is
  // reset. Both members of the box have to be passed, because placeMedia still sees the old
  // attachment and would fill a gap with its values.
  const { position } = defaultBoxes[attachment];
  const attached = mergeAtPointer(placeMedia(manifest, pointer, { position, size }), pointer, {
    attachment,
  });
  // The requirement is only ever switched on here; going back to the frame leaves it as it is,
  // since other parts of the filter may need the face.
  return attachment === 'face'
    ? mergeAtPointer(attached, '/metadata', { faceTrackingRequired: true })
    : attached;
}

/** Taking the proportions up again gives the box the height that fits the picture. */
export function keepProportions(
  manifest: FilterManifest,
  pointer: ManifestPointer,
  isKept: boolean,
  assets: readonly ProjectAsset[],
): FilterManifest {
  if (!isKept) return mergeAtPointer(manifest, pointer, { fit: 'stretch' });
  const layer = mediaLayerAt(manifest, pointer);
  const natural = naturalSize(manifest, assets, stringOr(layer.source), attachmentOf(layer));
  const [width] = mediaBoxOf(layer).size;
  // The width stays and only the ratio of the natural size counts. For 4:3 in a 9:16 frame, a
  // width of 0.4 gives 0.4 × 3 / 4 × 9 / 16 = 0.16875, stored as 0.1688.
  const size: Vec2 = [width, usableSide((width * natural[1]) / natural[0])];
  return mergeAtPointer(placeMedia(manifest, pointer, { size }), pointer, { fit: 'contain' });
}

/** Sets the width (0) or the height (1); the other side follows while proportions are kept. */
export function setMediaSide(
  manifest: FilterManifest,
  pointer: ManifestPointer,
  side: 0 | 1,
  length: number,
): FilterManifest {
  const layer = mediaLayerAt(manifest, pointer);
  const { size } = mediaBoxOf(layer);
  const other = side === 0 ? 1 : 0;
  // A box without an area has no proportions to keep.
  const follows = keepsProportions(layer) && size[0] > 0 && size[1] > 0;
  // With a box of [0.4, 0.3] and a new width of 0.8, the height becomes 0.8 × 0.3 / 0.4 = 0.6.
  // Only the side that follows is rounded and kept from vanishing; the given length is stored as
  // it is.
  const otherLength = follows ? usableSide((length * size[other]) / size[side]) : size[other];
  const changed = side === 0 ? [length, otherLength] : [otherLength, length];
  const sized = mergeAtPointer(manifest, joinPointer(pointer, 'transform'), { size: changed });
  return mergeAtPointer(sized, pointer, { fit: layer.fit ?? 'contain' });
}

/** Stores the whole box, so that what was a default until now stays where it is. */
function placeMedia(
  manifest: FilterManifest,
  pointer: ManifestPointer,
  box: Partial<MediaBox>,
): FilterManifest {
  const layer = mediaLayerAt(manifest, pointer);
  // Later spreads win: the rotation of 0 yields to a stored one, and the new box overrides the one
  // read from the layer.
  const transform = { rotation: 0, ...layer.transform, ...mediaBoxOf(layer), ...box };
  return mergeAtPointer(manifest, pointer, { transform });
}

/**
 * The lower limit matches the smallest side that the number fields accept, so 0.004 becomes 0.01.
 */
const usableSide = (length: number) => Number(Math.max(length, 0.01).toFixed(4));

function naturalSize(
  manifest: FilterManifest,
  assets: readonly ProjectAsset[],
  source: string,
  attachment: Attachment,
): Vec2 {
  const picture = findProjectFile(manifest, assets, source);
  return attachment === 'face' ? faceAttachedMediaSize(picture) : mediaFrameSize(picture);
}
