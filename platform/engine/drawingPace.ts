const picturesPerLook = 3;
/** The smallest is coarse, but moves where others would stand still. */
const sizes = [1, 0.75, 0.5, 0.35];
const slowMs = 45;

/** Finds the largest size at which the filter still moves: software graphics are slow. */
export class DrawingPace {
  scale = 1;
  private times: number[] = [];

  /** Pictures that were drawn at another size tell nothing of this one. */
  note(drawingMs: number, drawnScale: number): void {
    const { scale } = this;
    if (Math.abs(drawnScale - scale) > 0.01) return;
    this.times.push(drawingMs);
    if (this.times.length < picturesPerLook) return;
    // One picture may have waited for something else.
    const typical = this.times.sort((a, b) => a - b)[picturesPerLook >> 1]!;
    this.times = [];
    const timeAt = (size: number) => typical * (size / scale) ** 2;
    // A larger size has to be clearly fast enough, or it would come and go.
    const limitAt = (size: number) => (size > scale ? slowMs * 0.6 : slowMs);
    this.scale = sizes.find((size) => timeAt(size) <= limitAt(size)) ?? sizes.at(-1)!;
  }
}
