/*
 * Checks the generated colour shaders by running them in WebGL2 and comparing each pixel with the
 * same maths done in JavaScript. A fixed camera picture is drawn through a shader into a canvas of
 * the same size, read back, and held against an expected colour per pixel. The tables come from a
 * known formula, are written as ".cube" text, go through the normal conversion and are then laid
 * out as an atlas. All draws share one WebGL context, and each sets up its own program and
 * textures.
 */
import { describe, expect, it } from 'vitest';
import { type CubeTable, parseCubeTable } from './cubeTable';
import { buildLutPassShader } from './lutPassShader';
import { normaliseCubeLut } from './normaliseCubeLut';
import {
  buildSegmentationLutShader,
  buildSegmentationShader,
  segmentationDefaults,
} from './segmentationShader';

type Colour = readonly [number, number, number];

/** Camera colours in two rows: the upper row is the background, the lower one the person. */
const columns = 97;
/**
 * The factors spread the colours over the cube without randomness, so a failure repeats: pixel 1
 * is (37, 114, 3).
 */
const camera: Colour[] = Array.from({ length: columns * 2 }, (_, i) => [
  (i * 37) % 256,
  (i * 101 + 13) % 256,
  (i * 59 + 200) % 256,
]);
/**
 * Pixels are numbered row by row, so 0 to 96 are background and 97 to 193 are the person.
 */
const onPerson = (pixel: number) => pixel >= columns;

/** A smooth grade that mixes the channels, so that a swapped axis or slice shows. */
const grade = ([r, g, b]: Colour): Colour => [
  0.7 * r + 0.3 * b * b,
  0.2 + 0.6 * g * g + 0.2 * r,
  1 - 0.5 * b - 0.4 * g * r,
];
const levels = (colour: Colour) => colour.map((value) => value * 255) as unknown as Colour;
const unit = (colour: Colour) => colour.map((value) => value / 255) as unknown as Colour;
const graded = (colour: Colour) => levels(grade(unit(colour)));

/**
 * Writes the grade as ".cube" text with red varying fastest, as the format orders its rows. With
 * 49 points up to 1.5, index 32 stands for the input 1.0 and index 48 for 1.5.
 */
function cubeFile(size: number, highestInput: number): Uint8Array {
  const lines = [`LUT_3D_SIZE ${size}`, `DOMAIN_MAX${` ${highestInput}`.repeat(3)}`];
  const input = (index: number) => (index / (size - 1)) * highestInput;
  for (let b = 0; b < size; b++)
    for (let g = 0; g < size; g++)
      for (let r = 0; r < size; r++) {
        lines.push(grade([input(r), input(g), input(b)]).join(' '));
      }
  return new TextEncoder().encode(lines.join('\n'));
}

/** Lays a table out the way the runtime does: 8 by 8 blue slices of red across, green down. */
function atlasOf({ values, size }: CubeTable, side: number): Uint8Array {
  const pixels = new Uint8Array(side * side * 4);
  // A side of 512 gives slices of 64 texels, so a 33-point table is stretched over them; a side of
  // 264 gives 33 texels, one for each point.
  const slice = side / 8;
  const at = (r: number, g: number, b: number, c: number) =>
    values[((b * size + g) * size + r) * 3 + c]!;
  for (let b = 0; b < size; b++)
    for (let y = 0; y < slice; y++)
      for (let x = 0; x < slice; x++) {
        const [r, g] = [x, y].map((texel) => (texel / (slice - 1)) * (size - 1)) as [
          number,
          number,
        ];
        // Stopping at `size - 2` keeps the neighbour `r0 + 1` inside the table. At the last point
        // of 33, r is 32, r0 is 31 and u is 1, so the neighbour alone counts.
        const [r0, g0] = [Math.min(Math.floor(r), size - 2), Math.min(Math.floor(g), size - 2)];
        const [u, v] = [r - r0, g - g0];
        // Slices fill the atlas row by row: with a side of 512, blue 10 is in column 2 of row 1
        // and starts at x 128, y 64.
        const texel = ((Math.floor(b / 8) * slice + y) * side + (b % 8) * slice + x) * 4;
        for (let c = 0; c < 3; c++) {
          const value =
            (at(r0, g0, b, c) * (1 - u) + at(r0 + 1, g0, b, c) * u) * (1 - v) +
            (at(r0, g0 + 1, b, c) * (1 - u) + at(r0 + 1, g0 + 1, b, c) * u) * v;
          // The clamp matters because a byte array would wrap a value such as 256 round to 0.
          pixels[texel + c] = Math.round(Math.min(Math.max(value, 0), 1) * 255);
        }
      }
  return pixels;
}

