/*
 * Appends timed events to a log file if the setting names one, and otherwise does nothing.
 * Failures end as console warnings, so measuring can't stop what is measured.
 */
import type { EngineRuntime } from './engineRuntime';

/** One JSON object a line, for comparing what the preview costs. */
export class BenchmarkLog {
  readonly path: string | null;
  private append: ((text: string) => void) | null = null;

  constructor(runtime: EngineRuntime) {
    this.path = runtime.setting('KELVRA_BENCH_LOG')?.trim() || null;
    if (!this.path) return;
    const { pid, platform, arch, versions } = runtime;
    try {
      const append = runtime.openLog(this.path);
      const start = { at: new Date(), event: 'session.start', pid, platform, arch, versions };
      append(`${JSON.stringify(start)}\n`);
      // Set only once the first line is written; a failure before that leaves the log closed and
      // `write` without effect.
      this.append = append;
    } catch (error) {
      console.warn('[native-bench] could not open log:', error);
    }
  }

  get isOpen(): boolean {
    return this.append !== null;
  }

  write(event: string, fields: Readonly<Record<string, unknown>>): void {
    if (!this.append) return;
    try {
      const monoMs = roundTo(performance.now(), 3);
      // `monoMs` suits intervals, since the wall clock in `at` can jump.
      this.append(`${JSON.stringify({ at: new Date(), monoMs, event, ...fields })}\n`);
    } catch (error) {
      console.warn('[native-bench] write failed:', error);
    }
  }
}

export function roundTo(value: number, decimals: number): number {
  // With 3 decimals, 1.23456 becomes 1234.56, then 1235, then 1.235.
  const scale = 10 ** decimals;
  return Math.round(value * scale) / scale;
}
