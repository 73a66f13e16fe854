interface ClockedStore {
  subscribe(listener: () => void): () => void;
}

/**
 * Moves a store's time on with every animation frame, by the time that really passed: while it plays
 * and somebody shows it, and only once however many do.
 */
export class FrameClock {
  #users = 0;
  #frame: number | undefined;
  #steppedAt = 0;

  constructor(
    private readonly store: ClockedStore,
    private readonly isPlaying: () => boolean,
    private readonly advance: (seconds: number) => void,
  ) {}

  /** Counts as a user until the returned function is called. */
  join(): () => void {
    this.#users += 1;
    this.#follow();
    const stopWatching = this.store.subscribe(() => this.#follow());
    return () => {
      stopWatching();
      this.#users -= 1;
      this.#follow();
    };
  }

  #follow(): void {
    const isWanted = this.#users > 0 && this.isPlaying();
    if (isWanted === (this.#frame !== undefined)) return;
    if (isWanted) {
      this.#steppedAt = performance.now();
      this.#frame = requestAnimationFrame(this.#step);
    } else {
      cancelAnimationFrame(this.#frame!);
      this.#frame = undefined;
    }
  }

  readonly #step = (now: number): void => {
    const seconds = Math.max(0, now - this.#steppedAt) / 1000;
    this.#steppedAt = now;
    this.#frame = requestAnimationFrame(this.#step);
    // May end the playing, and with it the frame that was just asked for.
    this.advance(seconds);
  };
}
