/*
 * Edits the `audio` block of a filter manifest, where sounds play as tracks or on face gestures.
 * Edits return a manifest for the caller to go on with. Requests for a gesture or for playback
 * first settle which sound is meant, then look for its entry in the list concerned, and change
 * that entry or append one. If no sound fits, they return a refusal before anything is edited. The
 * simpler edits take a pointer to a track and do not check that an asset exists.
 */
import {
  asList,
  asObject,
  clampFinite,
  finiteOr,
  isObject,
  type JsonObject,
  stringOr,
} from '../../base/json';
import type { FilterManifest, ManifestPointer } from '../filterManifest';
import { listAssetEntries } from './assetKeys';
import { type GestureTrigger, gestureTriggerFor, validGestureWords } from './gestureTriggers';
import {
  deleteAtPointer,
  getAtPointer,
  joinPointer,
  mergeAtPointer,
  setAtPointer,
} from './pointer';
import { findEntryKeyByFileName } from './projectFiles';

/**
 * `no-audio` means that the project holds no sound at all; `no-asset` means that the wanted one
 * was not found, and `available` lists the keys to choose from.
 */
export type AudioRefusal =
  | { readonly ok: false; readonly reason: 'no-audio' }
  | {
      readonly ok: false;
      readonly reason: 'no-asset';
      readonly asset: string;
      readonly available: readonly string[];
    };

export interface AudioTrackPatch {
  readonly autoplay?: boolean;
  readonly loop?: boolean;
  readonly volume?: number;
}

/** What plays a sound: with the filter, or on a gesture. */
type AudioList = 'tracks' | 'triggers';

export function addAudioTrack(manifest: FilterManifest, asset: string): FilterManifest {
  return append(manifest, 'tracks', { asset, autoplay: true, loop: false, volume: 1 });
}

/**
 * Changes only the settings named in the patch, whichever form the track is stored in.
 */
export function updateAudioTrack(
  manifest: FilterManifest,
  track: ManifestPointer,
  patch: AudioTrackPatch,
): FilterManifest {
  const current = getAtPointer(manifest, track);
  // A bare key has no room for settings, so it becomes an object first: `boing` with `loop: true`
  // turns into `{ asset: 'boing', loop: true }`.
  if (typeof current === 'string') {
    return setAtPointer(manifest, track, { asset: current, ...patch });
  }
  if (isObject(current)) return mergeAtPointer(manifest, track, patch);
  // With nothing at the pointer the patch lands on the audio block itself; a value that is neither
  // text nor object leaves the manifest as it was.
  return current === undefined ? mergeAtPointer(manifest, '/audio', patch) : manifest;
}

/**
 * The master volume ends at 1, while a single sound may go up to 2 when set by a request.
 */
export function setMasterVolume(manifest: FilterManifest, volume: number): FilterManifest {
  return mergeAtPointer(manifest, '/audio', { masterVolume: clampFinite(volume, 0, 1) });
}

/** The sound itself stays in the project. */
export function removeAudioTrack(manifest: FilterManifest, track: ManifestPointer): FilterManifest {
  return deleteAtPointer(manifest, track);
}

/** Every place that plays the sound, be it by itself or on a gesture. */
export function audioPointersFor({ audio }: FilterManifest, key: string): ManifestPointer[] {
  const block = asObject(audio);
  // List entries may be bare keys or objects with an `asset`, so both forms are compared.
  const inLists = ['tracks', 'triggers'].flatMap((list) =>
    asList(block[list]).flatMap((item, index) =>
      item === key || asObject(item).asset === key ? [`/audio/${list}/${index}`] : [],
    ),
  );
  // The block can also name one sound directly, outside the lists.
  const single = ['track', 'asset'].filter((name) => block[name] === key);
  // Pointers into a list come in rising order. `withoutSound` deletes from the last to the first,
  // because taking out index 0 before index 2 would shift the later entry to 1 and make its
  // pointer miss.
  return [...inLists, ...single.map((name) => `/audio/${name}`)];
}

