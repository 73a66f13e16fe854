/**
 * Benchmarks compare our work with the bare cost of the same thing in the same run, because absolute
 * times differ between machines. `npm run bench` builds the program and runs every `*.bench.ts` it
 * finds; each file measures when it is loaded:
 *
 *   import { measure } from '../scripts/benchHarness';
 *
 *   await measure('Package: AES and ZIP against AES alone', {
 *     ours: () => buildPackage(contents),
 *     bare: () => encrypt(bytes),
 *     limit: 1.5, // optional: a higher ratio is marked
 *   });
 *
 * Both functions may be async; they take turns, and the medians are compared. A function that gives
 * a number reports its own time in milliseconds, for work that also has to prepare something.
 * Files run bundled, from the project's folder: find others from `process.cwd()`, not from the module.
 */
export interface Comparison {
  readonly ours: () => unknown;
  readonly bare: () => unknown;
  /** Runs of each, after one that warms up. */
  readonly runs?: number;
  readonly limit?: number;
}

export async function measure(name: string, comparison: Comparison): Promise<void> {
  const { ours, bare, runs = 5, limit } = comparison;
  const times = { ours: [] as number[], bare: [] as number[] };
  for (let run = 0; run <= runs; run += 1) {
    const [bareTime, oursTime] = [await time(bare), await time(ours)];
    if (run === 0) continue;
    times.bare.push(bareTime);
    times.ours.push(oursTime);
  }
  const [own, base] = [median(times.ours), median(times.bare)];
  const ratio = own / base;
  const mark = limit !== undefined && ratio > limit ? `  above its limit of ${limit}` : '';
  console.log(
    `${name}: ${ratio.toFixed(2)}× (${own.toFixed(1)} ms / ${base.toFixed(1)} ms)${mark}`,
  );
}

async function time(work: () => unknown): Promise<number> {
  const start = performance.now();
  const reported = await work();
  return typeof reported === 'number' ? reported : performance.now() - start;
}

function median(values: readonly number[]): number {
  return [...values].sort((a, b) => a - b)[values.length >> 1] ?? Number.NaN;
}