interface Texture {
  readonly width: number;
  readonly height: number;
  readonly pixels: Uint8Array;
}

/**
 * The canvas has one pixel for each camera colour, so every fragment samples a texel centre and
 * linear filtering blends no neighbours.
 */
const gl = new OffscreenCanvas(columns, 2).getContext('webgl2', { antialias: false })!;

function compile(kind: number, source: string): WebGLShader {
  const shader = gl.createShader(kind)!;
  gl.shaderSource(shader, source);
  gl.compileShader(shader);
  // An empty log is the pass mark; the source is the message, so a failure prints the shader that
  // caused it.
  expect(gl.getShaderInfoLog(shader), source).toBeFalsy();
  return shader;
}

/**
 * Adds an opaque alpha where `pixel` gives three channels and keeps the fourth where it gives
 * four.
 */
const picture = (pixel: (index: number) => readonly number[]): Texture => ({
  width: columns,
  height: 2,
  pixels: Uint8Array.from(camera.flatMap((_, index) => [...pixel(index), 255].slice(0, 4))),
});

/**
 * One oversized triangle covers the canvas without a vertex buffer. Vertices 0, 1 and 2 get the
 * texture coordinates (0, 0), (2, 0) and (0, 2), so the visible part runs from 0 to 1 on both
 * axes.
 */
const corner = `#version 300 es
out vec2 textureCoordinate;
void main() {
  textureCoordinate = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
  gl_Position = vec4(textureCoordinate * 2.0 - 1.0, 0.0, 1.0);
}`;

/** Draws the camera picture through a shader and gives the colour of each pixel. */
function draw(shader: string, extra: Record<string, Texture> = {}, hasMask = true): Colour[] {
  const program = gl.createProgram();
  gl.attachShader(program, compile(gl.VERTEX_SHADER, corner));
  gl.attachShader(program, compile(gl.FRAGMENT_SHADER, shader));
  gl.linkProgram(program);
  // biome-ignore lint/correctness/useHookAtTopLevel: a WebGL call, not a React hook.
  gl.useProgram(program);
  // `extra` comes last, so a test can add textures by their uniform name or replace the two
  // standard ones.
  const textures = {
    inputImageTexture: picture((index) => camera[index]!),
    segmentationMask: picture((index) => (onPerson(index) ? [255, 0, 0] : [0, 0, 0])),
    ...extra,
  };
  for (const [unitIndex, [name, { width, height, pixels }]] of Object.entries(textures).entries()) {
    gl.activeTexture(gl.TEXTURE0 + unitIndex);
    gl.bindTexture(gl.TEXTURE_2D, gl.createTexture());
    gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, width, height, 0, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
    // The default minifying filter needs mipmaps, which these textures don't have; without this
    // line they would sample as black.
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_S, gl.CLAMP_TO_EDGE);
    gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_WRAP_T, gl.CLAMP_TO_EDGE);
    gl.uniform1i(gl.getUniformLocation(program, name), unitIndex);
  }
  // A shader without this uniform has a null location, which WebGL ignores, so the call suits
  // masked and unmasked shaders alike.
  gl.uniform1i(gl.getUniformLocation(program, 'u_hasSegmentationMask'), hasMask ? 1 : 0);
  gl.drawArrays(gl.TRIANGLES, 0, 3);
  const output = new Uint8Array(columns * 2 * 4);
  // Row 0 is at the bottom for the texture coordinates and for the read-back alike, so the pixels
  // return in camera order without a flip.
  gl.readPixels(0, 0, columns, 2, gl.RGBA, gl.UNSIGNED_BYTE, output);
  return camera.map((_, index) => [...output.subarray(index * 4, index * 4 + 3)] as never);
}

/**
 * Allows one level of difference out of 255, which leaves room for rounding in the 8-bit atlas and
 * in the shader's interpolation.
 */
function expectPicture(actual: Colour[], expected: (colour: Colour, pixel: number) => Colour) {
  const difference = camera.flatMap((colour, pixel) =>
    expected(colour, pixel).map((value, c) => Math.abs(Math.round(value) - actual[pixel]![c]!)),
  );
  expect(Math.max(...difference)).toBeLessThanOrEqual(1);
}

/**
 * The table is read back from the converted text, so the atlas holds what the converter wrote.
 * `lutSize` is likewise the converted size, which a 65-point input doesn't keep.
 */