/** What plays a sound that is gone would keep the filter from being exported. */
export const withoutSound = (manifest: FilterManifest, key: string): FilterManifest =>
  audioPointersFor(manifest, key).reduceRight(deleteAtPointer, manifest);

export function setAudioTrackAsset(
  manifest: FilterManifest,
  track: ManifestPointer,
  asset: string,
): FilterManifest {
  const current = getAtPointer(manifest, track);
  // A bare key, or an empty place, simply takes the new key.
  if (!isObject(current)) return setAtPointer(manifest, track, asset);
  // Writes to the name the entry already uses, so that it does not end up with both `track` and
  // `asset`; its other settings stay.
  return mergeAtPointer(
    manifest,
    track,
    Object.hasOwn(current, 'track') ? { track: asset } : { asset },
  );
}

/** Has a face gesture play a sound; a sound listens to one gesture at most. */
export function setAudioGestureTrigger(
  manifest: FilterManifest,
  request: { readonly asset?: string; readonly gesture: string; readonly volume?: number },
):
  | {
      readonly ok: true;
      readonly manifest: FilterManifest;
      readonly asset: string;
      readonly gesture: string;
    }
  | AudioRefusal
  | {
      readonly ok: false;
      readonly reason: 'bad-gesture';
      readonly gesture: string;
      readonly valid: readonly string[];
    } {
  const { gesture, volume = 1 } = request;
  // The sound is settled before the gesture word, so a project without sounds answers `no-audio`
  // even if the word is unknown too.
  const choice = chooseAudio(manifest, request.asset);
  if (!choice.ok) return choice;
  const trigger = gestureTriggerFor(gesture);
  if (!trigger) return { ok: false, reason: 'bad-gesture', gesture, valid: validGestureWords };

  const { asset } = choice;
  const record: { asset: string; trigger: GestureTrigger; volume: number } = {
    asset,
    trigger,
    volume: clampFinite(volume, 0, 2),
  };
  // An existing trigger is overwritten in its place, not merged: a request without a volume sets
  // it back to 1, whatever it was before.
  const index = indexIn(manifest, 'triggers', asset);
  const edited =
    index < 0
      ? append(manifest, 'triggers', record)
      : setAtPointer(manifest, joinPointer('/audio/triggers', index), record);
  // Without tracking no gesture is ever seen.
  const tracked = mergeAtPointer(edited, '/metadata', {
    faceTrackingRequired: true,
    ...(trigger.gesture === 'raw' && { blendshapesRequired: true }),
  });
  return { ok: true, manifest: tracked, asset, gesture };
}

/** Sets how a sound plays, adding its track when it has none. */
export function setAudioTrackPlayback(
  manifest: FilterManifest,
  request: {
    readonly asset?: string;
    readonly enabled?: boolean;
    readonly loop?: boolean;
    readonly volume?: number;
    readonly masterVolume?: number;
  },
):
  | {
      readonly ok: true;
      readonly manifest: FilterManifest;
      readonly asset: string;
      readonly playing: boolean;
      readonly loop: boolean;
      readonly volume: number;
    }
  | AudioRefusal {
  const choice = chooseAudio(manifest, request.asset);
  if (!choice.ok) return choice;
  const { asset } = choice;
  // A sound without a track gets one even when the request only switches it off; the track then
  // ends up with `autoplay: false`.
  const found = indexIn(manifest, 'tracks', asset);
  let edited = found < 0 ? addAudioTrack(manifest, asset) : manifest;
  // The index is looked up again after adding, since -1 from the first search points nowhere.
  const track = joinPointer('/audio/tracks', found < 0 ? indexIn(edited, 'tracks', asset) : found);

  // Only settings of the right type enter the patch, so the track keeps its own values for the
  // rest. A volume of 3 goes in as 2.
  const patch = {
    ...(typeof request.enabled === 'boolean' && { autoplay: request.enabled }),
    ...(typeof request.loop === 'boolean' && { loop: request.loop }),
    ...(Number.isFinite(request.volume) && { volume: clampFinite(request.volume, 0, 2) }),
  };
  // An empty patch is skipped because it would turn a bare key into an object for nothing.
  if (Object.keys(patch).length > 0) edited = updateAudioTrack(edited, track, patch);
  if (Number.isFinite(request.masterVolume)) {
    edited = setMasterVolume(edited, request.masterVolume as number);
  }

  // The answer is read from the edited manifest, so it reports limited values and also settings
  // the request did not mention.
  const { autoplay, loop, volume } = asObject(getAtPointer(edited, track));
  // Missing settings have defaults: a bare key counts as playing, not looping, at volume 1.
  return {
    ok: true,
    manifest: edited,
    asset,
    playing: autoplay !== false,
    loop: loop === true,
    volume: finiteOr(volume, 1),
  };
}

