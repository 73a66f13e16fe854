/*
 * Yields an issue where a manifest field names an asset by key and "assets" has no such key. The
 * exported generator runs its checks for audio, live face patches and camera skins in turn and
 * passes their issues straight through, so a caller receives them in that order while iterating.
 * They share one lookup, isUnknown, which leaves unset names alone. Severity follows the effect on
 * device: a blocker where sound or patches fail, a warning where the SDK carries on without the
 * asset.
 */
import { asList, asObject } from '../../base/json';
import { prose } from '../../base/prose';
import type { ExportIssue, ExportIssueLocator } from '../exportIssue';
import type { ExportSubject } from './exportSubject';
import { assetLocator, blocker, isBlank, isName, jsonPointer, warning } from './finding';

/** Checks the fields that name assets by key: sounds, live face patches and camera skins. */
export function* checkAudioReferences(subject: ExportSubject): Generator<ExportIssue> {
  yield* checkAudio(subject);
  yield* checkLiveFacePatches(subject);
  yield* checkCameraSkins(subject);
}

function* checkAudio({ manifest, assets }: ExportSubject): Generator<ExportIssue> {
  const audio = asObject(manifest.audio);
  // A blank "track" moves the check to "asset". The pointer uses the same member, so the issue
  // lands on the field that was read; when "track" is filled in, "asset" is not looked at.
  const member = isBlank(audio.track) ? 'asset' : 'track';
  const name = audio[member];
  if (isUnknown(assets, name)) {
    yield blocker(
      'ref.asset.unknown',
      { target: 'audio', pointer: jsonPointer('audio', member) },
      prose`The audio track names asset "${name}", which is not in "assets". The audio runtime
        refuses to start on an unknown track id — in a game package that aborts the whole game, not
        just the sound.`,
    );
  }
  for (const [index, track] of asList(audio.tracks).entries()) {
    // An entry is either the asset key itself or an object holding it under "asset". The pointer
    // stops at the entry's index in both cases.
    const key = typeof track === 'string' ? track : asObject(track).asset;
    if (!isUnknown(assets, key)) continue;
    yield blocker(
      'ref.asset.unknown',
      { target: 'audio', pointer: jsonPointer('audio', 'tracks', index) },
      prose`Audio track ${index} names asset "${key}", which is not in "assets". The audio runtime
        refuses to start on an unknown track id.`,
    );
  }
}

function* checkLiveFacePatches({ metadata, assets }: ExportSubject): Generator<ExportIssue> {
  const { enabled, mode, modelAsset, colorLutAsset } = asObject(metadata.liveFacePatches);
  // Outside 'modelAnchored' mode, or with the patches switched off, leftover model and LUT names
  // are not reported.
  if (!enabled || mode !== 'modelAnchored') return;
  const locator = (member: string): ExportIssueLocator => ({
    target: 'liveFacePatches',
    pointer: jsonPointer('metadata', 'liveFacePatches', member),
  });
  if (isUnknown(assets, modelAsset)) {
    yield blocker(
      'ref.asset.unknown',
      locator('modelAsset'),
      prose`Live face patches are anchored to model asset "${modelAsset}", which is not in "assets".
        Without it the SDK has no node hierarchy to place the patches on and none of them render.`,
    );
  }
  if (isUnknown(assets, colorLutAsset)) {
    yield warning(
      'ref.asset.unknown',
      locator('colorLutAsset'),
      prose`The live-face-patch colour LUT "${colorLutAsset}" is not in "assets". The SDK treats it
        as optional and renders the patches ungraded.`,
    );
  }
}

function* checkCameraSkins({ assets, assetEntries }: ExportSubject): Generator<ExportIssue> {
  for (const [key, entry] of assetEntries) {
    const skin = asObject(entry.cameraSkin);
    if (!skin.enabled) continue;
    // The fields are tested separately, so one skin can yield two warnings.
    for (const field of ['matcapAsset', 'specularAsset']) {
      const name = skin[field];
      if (!isUnknown(assets, name)) continue;
      yield warning(
        'ref.asset.unknown',
        assetLocator(key, 'cameraSkin', field),
        prose`Asset "${key}" names ${field} "${name}", which is not in "assets". The SDK treats
          these lighting textures as optional and renders the camera skin without it.`,
      );
    }
  }
}

/** True for a name that is set but is no asset key. */
function isUnknown(assets: object, name: unknown): name is string {
  // Object.hasOwn keeps inherited members out: the name "toString" is unknown unless the manifest
  // really declares such an asset.
  return isName(name) && !Object.hasOwn(assets, name);
}
