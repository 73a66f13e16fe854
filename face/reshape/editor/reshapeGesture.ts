/*
 * Turns one press and its moves into strokes in texture coordinates, passed to addStroke as they
 * arise. Dabs begin with the press itself, pushes only once the pointer has travelled. Both are
 * spaced by the distance from the last one, and end must be called, as a drag's rest is added
 * there.
 */
import type { Vec2 } from '../../../document/filterManifest';
import type { ReferenceFace } from '../faces/referenceFaces';
import type { Reshape2dStroke } from '../reshape2dAsset';
import type { ReshapeEditorState } from '../reshapeEditor';

type Brush = Pick<ReshapeEditorState, 'tool' | 'brushRadius' | 'brushStrength'>;

const between = (a: Vec2, b: Vec2) => Math.hypot(b[0] - a[0], b[1] - a[1]);

/** What a press and its moves draw: a trail of dabs, or a chain of pushes along the way. */
export class ReshapeGesture {
  current: Vec2;
  /** The last dab, or the end of the last push. */
  private last: Vec2;

  constructor(
    private readonly face: ReferenceFace,
    private readonly brush: Brush,
    readonly start: Vec2,
    private readonly addStroke: (stroke: Reshape2dStroke) => void,
  ) {
    this.current = start;
    this.last = start;
    if (!this.isDrag) this.add(start);
  }

  get isDrag(): boolean {
    return this.brush.tool === 'drag';
  }

  move(to: Vec2): void {
    this.current = to;
    const halfRadius = (this.brush.brushRadius * this.face.fit.faceWidthPx) / 2;
    // Half a radius apart, but with a floor in pixels for small brushes: radius 0.28 on a face 200
    // wide gives 28.
    if (between(this.last, to) < Math.max(this.isDrag ? 4 : 6, halfRadius)) return;
    if (this.isDrag) this.push(to);
    else this.add(to);
    this.last = to;
  }

  end(): void {
    // Compared by identity: until the first push, last is still the start, so even a short drag
    // counts. After that, a rest of half a pixel or less is dropped.
    const isRestWorthIt = this.last === this.start || between(this.last, this.current) > 0.5;
    if (this.isDrag && isRestWorthIt) this.push(this.current);
  }

  private push(to: Vec2): void {
    const [fromU, fromV] = this.face.pixelToUv(this.last);
    const [toU, toV] = this.face.pixelToUv(to);
    const dir = { u: toU - fromU, v: toV - fromV };
    // A press without a move has no direction and adds nothing.
    if (Math.hypot(dir.u, dir.v) > 0.00001) this.add(this.last, dir);
  }

  private add(at: Vec2, dir?: Reshape2dStroke['dir']): void {
    const { tool: brush, brushRadius: radius, brushStrength: strength } = this.brush;
    const [u, v] = this.face.pixelToUv(at);
    this.addStroke({ brush, centre: { u, v }, radius, strength, ...(dir && { dir }) });
  }
}
