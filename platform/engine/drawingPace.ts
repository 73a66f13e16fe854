const picturesPerLook = 6;
const sizes = [1, 0.75, 0.5];
const slowMs = 45;

/** Finds the largest size at which the filter still moves: software graphics are slow. */
export class DrawingPace {
  private step = 0;
  private times: number[] = [];

  get scale(): number {
    return sizes[this.step]!;
  }

  note(drawingMs: number): void {
    this.times.push(drawingMs);
    if (this.times.length < picturesPerLook) return;
    // One picture may have waited for something else.
    const typical = this.times.sort((a, b) => a - b)[picturesPerLook >> 1]!;
    this.times = [];
    const larger = sizes[this.step - 1];
    if (typical > slowMs) this.step = Math.min(this.step + 1, sizes.length - 1);
    else if (larger && typical * (larger / this.scale) ** 2 < slowMs * 0.6) this.step -= 1;
  }
}
