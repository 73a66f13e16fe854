/*
 * Makes one row for each sound, whether it is an audio asset, a track or both. `readTracks` first
 * maps asset keys to the way they are played, then `soundRows` joins those keys with the audio
 * assets. A key known only from a track gets a row with an error.
 */
import {
  asList,
  asObject,
  isObject,
  type JsonObject,
  nonEmptyStringOr,
  ownMember,
  stringOr,
} from '../../../base/json';
import { fileStem } from '../../../base/paths';
import type { FilterManifest, ManifestPointer } from '../../filterManifest';
import { joinPointer } from '../../manifest/pointer';
import { humanizeId } from '../humanizeId';
import { error, fixed, type LayerStackRow, noIssues } from '../layerStackRow';
import type { StackParts } from './stackParts';

/** How the filter plays a sound by itself. */
interface Track {
  readonly path: ManifestPointer;
  readonly loops: boolean;
  readonly autoplays: boolean;
}

const soundOrder = fixed('Sound has no draw order.');

export function soundRows({ manifest, assets }: StackParts): LayerStackRow[] {
  const tracks = readTracks(manifest);
  const sounds = assets.filter(([, { type }]) => type === 'audio').map(([key]) => key);
  // The set removes keys found in both lists and keeps first-seen order: assets `a`, `b` with
  // tracks `b`, `c` give `a`, `b`, `c`.
  return [...new Set([...sounds, ...tracks.keys()])].map((key) =>
    soundRow(key, ownMember(manifest.assets, key), tracks.get(key)),
  );
}

/** The first track of each sound, by asset key. */
function readTracks(manifest: FilterManifest): Map<string, Track> {
  // The `tracks` list is read before the single `track` or `asset`, and `add` ignores a key it
  // already holds, so a list entry wins over the single one. Empty and non-string keys are
  // skipped.
  const audio = asObject(manifest.audio);
  const tracks = new Map<string, Track>();
  const add = (key: unknown, path: ManifestPointer, { loop, autoplay }: JsonObject) => {
    if (typeof key !== 'string' || key === '' || tracks.has(key)) return;
    tracks.set(key, { path, loops: loop === true, autoplays: autoplay === true });
  };
  asList(audio.tracks).forEach((track, index) => {
    const path = `/audio/tracks/${index}`;
    // An object entry brings its own `loop` and `autoplay`; a bare string takes them from the
    // audio block.
    if (isObject(track)) add(track.asset, path, track);
    else add(track, path, audio);
  });
  const single = stringOr(audio.track) ? 'track' : 'asset';
  add(audio[single], `/audio/${single}`, audio);
  return tracks;
}

/**
 * The id prefix and the source depend on whether the asset entry exists. With an entry the row
 * points at the asset and links the track through `also`; without one the track's path is all
 * there is to point at.
 */
function soundRow(key: string, entry: unknown, track: Track | undefined): LayerStackRow {
  const file = nonEmptyStringOr(ownMember(entry, 'file'), key);
  const hasEntry = entry !== undefined;
  return {
    id: `${hasEntry ? 'asset' : 'audio'}:${key}`,
    group: 'sound',
    depth: 0,
    title: humanizeId(fileStem(file)),
    subtitle: ['Audio', ...describeTrack(track)].join(' · '),
    kind: 'audio',
    source: hasEntry
      ? {
          kind: 'asset',
          path: joinPointer('/assets', key),
          ref: key,
          also: track && [track.path],
        }
      : { kind: 'audioTrack', path: track?.path ?? '', ref: key },
    reorder: soundOrder,
    enabled: true,
    issues: hasEntry ? noIssues : [error(`Track references a missing asset: ${key}`)],
  };
}

function describeTrack(track: Track | undefined): string[] {
  if (!track) return ['not in a track'];
  return ['own track', ...(track.loops ? ['loops'] : []), ...(track.autoplays ? ['autoplay'] : [])];
}
