import {
  ACESFilmicToneMapping,
  type Camera,
  NoToneMapping,
  ReinhardToneMapping,
  type Scene,
  type Texture,
  type ToneMapping,
  WebGLRenderer,
} from 'three';
import type { ToneMapping as ToneMappingName } from '../../../../document/manifest/lighting';
import { createTexture } from '../gl/surface';
import type { MediaTexture } from '../media/textures';

const toneMappings: Readonly<Record<ToneMappingName, ToneMapping>> = {
  aces: ACESFilmicToneMapping,
  reinhard: ReinhardToneMapping,
  none: NoToneMapping,
};

/** Draws 3D scenes in the engine's own graphics context, each into a transparent picture. */
export class ThreeLayer {
  readonly renderer: WebGLRenderer;
  /** What models mirror, by name; made when one first asks. */
  readonly environments = new Map<string, Texture>();
  private readonly texture: WebGLTexture;
  private width = 0;
  private height = 0;

  constructor(private readonly gl: WebGL2RenderingContext) {
    this.renderer = new WebGLRenderer({ canvas: gl.canvas, context: gl });
    this.renderer.setClearColor(0, 0);
    this.renderer.autoClear = false;
    this.texture = createTexture(gl, gl.TEXTURE_2D);
  }

  /** The picture lies the usual way up for 3D, with its bottom row first. */
  draw(
    scenes: readonly Scene[],
    camera: Camera,
    { width, height }: { readonly width: number; readonly height: number },
    toneMapping: ToneMappingName,
  ): MediaTexture {
    const { gl, renderer, texture } = this;
    this.begin();
    if (this.width !== width || this.height !== height) {
      renderer.setSize(width, height, false);
      Object.assign(this, { width, height });
    }
    renderer.toneMapping = toneMappings[toneMapping];
    renderer.clear();
    for (const scene of scenes) {
      renderer.clearDepth();
      renderer.render(scene, camera);
    }
    gl.bindFramebuffer(gl.FRAMEBUFFER, null);
    gl.activeTexture(gl.TEXTURE0);
    gl.bindTexture(gl.TEXTURE_2D, texture);
    gl.copyTexImage2D(gl.TEXTURE_2D, 0, gl.RGBA8, 0, 0, width, height, 0);
    this.end();
    return { texture, width, height, frameCount: 0 };
  }

  /** The renderer remembers how it left the context, and so must be told that others used it. */
  begin(): void {
    this.renderer.resetState();
  }

  /** Leaves the context as everything else here expects it. */
  end(): void {
    const { gl } = this;
    this.renderer.resetState();
    gl.disable(gl.BLEND);
    gl.disable(gl.DEPTH_TEST);
    gl.disable(gl.CULL_FACE);
    gl.colorMask(true, true, true, true);
    gl.bindVertexArray(null);
    gl.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, false);
    gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, false);
    gl.pixelStorei(gl.UNPACK_ALIGNMENT, 4);
  }

  dispose(): void {
    this.renderer.dispose();
    this.gl.deleteTexture(this.texture);
  }
}
