import { Surface } from './gl/surface';

/** The picture as the filter builds it up, layer by layer. */
export class Composite {
  private front: Surface;
  private back: Surface;

  constructor(gl: WebGL2RenderingContext, width: number, height: number) {
    this.front = new Surface(gl, width, height);
    this.back = new Surface(gl, width, height);
  }

  get picture(): Surface {
    return this.front;
  }

  /** Draws on the picture while reading it as it was. */
  retouch(draw: (before: Surface) => void): void {
    this.back.copyFrom(this.front);
    this.redraw(draw);
  }

  /** Draws the whole picture anew from what it was. */
  redraw(draw: (before: Surface) => void): void {
    this.back.use();
    draw(this.front);
    [this.front, this.back] = [this.back, this.front];
  }

  dispose(): void {
    this.front.dispose();
    this.back.dispose();
  }
}
