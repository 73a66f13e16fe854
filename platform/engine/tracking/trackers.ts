/*
 * Keeps one worker for each tracker that the current filter needs and shows them all the same
 * picture. prepareFor() reads the manifest and starts or closes workers; look() waits for all of
 * them and joins their findings. A still picture is looked at a few times more and then answered
 * from each worker's last look. A tracker that has stopped makes look() throw.
 */
import { asObject } from '../../../base/json';
import type { FilterManifest } from '../../../document/filterManifest';
import { isHandAnchored } from '../../../document/manifest/anchors';
import { TrackerWorker } from './tracker';
import type { TrackedPicture, TrackerFindings, TrackerName } from './trackingMessages';

export type Findings = Partial<{
  readonly [Name in keyof TrackerFindings]: TrackerFindings[Name] | null;
}>;

export interface Sighting {
  readonly findings: Findings;
  /** What the slowest tracker took. */
  readonly ms: number;
}

/** The trackers find a face more exactly when they have seen it before. */
const looksUntilSettled = 4;

const isSamePicture = (one: Uint8ClampedArray, other: Uint8ClampedArray) =>
  one.length === other.length && one.every((level, at) => level === other[at]);

/** Runs the trackers that the filter needs; the face is always looked for. */
export class Trackers {
  private readonly workers = new Map<TrackerName, TrackerWorker<TrackerName>>();

  private lastPixels: Uint8ClampedArray = new Uint8ClampedArray();
  /** How often the last picture has come again. */
  private repeats = 0;

  constructor(private readonly address: string) {
    this.use(['face']);
  }

  prepareFor({ assets, metadata }: FilterManifest): void {
    const flags = asObject(metadata);
    const isOn = (...names: string[]) => names.some((name) => flags[name] === true);
    // The face stays in the list whatever the manifest says, so its worker lives on from filter to
    // filter.
    const needed: TrackerName[] = ['face'];
    if (isOn('backgroundSegmentationRequired', 'hairSegmentationRequired')) needed.push('person');
    const wearsOnHand = Object.values(asObject(assets)).some(isHandAnchored);
    const handFlags = ['Tracking', 'Surface', 'UV', 'Occlusion'].map((use) => `hand${use}Required`);
    if (wearsOnHand || isOn(...handFlags)) needed.push('hand');
    this.use(needed);
  }

  async look(picture: TrackedPicture): Promise<Sighting> {
    this.repeats = isSamePicture(picture.pixels, this.lastPixels) ? this.repeats + 1 : 0;
    // Kept without a copy, so the next comparison holds only if the caller leaves these pixels
    // alone.
    this.lastPixels = picture.pixels;
    // The first look has 0 repeats and the next four have 1 to 4, so the sixth look at the same
    // picture is the first to reuse. A worker started since then has no last look and still gets
    // the picture.
    const isSettled = this.repeats > looksUntilSettled;
    const looks = [...this.workers].map(async ([name, worker]) => {
      // Each takes its pixels along.
      const look = await ((isSettled && worker.lastLook) ||
        worker.look({ ...picture, pixels: picture.pixels.slice() }));
      return { name, ...look };
    });
    const found = await Promise.all(looks);
    // A stopped tracker answers with nothing found and doesn't reject, so it would pass for a
    // picture without a face or hand if its failure weren't checked here.
    for (const [name, { failure }] of this.workers) {
      if (failure !== null) throw new Error(`the ${name} tracker stopped: ${failure}`);
    }
    return {
      findings: Object.fromEntries(found.map(({ name, finding }) => [name, finding])),
      ms: Math.max(...found.map(({ ms }) => ms)),
    };
  }

  private use(needed: readonly TrackerName[]): void {
    // Workers still needed are kept, which spares loading their packages again.
    for (const [name, worker] of this.workers) {
      if (needed.includes(name)) continue;
      worker.close();
      this.workers.delete(name);
    }
    for (const name of needed) {
      if (!this.workers.has(name)) this.workers.set(name, new TrackerWorker(this.address, name));
    }
  }
}
