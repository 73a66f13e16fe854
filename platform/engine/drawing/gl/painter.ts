/*
 * Paints a picture as a turned rectangle on a surface, blended with what is there. One program
 * reads plain textures and the other reads a layer of an array texture; paint picks between them,
 * sets the uniforms and draws. Colours are premultiplied, so opacity scales all four channels
 * alike.
 */
import type { MediaTexture } from '../media/textures';
import { Program } from './program';
import type { Surface } from './surface';

/** Where a picture lands, in pixels of the frame from its top left corner. */
export interface PictureBox {
  readonly centreX: number;
  readonly centreY: number;
  readonly width: number;
  readonly height: number;
  /** Radians, clockwise. */
  readonly rotation?: number;
}

export interface PictureLook {
  readonly frame?: number;
  readonly opacity?: number;
  readonly blendMode?: string;
}

/**
 * Needs no vertex buffer: the vertex numbers 0 to 3 give the corners (0,0), (1,0), (0,1) and (1,1)
 * of a strip. The turn is made in pixels, before the division by the frame's size, so that it does
 * not skew the picture.
 */
const vertexShader = `#version 300 es
uniform vec2 frameSize;
uniform vec2 centre;
uniform vec2 size;
uniform float rotation;
out vec2 place;

void main() {
  place = vec2(gl_VertexID & 1, gl_VertexID >> 1);
  vec2 offset = (place - 0.5) * size;
  float c = cos(rotation);
  float s = sin(rotation);
  vec2 at = centre + vec2(offset.x * c - offset.y * s, offset.x * s + offset.y * c);
  gl_Position = vec4(at / frameSize * 2.0 - 1.0, 0.0, 1.0);
}
`;

const fragmentShader = (sampler: string, coordinate: string) => `#version 300 es
precision highp float;
precision highp ${sampler};
uniform ${sampler} picture;
uniform float frame;
uniform float opacity;
in vec2 place;
out vec4 colour;

void main() {
  colour = texture(picture, ${coordinate}) * opacity;
}
`;

/** Lays pictures with premultiplied colours over a surface. */
export class Painter {
  private readonly still: Program;
  private readonly sequence: Program;

  constructor(private readonly gl: WebGL2RenderingContext) {
    this.still = new Program(gl, fragmentShader('sampler2D', 'place'), vertexShader);
    const layer = fragmentShader('sampler2DArray', 'vec3(place, frame)');
    this.sequence = new Program(gl, layer, vertexShader);
  }

  paint(target: Surface, media: MediaTexture, box: PictureBox, look: PictureLook = {}): void {
    const { gl } = this;
    const program = media.frameCount > 0 ? this.sequence : this.still;
    target.use();
    program.use();
    // Comes after use, since uniforms go to the program in use. The still program does not read
    // frame, and a uniform it lacks is passed over.
    program.setAll({
      frameSize: [target.width, target.height],
      centre: [box.centreX, box.centreY],
      size: [box.width, box.height],
      rotation: box.rotation ?? 0,
      opacity: look.opacity ?? 1,
      frame: look.frame ?? 0,
    });
    program.bind(() => media.texture);
    gl.enable(gl.BLEND);
    setBlendMode(gl, look.blendMode);
    gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4);
    // Blending is state of the whole context; left on, it would affect later passes.
    gl.disable(gl.BLEND);
  }

  dispose(): void {
    this.still.dispose();
    this.sequence.dispose();
  }
}

/** The picture underneath stays opaque. */
function setBlendMode(gl: WebGL2RenderingContext, mode: string | undefined): void {
  const alpha = [gl.ZERO, gl.ONE] as const;
  if (mode === 'multiply') {
    // Where the picture is transparent, the second factor keeps what lies beneath; an opaque 0.5
    // over 0.8 gives 0.4.
    gl.blendFuncSeparate(gl.DST_COLOR, gl.ONE_MINUS_SRC_ALPHA, ...alpha);
  } else if (mode === 'screen') {
    // Only ever brightens: 0.5 over 0.5 gives 0.5 + 0.5 × 0.5 = 0.75.
    gl.blendFuncSeparate(gl.ONE, gl.ONE_MINUS_SRC_COLOR, ...alpha);
  } else {
    gl.blendFuncSeparate(gl.ONE, gl.ONE_MINUS_SRC_ALPHA, ...alpha);
  }
}
