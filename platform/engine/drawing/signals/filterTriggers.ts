import { ownMember } from '../../../../base/json';
import type { FilterManifest } from '../../../../document/filterManifest';
import { namedTriggersOf } from '../../../../scripting/triggers/namedTriggers';
import type { DrawingGap } from '../frame';
import { type FaceSignals, unreadBlendshapes } from './faceSignals';
import { TriggerDrive } from './triggerDrive';

/** All that the face drives in one filter. It is evaluated once a picture, before anything is drawn. */
export class FilterTriggers {
  private readonly drives: TriggerDrive[] = [];
  private readonly named = new Map<string, TriggerDrive>();

  constructor(
    private readonly manifest: FilterManifest,
    private readonly report: (gap: DrawingGap) => void,
  ) {}

  /** The owner is where in the manifest the driven thing stands. */
  drive(trigger: unknown, owner: string, start = 0): TriggerDrive {
    const drive = new TriggerDrive(trigger, start);
    const { signal } = drive;
    if (unreadBlendshapes.has(signal)) {
      this.report({ pointer: owner, reason: `"${signal}" can't be read from the face here` });
    }
    this.drives.push(drive);
    return drive;
  }

  /** A trigger that several things may share. */
  byName(name: string, owner: string): TriggerDrive | undefined {
    const known = this.named.get(name);
    if (known) return known;
    const trigger = ownMember(namedTriggersOf(this.manifest), name);
    if (trigger === undefined) return undefined;
    const drive = this.drive(trigger, owner);
    this.named.set(name, drive);
    return drive;
  }

  update(signals: FaceSignals, seconds: number): void {
    for (const drive of this.drives) drive.update(signals, seconds);
  }
}