function loadTable(size: number, highestInput = 1) {
  const lut = normaliseCubeLut(cubeFile(size, highestInput));
  if (!lut.ok) throw new Error(lut.reason);
  const table = parseCubeTable(new TextDecoder().decode(lut.data)) as CubeTable;
  const atlas = (side: number) => ({ width: side, height: side, pixels: atlasOf(table, side) });
  return { lutSize: lut.size, atlas };
}

const table33 = loadTable(33);
const lutTexture = table33.atlas(512);

describe('a graded picture', () => {
  it.each([
    ['a 33-point table', 33, 1, 512],
    ['a 65-point table, resampled', 65, 1, 512],
    ['a table over a wider input range', 49, 1.5, 512],
    ['a small atlas', 33, 1, 264],
  ])('matches %s', (_, size, highestInput, atlasSize) => {
    const { lutSize, atlas } = loadTable(size, highestInput);
    const { shader } = buildLutPassShader({ lutSize, atlasSize });
    expectPicture(draw(shader, { lutTexture: atlas(atlasSize) }), graded);
  });

  it('is graded on the chosen side alone, once the mask is ready', () => {
    for (const maskTarget of ['person', 'background'] as const) {
      const { shader } = buildLutPassShader({ maskTarget });
      // With the mask ready only the chosen side changes; the second draw reports no mask and must
      // return the camera untouched.
      expectPicture(draw(shader, { lutTexture }), (colour, pixel) =>
        onPerson(pixel) === (maskTarget === 'person') ? graded(colour) : colour,
      );
      expectPicture(draw(shader, { lutTexture }, false), (colour) => colour);
    }
  });
});

describe('a painted picture', () => {
  // These are the colours the default segmentation options are expected to paint: cyan behind the
  // person and pink over them.
  const cyan: Colour = [0, 200, 255];
  const pink: Colour = [255, 45, 149];
  const half = (from: Colour, to: Colour) => from.map((v, c) => (v + to[c]!) / 2) as never;

  it('has the chosen colours behind and over the person', () => {
    const behind = buildSegmentationShader(segmentationDefaults);
    expectPicture(draw(behind.shader), (colour, pixel) => (onPerson(pixel) ? colour : cyan));
    expectPicture(draw(behind.shader, {}, false), (colour) => colour);

    const both = buildSegmentationShader({
      ...segmentationDefaults,
      target: 'both',
      silhouetteOpacity: 0.5,
      edgeSoftness: 0,
    });
    expectPicture(draw(both.shader), (colour, pixel) =>
      onPerson(pixel) ? half(colour, pink) : cyan,
    );
  });

  it('takes both sides from the one image', () => {
    const { shader, usesImage } = buildSegmentationShader({
      ...segmentationDefaults,
      target: 'both',
      backgroundFill: 'image',
      silhouetteFill: 'image',
    });
    expect(usesImage).toBe(true);
    // The index stays below 194 and so fits a byte, which gives each pixel its own colour and
    // shows any shifted or flipped sampling.
    const backgroundImage = picture((index) => [index, 255 - index, 7]);
    expectPicture(draw(shader, { backgroundImage }), (_, pixel) => [pixel, 255 - pixel, 7]);
  });

  it('is graded under the paint or over it', () => {
    // The paint goes on the background when the grade covers everything, and on the person when
    // the grade is limited to the person.
    const build = (order: 'beforePaint' | 'afterPaint', maskTarget: 'all' | 'person') =>
      buildSegmentationLutShader({
        seg: {
          ...segmentationDefaults,
          target: maskTarget === 'all' ? 'background' : 'silhouette',
        },
        lut: { samplerName: 'lutTexture', intensity: 1, maskTarget },
        lutSize: table33.lutSize,
        order,
      }).shader;
    const drawn = (...choice: Parameters<typeof build>) => draw(build(...choice), { lutTexture });

    // The order shows in the painted area: cyan stays pure when the grade comes first and is
    // itself graded when the grade comes last.
    expectPicture(drawn('beforePaint', 'all'), (colour, pixel) =>
      onPerson(pixel) ? graded(colour) : cyan,
    );
    expectPicture(drawn('afterPaint', 'all'), (colour, pixel) =>
      graded(onPerson(pixel) ? colour : cyan),
    );
    // Paint at full opacity hides the graded person, so plain pink is left; in the other order the
    // pink is graded.
    expectPicture(drawn('beforePaint', 'person'), (colour, pixel) =>
      onPerson(pixel) ? pink : colour,
    );
    expectPicture(drawn('afterPaint', 'person'), (colour, pixel) =>
      onPerson(pixel) ? graded(pink) : colour,
    );
  });
});
