/*
 * Bends a picture by drawing it on a net of triangles. Each knot remembers where it reads from the
 * picture, while its place on the target is worked out anew for every draw. The constructor
 * uploads the unmoved net and its triangles once; a draw then asks the callback about the knots,
 * uploads the answers and runs the given program over the net.
 */
import type { Program } from './program';

/**
 * 49 by 73 knots make 3577, well within the 16-bit indices; a net of more than 65536 knots would
 * need wider ones.
 */
const columns = 48;
const rows = 72;

/** Gives where a place of the picture moves; both in fractions of it, written into `to`. */
export type MovePlace = (x: number, y: number, to: { x: number; y: number }) => void;

export const warpVertexShader = `#version 300 es
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 from;
out vec2 seen;

void main() {
  seen = from;
  gl_Position = vec4(place * 2.0 - 1.0, 0.0, 1.0);
}
`;

export const warpShader = `#version 300 es
precision highp float;
uniform sampler2D picture;
in vec2 seen;
out vec4 colour;

void main() {
  colour = texture(picture, seen);
}
`;

/** The whole picture as a net whose knots can be moved. */
export class WarpGrid {
  private readonly array: WebGLVertexArrayObject;
  private readonly moved: WebGLBuffer;
  private readonly from: Float32Array;
  private readonly places: Float32Array;
  private readonly indexCount: number;

  constructor(private readonly gl: WebGL2RenderingContext) {
    const knots = Array.from({ length: (columns + 1) * (rows + 1) }, (_, at) => [
      (at % (columns + 1)) / columns,
      Math.floor(at / (columns + 1)) / rows,
    ]);
    this.from = Float32Array.from(knots.flat());
    this.places = new Float32Array(this.from.length);
    // Two triangles for each cell. Cell 49 is the second in the second row: its corner is knot 50,
    // the one below is 99, giving 50, 51, 99 and 51, 100, 99.
    const cells = Array.from({ length: columns * rows }, (_, cell) => {
      const corner = Math.floor(cell / columns) * (columns + 1) + (cell % columns);
      const below = corner + columns + 1;
      return [corner, corner + 1, below, corner + 1, below + 1, below];
    });
    this.indexCount = cells.length * 6;
    this.array = gl.createVertexArray();
    gl.bindVertexArray(this.array);
    this.attribute(0, gl.createBuffer());
    // The call before leaves its new buffer bound, so this reads back the one that draws refill.
    this.moved = gl.getParameter(gl.ARRAY_BUFFER_BINDING);
    gl.bufferData(gl.ARRAY_BUFFER, this.places.byteLength, gl.STREAM_DRAW);
    this.attribute(1, gl.createBuffer());
    gl.bufferData(gl.ARRAY_BUFFER, this.from, gl.STATIC_DRAW);
    // The vertex array records this binding, so it must happen before the array is unbound.
    gl.bindBuffer(gl.ELEMENT_ARRAY_BUFFER, gl.createBuffer());
    gl.bufferData(gl.ELEMENT_ARRAY_BUFFER, Uint16Array.from(cells.flat()), gl.STATIC_DRAW);
    gl.bindVertexArray(null);
  }

  draw(program: Program, picture: WebGLTexture, move: MovePlace): void {
    const { gl, from, places } = this;
    const to = { x: 0, y: 0 };
    for (let at = 0; at < from.length; at += 2) {
      const [x, y] = [from[at]!, from[at + 1]!];
      move(x, y, to);
      // The picture's edges may slide along themselves, but leave no gap.
      places[at] = x === 0 || x === 1 ? x : to.x;
      places[at + 1] = y === 0 || y === 1 ? y : to.y;
    }
    program.use();
    program.bind(() => picture);
    gl.bindBuffer(gl.ARRAY_BUFFER, this.moved);
    gl.bufferData(gl.ARRAY_BUFFER, places, gl.STREAM_DRAW);
    gl.bindVertexArray(this.array);
    gl.drawElements(gl.TRIANGLES, this.indexCount, gl.UNSIGNED_SHORT, 0);
    gl.bindVertexArray(null);
  }

  private attribute(index: number, buffer: WebGLBuffer): void {
    const { gl } = this;
    gl.bindBuffer(gl.ARRAY_BUFFER, buffer);
    gl.enableVertexAttribArray(index);
    gl.vertexAttribPointer(index, 2, gl.FLOAT, false, 0, 0);
  }
}
