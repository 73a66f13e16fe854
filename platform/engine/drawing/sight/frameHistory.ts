import type { PastFrame } from '../frame';
import { Surface } from '../gl/surface';
import { MaskTexture } from './maskTexture';

interface Moment {
  readonly picture: Surface;
  person: Uint8Array | null;
}

/** The camera's last pictures, for shaders that look back. */
export class FrameHistory {
  /** The oldest first. */
  private moments: Moment[] = [];
  private readonly person: MaskTexture;
  private shownDelay = 0;

  constructor(private readonly gl: WebGL2RenderingContext) {
    this.person = new MaskTexture(gl);
  }

  /** Takes the picture in and gives the one of `delay` pictures ago, once there are that many. */
  add(camera: Surface, person: Uint8Array | null, delay: number): PastFrame {
    if (this.moments.length > delay + 1) this.clear();
    const oldest = this.moments.length === delay + 1 ? this.moments.shift()?.picture : undefined;
    const picture = this.fitting(oldest, camera);
    picture.copyFrom(camera);
    this.moments.push({ picture, person: person?.slice() ?? null });
    if (this.moments.length <= delay) {
      return { picture: null, person: null, delay: this.shownDelay };
    }
    this.shownDelay = delay;
    const then = this.moments[0]!;
    const side = Math.sqrt(then.person?.length ?? 0);
    if (then.person) this.person.show({ pixels: then.person, width: side, height: side });
    else this.person.forget();
    return { picture: then.picture.texture, person: this.person.current, delay };
  }

  /** Older pictures keep the size that they were drawn at: the preview changes its own at any time. */
  private fitting(old: Surface | undefined, { width, height }: Surface): Surface {
    if (old?.width === width && old.height === height) return old;
    old?.dispose();
    return new Surface(this.gl, width, height);
  }

  clear(): void {
    for (const { picture } of this.moments) picture.dispose();
    this.moments = [];
  }
}
