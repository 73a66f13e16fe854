import { Painter } from './gl/painter';
import { KeptParts } from './keptParts';
import { ThreeLayer } from './models/threeLayer';

/** What all filters are drawn with, one after the other. */
export class Graphics {
  readonly painter: Painter;
  readonly parts = new KeptParts();
  private threeLayer: ThreeLayer | null = null;

  constructor(
    readonly gl: WebGL2RenderingContext,
    /** Where the scripts' language lies. */
    readonly luaAddress: string | undefined,
  ) {
    this.painter = new Painter(gl);
  }

  /** Made when a filter first has something in 3D. */
  get three(): ThreeLayer {
    this.threeLayer ??= new ThreeLayer(this.gl);
    return this.threeLayer;
  }
}
