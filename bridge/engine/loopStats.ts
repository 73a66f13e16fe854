/*
 * Times the stages of a tick and averages them over windows of at least half a second. timeStage
 * adds into a tick's record, FrameWindow sums those records, and publishStats turns a closed
 * window's means into the statistics that the page reads.
 */
import { roundTo } from './benchmarkLog';
import type { EngineLoopStats, LoopMemory, NativeSplit } from './kelvraNative';

const stages = ['grab', 'infer', 'upload', 'render', 'read', 'paint'] as const;
export type Stage = (typeof stages)[number];

/** What the stages of one tick took, in milliseconds. */
export type StageTimes = Record<Stage, number>;

const windowMs = 500;

export const noStageTimes = (): StageTimes => ({
  grab: 0,
  infer: 0,
  upload: 0,
  render: 0,
  read: 0,
  paint: 0,
});

/**
 * Adds to the stage, so one that runs twice in a tick counts both times, and a throwing one is
 * still timed. Work must be synchronous: what a returned promise does later isn't measured.
 */
export function timeStage<Result>(times: StageTimes, stage: Stage, work: () => Result): Result {
  const start = performance.now();
  try {
    return work();
  } finally {
    times[stage] += performance.now() - start;
  }
}

export const initialStats: EngineLoopStats = {
  fps: 0,
  frame: 0,
  ...noStageTimes(),
  native: null,
  memory: null,
};

/** The means of a window of painted frames. */
export interface WindowMeans extends StageTimes {
  readonly fps: number;
  readonly frame: number;
  readonly paintedFrames: number;
  readonly elapsedMs: number;
}

/** Adds up painted frames until a window of half a second is full. */
export class FrameWindow {
  private sums = noStageTimes();
  private frames = 0;
  private start = performance.now();

  /** Gives the window's means when this frame closes it. */
  add(times: StageTimes): WindowMeans | null {
    for (const stage of stages) this.sums[stage] += times[stage];
    this.frames += 1;
    const now = performance.now();
    const elapsedMs = now - this.start;
    // A window closes on a frame, not on a timer, so slow frames make it longer. With 30 frames in
    // 510 ms, fps is 30000 / 510, rounded to 59.
    if (elapsedMs < windowMs) return null;

    const { frames, sums } = this;
    // `frame` is the mean sum of the stages, not the time between frames. It comes from unrounded
    // sums, so it can differ slightly from the rounded stage means added up.
    const total = stages.reduce((sum, stage) => sum + sums[stage], 0);
    const means = noStageTimes();
    for (const stage of stages) means[stage] = roundTo(sums[stage] / frames, 1);
    this.sums = noStageTimes();
    this.frames = 0;
    this.start = now;
    return {
      ...means,
      fps: Math.round((frames * 1000) / elapsedMs),
      frame: roundTo(total / frames, 1),
      paintedFrames: frames,
      elapsedMs: roundTo(elapsedMs, 3),
    };
  }
}

export function publishStats(
  previous: EngineLoopStats,
  means: WindowMeans,
  native: NativeSplit | null,
  memory: LoopMemory | null,
): EngineLoopStats {
  // The two dropped values aren't part of the published statistics. A missing native reading keeps
  // the previous one, but missing memory is published as null.
  const { paintedFrames: _, elapsedMs: __, ...values } = means;
  return { ...values, native: native ?? previous.native, memory };
}

export function roundMemory(memory: LoopMemory | null): LoopMemory | null {
  return (
    memory && {
      rssMiB: roundTo(memory.rssMiB, 1),
      heapMiB: roundTo(memory.heapMiB, 1),
      externalMiB: roundTo(memory.externalMiB, 1),
      arrayBuffersMiB: roundTo(memory.arrayBuffersMiB, 1),
    }
  );
}
