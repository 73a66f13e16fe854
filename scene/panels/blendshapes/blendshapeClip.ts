import { asList, asObject, finiteOr, stringOr } from '../../../base/json';
import type { BlendshapeScores } from '../../rig/morphBindings';

/** A face take: blendshape scores over time, recorded on a phone. */
export interface BlendshapeClip {
  readonly names: readonly string[];
  readonly frames: readonly BlendshapeFrame[];
  /** In seconds. */
  readonly duration: number;
}

export interface BlendshapeFrame {
  /** In seconds from the start of the take. */
  readonly t: number;
  /** In the order of the take's names. */
  readonly v: readonly number[];
}

export interface ScoreRange {
  readonly min: number;
  readonly max: number;
}

/** A take as a phone sent it; nothing when it has no frames. */
export function readBlendshapeTake(message: unknown): BlendshapeClip | undefined {
  const { names, frames } = asObject(message);
  const read = asList(frames).flatMap((frame) => {
    const { t, v } = asObject(frame);
    if (!Number.isFinite(t) || !Array.isArray(v)) return [];
    return { t: t as number, v: v.map((score) => finiteOr(score, 0)) };
  });
  const end = read.at(-1)?.t;
  if (!Array.isArray(names) || end === undefined) return undefined;
  return { names: names.map((name) => stringOr(name)), frames: read, duration: end > 0 ? end : 1 };
}

/** The scores at a time, between the frames on both sides of it. */
export function sampleClipAt({ names, frames }: BlendshapeClip, time: number): BlendshapeScores {
  if (frames.length === 0) return {};
  const found = firstFrameFrom(frames, time);
  const upperIndex = Math.min(found, frames.length - 1);
  const upper = frames[upperIndex]!;
  const lower = frames[Math.max(upperIndex - 1, 0)]!;
  const span = upper.t - lower.t;
  const fraction = span > 0.000001 ? (time - lower.t) / span : 0;
  return Object.fromEntries(
    names.map((name, i) => {
      const start = lower.v[i] ?? 0;
      return [name, start + ((upper.v[i] ?? 0) - start) * fraction];
    }),
  );
}

/** Halves the range each time: a long take has thousands of frames, and this runs in every one drawn. */
function firstFrameFrom(frames: readonly BlendshapeFrame[], time: number): number {
  let [low, high] = [0, frames.length];
  while (low < high) {
    const middle = (low + high) >> 1;
    if (frames[middle]!.t >= time) high = middle;
    else low = middle + 1;
  }
  return low;
}

export function clipRanges({
  names,
  frames,
}: BlendshapeClip): Readonly<Record<string, ScoreRange>> {
  if (frames.length === 0) return {};
  return Object.fromEntries(
    names.map((name, i) => {
      let [min, max] = [Infinity, -Infinity];
      for (const { v } of frames) {
        const value = v[i] ?? 0;
        min = Math.min(min, value);
        max = Math.max(max, value);
      }
      return [name, { min, max }];
    }),
  );
}
