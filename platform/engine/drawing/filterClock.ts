/** A clip that starts over is taken to have gone on by one picture. */
const pictureSeconds = 1 / 30;

/**
 * The filter's time follows its source: so effects keep their pace when a clip is played slowly to be
 * recorded, and they never run backwards.
 */
export class FilterClock {
  /** Since the filter began. */
  seconds = 0;
  /** Since the picture before. */
  step = 0;
  private last: number | null = null;

  advance(sourceSeconds: number): void {
    const passed = this.last === null ? 0 : sourceSeconds - this.last;
    this.step = passed < 0 ? pictureSeconds : Math.min(passed, 1);
    this.seconds += this.step;
    this.last = sourceSeconds;
  }

  restart(): void {
    this.seconds = 0;
    this.last = null;
  }
}
