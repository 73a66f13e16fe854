import {
  asObject,
  booleanOr,
  finiteOr,
  isObject,
  type JsonObject,
  ownMember,
} from '../../base/json';
import type { FilterManifest, ManifestPointer } from '../filterManifest';
import { findEntry, patchEntry } from './assetEntries';
import { getAtPointer, joinPointer, mergeAtPointer } from './pointer';
import type { AssetReference } from './projectFiles';

/** A segment of the tracked hand; landmarks count along the 21-point hand from the wrist. */
export interface HandAnchorPreset {
  readonly id: string;
  readonly label: string;
  readonly finger: string;
  readonly startLandmark: number;
  readonly endLandmark: number;
}

export const handAnchorPresets: readonly HandAnchorPreset[] = [
  preset('ring-middle', 'Ring finger · middle joint', 'ring', 13, 14),
  preset('ring-base', 'Ring finger · base', 'ring', 0, 13),
  preset('index-middle', 'Index finger · middle joint', 'index', 5, 6),
  preset('middle-middle', 'Middle finger · middle joint', 'middle', 9, 10),
  preset('little-middle', 'Little finger · middle joint', 'pinky', 17, 18),
  preset('thumb-tip', 'Thumb · tip', 'thumb', 3, 4),
  preset('wrist', 'Wrist', 'ring', 0, 9),
  preset('palm', 'Palm centre', 'ring', 0, 17),
];

function preset(
  id: string,
  label: string,
  finger: string,
  startLandmark: number,
  endLandmark: number,
): HandAnchorPreset {
  return { id, label, finger, startLandmark, endLandmark };
}

export function matchHandAnchorPreset(anchor: unknown): HandAnchorPreset | undefined {
  const { startLandmark, endLandmark } = asObject(anchor);
  return handAnchorPresets.find(
    (known) =>
      known.startLandmark === finiteOr(startLandmark, -1) &&
      known.endLandmark === finiteOr(endLandmark, -1),
  );
}

export function applyHandAnchorPreset(
  manifest: FilterManifest,
  model: ManifestPointer,
  { finger, startLandmark, endLandmark }: HandAnchorPreset,
): FilterManifest {
  const anchor = { enabled: true, finger, startLandmark, endLandmark };
  return mergeAtPointer(manifest, joinPointer(model, 'handAnchor'), anchor);
}

/** Moves a model between the hand and the face; engines look for hands only where they are told to. */
export function setHandAttachment(
  manifest: FilterManifest,
  model: ManifestPointer,
  target: 'hand' | 'face',
): FilterManifest {
  const anchor = joinPointer(model, 'handAnchor');
  if (target === 'hand') {
    const segment = matchHandAnchorPreset(getAtPointer(manifest, anchor)) ?? handAnchorPresets[0]!;
    const attached = applyHandAnchorPreset(manifest, model, segment);
    const moved = mergeAtPointer(attached, model, { faceOcclusion: false });
    return mergeAtPointer(moved, '/metadata', { handTrackingRequired: true });
  }
  const detached = mergeAtPointer(manifest, anchor, { enabled: false });
  return mergeAtPointer(detached, model, { faceOcclusion: undefined });
}

export function isHandAnchored(entry: unknown): boolean {
  const anchor = ownMember(entry, 'handAnchor');
  return anchor != null && booleanOr(asObject(anchor).enabled, true);
}

/** A copy of the anchor that ties a game-world model to the head. */
export function readModelHeadAnchor(
  manifest: FilterManifest,
  model: AssetReference,
): JsonObject | undefined {
  const anchor = ownMember(findEntry(manifest, model)?.entry, 'headAnchor');
  return isObject(anchor) ? structuredClone(anchor) : undefined;
}

/** `null` lets the model go; the same manifest comes back when the reference finds no entry. */
export function setHeadAnchorByFile(
  manifest: FilterManifest,
  reference: AssetReference,
  anchor: JsonObject | null,
): FilterManifest {
  return patchEntry(manifest, reference, { headAnchor: anchor ?? undefined });
}

/** A model that leaves the game world loses its tie to the head, too. */
export function setGameWorldByFile(
  manifest: FilterManifest,
  reference: AssetReference,
  isInWorld: boolean,
): FilterManifest {
  const patch = isInWorld ? { gameWorld: true } : { gameWorld: undefined, headAnchor: undefined };
  return patchEntry(manifest, reference, patch);
}
