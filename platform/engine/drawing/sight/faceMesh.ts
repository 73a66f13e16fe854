import { LANDMARK_GROUPS } from '../../../../scene/geometry/faceLandmarks';

/** A fan over the face oval, around a point of the nose. */
export const ovalTriangles = LANDMARK_GROUPS.FACE_OVAL.flatMap((point, at, ring) => [
  5,
  ring[(at + 1) % ring.length]!,
  point,
]);

interface FaceMeshParts {
  /** Three landmarks each, seen from outside against the clock. */
  readonly triangles: readonly number[];
  /** Two numbers for each landmark. */
  readonly uvs: Float32Array;
  readonly isDoubleSided?: boolean;
}

/**
 * The tracked skin as triangles. Attribute 0 is the place in fractions of the picture, attribute 1
 * the given coordinate.
 */
export class FaceMesh {
  private readonly array: WebGLVertexArrayObject;
  private readonly places: WebGLBuffer;
  private readonly order: WebGLBuffer;
  private readonly uvs: WebGLBuffer;
  private shown = new Uint16Array();

  constructor(
    private readonly gl: WebGL2RenderingContext,
    private readonly parts: FaceMeshParts,
  ) {
    this.array = gl.createVertexArray();
    this.places = gl.createBuffer();
    this.uvs = gl.createBuffer();
    this.order = gl.createBuffer();
    gl.bindVertexArray(this.array);
    gl.bindBuffer(gl.ARRAY_BUFFER, this.uvs);
    gl.bufferData(gl.ARRAY_BUFFER, parts.uvs, gl.STATIC_DRAW);
    gl.enableVertexAttribArray(1);
    gl.vertexAttribPointer(1, 2, gl.FLOAT, false, 0, 0);
    gl.bindBuffer(gl.ARRAY_BUFFER, this.places);
    gl.enableVertexAttribArray(0);
    gl.vertexAttribPointer(0, 2, gl.FLOAT, false, 12, 0);
    gl.bindBuffer(gl.ELEMENT_ARRAY_BUFFER, this.order);
    gl.bindVertexArray(null);
  }

  /** Takes three numbers a point, as landmarks have them. */
  follow(points: Float32Array): void {
    const { gl } = this;
    gl.bindVertexArray(this.array);
    gl.bindBuffer(gl.ARRAY_BUFFER, this.places);
    gl.bufferData(gl.ARRAY_BUFFER, points, gl.STREAM_DRAW);
    this.shown = this.visibleTriangles(points);
    gl.bufferData(gl.ELEMENT_ARRAY_BUFFER, this.shown, gl.STREAM_DRAW);
    gl.bindVertexArray(null);
  }

  draw(): void {
    const { gl } = this;
    gl.bindVertexArray(this.array);
    gl.drawElements(gl.TRIANGLES, this.shown.length, gl.UNSIGNED_SHORT, 0);
    gl.bindVertexArray(null);
  }

  dispose(): void {
    const { gl } = this;
    gl.deleteVertexArray(this.array);
    for (const buffer of [this.places, this.uvs, this.order]) gl.deleteBuffer(buffer);
  }

  /** Those that face the camera, the farthest first: the nose covers the cheek behind it. */
  private visibleTriangles(points: Float32Array): Uint16Array<ArrayBuffer> {
    const { triangles, isDoubleSided } = this.parts;
    const visible: { readonly at: number; readonly depth: number }[] = [];
    for (let at = 0; at < triangles.length; at += 3) {
      const [a, b, c] = [triangles[at]! * 3, triangles[at + 1]! * 3, triangles[at + 2]! * 3];
      const turn =
        (points[b]! - points[a]!) * (points[c + 1]! - points[a + 1]!) -
        (points[c]! - points[a]!) * (points[b + 1]! - points[a + 1]!);
      if (turn > 0 && !isDoubleSided) continue;
      visible.push({ at, depth: points[a + 2]! + points[b + 2]! + points[c + 2]! });
    }
    visible.sort((one, other) => other.depth - one.depth);
    return Uint16Array.from(visible.flatMap(({ at }) => triangles.slice(at, at + 3)));
  }
}
