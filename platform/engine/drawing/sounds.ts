import {
  asList,
  asObject,
  clampFinite,
  finiteOr,
  isObject,
  type JsonObject,
  stringOr,
} from '../../../base/json';
import type { FilterManifest } from '../../../document/filterManifest';
import { listSoundKeys } from '../../../document/manifest/audio';
import type { FilterFiles } from './media/filterMedia';
import type { FilterTriggers } from './signals/filterTriggers';
import type { TriggerDrive } from './signals/triggerDrive';

/** What the page is to play: a worker has no sound of its own. */
export type SoundCommand =
  | {
      readonly kind: 'play';
      /** The same sound is sent with its bytes only once. */
      readonly key: string;
      readonly bytes?: Uint8Array;
      readonly volume: number;
      readonly loops: boolean;
    }
  | { readonly kind: 'stopAll' }
  | { readonly kind: 'volume'; readonly volume: number };

interface Track {
  readonly asset: string;
  readonly loops: boolean;
  readonly volume: number;
  readonly starts: boolean;
}

/** The filter's sounds: those that start with it, and those that a gesture or its script starts. */
export class Sounds {
  /** The filter may start anew, with its own sounds still playing. */
  private commands: SoundCommand[] = [{ kind: 'stopAll' }];
  private readonly sent = new Set<string>();
  private readonly fired: { readonly drive: TriggerDrive; readonly play: () => void }[];

  constructor(
    private readonly files: FilterFiles,
    triggers: FilterTriggers,
  ) {
    const { manifest } = files.contents;
    const { masterVolume, triggers: gestures } = asObject(manifest.audio);
    this.setMasterVolume(clampFinite(finiteOr(masterVolume, 1), 0, 1));
    for (const { asset, volume, loops, starts } of listTracks(manifest)) {
      if (starts) this.play(asset, volume, loops);
    }
    this.fired = asList(gestures).map((entry, at) => {
      const { asset, trigger, volume } = asObject(entry);
      return {
        drive: triggers.drive(trigger, `/audio/triggers/${at}`),
        play: () => this.play(stringOr(asset), finiteOr(volume, 1), false),
      };
    });
  }

  update(): void {
    for (const { drive, play } of this.fired) if (drive.hasFired) play();
  }

  play(key: string, volume: number, loops: boolean): void {
    try {
      const isSent = this.sent.has(key);
      const bytes = isSent ? undefined : this.files.bytes(stringOr(this.files.entry(key).file));
      this.sent.add(key);
      this.commands.push({ kind: 'play', key, volume, loops, ...(bytes && { bytes }) });
    } catch {
      // The export rules or the game name a sound that is missing; here it is only silent.
    }
  }

  stopAll(): void {
    this.commands.push({ kind: 'stopAll' });
  }

  setMasterVolume(volume: number): void {
    this.commands.push({ kind: 'volume', volume });
  }

  takeCommands(): readonly SoundCommand[] {
    const { commands } = this;
    if (commands.length > 0) this.commands = [];
    return commands;
  }
}

/** Tracks in all their forms, and sounds that start without one. */
function listTracks(manifest: FilterManifest): readonly Track[] {
  const block = asObject(manifest.audio);
  const { autoplay, loop } = block;
  const tracks = asList(block.tracks).map((track) =>
    isObject(track)
      ? readTrack(track.asset ?? track.track, track)
      : readTrack(track, { autoplay, loop }),
  );
  const named = new Set(tracks.map(({ asset }) => asset));
  const single = block.track ?? block.asset;
  if (typeof single === 'string' && !named.has(single)) {
    tracks.push(readTrack(single, block));
    named.add(single);
  }
  const others = listSoundKeys(manifest)
    .filter((key) => !named.has(key))
    .map((key) => readTrack(key, { autoplay: false, ...manifest.assets?.[key] }));
  return [...tracks, ...others];
}

function readTrack(asset: unknown, { autoplay, loop, volume }: JsonObject): Track {
  return {
    asset: stringOr(asset),
    loops: loop === true,
    volume: clampFinite(finiteOr(volume, 1), 0, 2),
    starts: autoplay !== false,
  };
}
