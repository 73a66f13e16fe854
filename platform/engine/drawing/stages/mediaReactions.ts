/*
 * Keeps the state that triggers change in one media layer: whether it is shown, whether it plays,
 * its clip time and its opacity. The constructor ties each known trigger to an event or a fade. An
 * update once per frame then moves the time and runs the events that fired, after which time and
 * opacity can be read.
 */
import { asList, asObject, stringOr } from '../../../../base/json';
import type { MediaLayer } from '../../../../document/filterManifest';
import type { FilterTriggers } from '../signals/filterTriggers';
import type { TriggerDrive } from '../signals/triggerDrive';

type React = (media: MediaReactions) => void;

/** What a completed gesture does to the layer, by kind and operation. */
const reactions: Readonly<Record<string, React>> = {
  'visibility toggle': (media) => media.show(!media.isShown),
  'visibility show': (media) => media.show(true),
  'visibility hide': (media) => media.show(false),
  'sequence playPause': (media) => media.play(!media.isPlaying),
  'sequence play': (media) => media.play(true),
  'sequence pause': (media) => media.play(false),
  'sequence restart': (media) => media.restart(),
};

/** How the face changes a picture or clip while the filter runs. */
export class MediaReactions {
  isShown = true;
  isPlaying = true;
  /** Of the clip, in seconds. */
  time = 0;
  private readonly events: { readonly drive: TriggerDrive; readonly react: React }[] = [];
  private readonly fades: TriggerDrive[] = [];

  constructor(layer: MediaLayer, triggers: FilterTriggers, owner: string) {
    for (const reaction of asList(layer.triggers)) {
      const { when, do: action } = asObject(reaction);
      const drive = triggers.byName(stringOr(when), owner);
      if (!drive) continue;
      const kind = stringOr(asObject(action).kind) || 'visibility';
      const usual = kind === 'sequence' ? 'playPause' : 'toggle';
      // A pair that the table doesn't hold gives undefined and is passed over. Opacity has no
      // entry, for it follows the drive's value and not a gesture.
      const react = reactions[`${kind} ${stringOr(asObject(action).op) || usual}`];
      if (kind === 'opacity') this.fades.push(drive);
      else if (react) this.events.push({ drive, react });
    }
  }

  update(seconds: number): void {
    // The time moves before the events run, so a restart leaves exactly 0 for this frame.
    if (this.isPlaying) this.time += seconds;
    for (const { drive, react } of this.events) if (drive.hasFired) react(this);
  }

  get opacity(): number {
    // Fades multiply: two at 0.5 leave 0.25, and a hidden layer stays at 0.
    return this.fades.reduce((opacity, { value }) => opacity * value, this.isShown ? 1 : 0);
  }

  show(isShown: boolean): void {
    this.isShown = isShown;
  }

  play(isPlaying: boolean): void {
    this.isPlaying = isPlaying;
  }

  restart(): void {
    this.time = 0;
    this.isPlaying = true;
  }
}
