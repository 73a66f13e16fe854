import { asObject, finiteOr, isObject, type JsonObject } from '../base/json';
import type { FilterManifest, ManifestPointer } from '../document/filterManifest';
import { type AudioTrackPatch, updateAudioTrack } from '../document/manifest/audio';
import { getAtPointer, mergeAtPointer } from '../document/manifest/pointer';
import type { LayerStackRow } from '../document/stack/layerStackRow';

/** Where a sound is declared and where it is played; one of the two may be missing. */
export interface Sound {
  readonly key: string;
  readonly track?: ManifestPointer;
  readonly asset?: ManifestPointer;
}

export interface SoundSettings {
  readonly autoplay: boolean;
  readonly loop: boolean;
  readonly volume: number;
}

export function soundOf({ source }: LayerStackRow): Sound {
  const key = source.ref ?? '';
  return source.kind === 'asset'
    ? { key, asset: source.path, track: source.also?.[0] }
    : { key, track: source.path };
}

export function readSoundSettings(manifest: FilterManifest, sound: Sound): SoundSettings {
  const { autoplay, loop, volume } = asObject(settingsHolder(manifest, sound));
  return {
    // A track is there to be heard, a mere file waits for somebody to play it.
    autoplay: sound.track === undefined ? autoplay === true : autoplay !== false,
    loop: loop === true,
    volume: finiteOr(volume, 1),
  };
}

export function writeSoundSettings(
  manifest: FilterManifest,
  sound: Sound,
  patch: AudioTrackPatch,
): FilterManifest {
  const { track, asset } = sound;
  if (track === undefined) {
    return asset === undefined ? manifest : mergeAtPointer(manifest, asset, patch);
  }
  if (isSingleTrack(track)) return mergeAtPointer(manifest, '/audio', patch);
  // A bare key is about to get settings of its own, and must go on playing as it did.
  const inherited =
    typeof getAtPointer(manifest, track) === 'string' ? blockSettings(manifest) : undefined;
  return updateAudioTrack(manifest, track, { ...inherited, ...patch });
}

function settingsHolder(manifest: FilterManifest, { track, asset }: Sound): unknown {
  if (track === undefined) return asset && getAtPointer(manifest, asset);
  if (isSingleTrack(track)) return manifest.audio;
  const stored = getAtPointer(manifest, track);
  return isObject(stored) ? stored : blockSettings(manifest);
}

/** What the audio block tells the tracks that are written as a bare key. */
function blockSettings({ audio }: FilterManifest): JsonObject {
  const { autoplay, loop } = asObject(audio);
  return {
    ...(typeof autoplay === 'boolean' && { autoplay }),
    ...(typeof loop === 'boolean' && { loop }),
  };
}

/** The older form: one key, with its settings on the audio block itself. */
function isSingleTrack(track: ManifestPointer): boolean {
  return track === '/audio/track' || track === '/audio/asset';
}