/** Tells the author when a sound will be heard. */
export function audioPlaybackHint(autoplay: boolean, isGame: boolean, asset: string): string {
  // Autoplay decides first; whether the filter is a game matters only for a sound that waits.
  if (autoplay) return 'Plays as soon as the filter is applied.';
  return isGame
    ? `Loaded, not auto-played — your game script starts it with kelvra.audio.play("${asset}") (in the Code tab, under Everything), e.g. on a tap or a gesture.`
    : 'Loaded, not auto-played. A filter can still play it when a face GESTURE fires (a wink, jaw-open, …) — ask the assistant to trigger it. For a sound on a tap or a collision, use a game.';
}

function listSounds(manifest: FilterManifest) {
  return listAssetEntries(manifest).filter(([, { type }]) =>
    ['audio', 'sound', 'music'].includes(stringOr(type).toLowerCase()),
  );
}

/** Keys of all assets that a track can play. */
export function listSoundKeys(manifest: FilterManifest): string[] {
  return listSounds(manifest).map(([key]) => key);
}

/**
 * Turns a loose request into the key of a sound. Both kinds of request go through here, so they
 * accept the same spellings and refuse in the same way.
 */
function chooseAudio(
  manifest: FilterManifest,
  requested: string | undefined,
): { readonly ok: true; readonly asset: string } | AudioRefusal {
  const sounds = listSounds(manifest);
  const available = sounds.map(([key]) => key);
  const first = available[0];
  if (first === undefined) return { ok: false, reason: 'no-audio' };
  // A missing or blank name means the first sound in the project.
  const wanted = requested?.trim();
  if (!wanted) return { ok: true, asset: first };
  // The closest match wins: the exact key, then the key in any case, then the file name. With the
  // keys `Boing` and `boing`, asking for `boing` gets the second, although the first would match
  // without regard to case.
  const asset =
    available.find((key) => key === requested) ??
    available.find((key) => key.toLowerCase() === wanted.toLowerCase()) ??
    // Among the sounds only: a picture of the same name must not hide one.
    findEntryKeyByFileName(Object.fromEntries(sounds), wanted);
  return asset === undefined
    ? { ok: false, reason: 'no-asset', asset: wanted, available }
    : { ok: true, asset };
}

export function playsSound(manifest: FilterManifest, asset: string, list: AudioList): boolean {
  return indexIn(manifest, list, asset) >= 0;
}

/**
 * Gives the position of the first entry that plays the sound, as a bare key or an object, or -1 if
 * there is none.
 */
function indexIn({ audio }: FilterManifest, list: AudioList, asset: string): number {
  return asList(asObject(audio)[list]).findIndex(
    (item) => item === asset || asObject(item).asset === asset,
  );
}

function append(manifest: FilterManifest, list: AudioList, item: JsonObject): FilterManifest {
  // A missing block or list counts as empty, so the first sound creates it. The items are spread
  // into a new array, which leaves the old manifest's list alone.
  const items = asList(asObject(manifest.audio)[list]);
  return mergeAtPointer(manifest, '/audio', { [list]: [...items, item] });
}
