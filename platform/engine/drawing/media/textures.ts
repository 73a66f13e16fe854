/*
 * Turns the bytes of pictures, clips and colour tables into textures, all described in the same
 * form. Pictures and clip frames are decoded by the browser; a clip becomes an array texture with
 * one layer for each frame, and a colour table is parsed and laid out as a flat atlas. The caller
 * owns the returned texture and must delete it.
 */
import { type CubeTable, parseCubeTable } from '../../../../shader/colour/cubeTable';
import { createTexture } from '../gl/surface';

/** A picture or a sequence of equally large ones in the graphics memory. */
export interface MediaTexture {
  readonly texture: WebGLTexture;
  readonly width: number;
  readonly height: number;
  /** 0 for a single picture; a sequence is an array texture. */
  readonly frameCount: number;
}

export type AlphaForm = 'straight' | 'premultiplied';

/**
 * The colours stay as the file has them, without conversion to another colour space. The optional
 * size lets the browser scale while decoding.
 */
const decode = (bytes: Uint8Array, alpha: AlphaForm, size?: ImageBitmapOptions) =>
  createImageBitmap(new Blob([bytes as Uint8Array<ArrayBuffer>]), {
    premultiplyAlpha: alpha === 'straight' ? 'none' : 'premultiply',
    colorSpaceConversion: 'none',
    ...size,
  });

export async function loadPicture(
  gl: WebGL2RenderingContext,
  bytes: Uint8Array,
  alpha: AlphaForm,
): Promise<MediaTexture> {
  const bitmap = await decode(bytes, alpha);
  const { width, height } = bitmap;
  const texture = createTexture(gl, gl.TEXTURE_2D);
  // Nothing is awaited since the texture was made, so it is still the bound one.
  gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA8, gl.RGBA, gl.UNSIGNED_BYTE, bitmap);
  bitmap.close();
  return { texture, width, height, frameCount: 0 };
}

/** A long clip in full size could fill the graphics memory: its frames get smaller instead. */
const mostSequencePixels = 64 * 1024 * 1024;

export async function loadSequence(
  gl: WebGL2RenderingContext,
  frames: readonly Uint8Array[],
  alpha: AlphaForm,
): Promise<MediaTexture> {
  const [firstFrame] = frames;
  if (!firstFrame) throw new Error('it has no frames');
  // Frames beyond the number of layers the device allows are left out.
  const frameCount = Math.min(frames.length, gl.getParameter(gl.MAX_ARRAY_TEXTURE_LAYERS));
  // Decoded just for its size, which then holds for all frames; the upload decodes it again.
  const first = await decode(firstFrame, alpha);
  const pixels = first.width * first.height * frameCount;
  // The root spreads the saving over both sides. 100 frames of 1920 by 1080 are 207360000 pixels
  // against 67108864 allowed: the scale is about 0.569, and the frames become 1092 by 614.
  const scale = Math.min(1, Math.sqrt(mostSequencePixels / pixels));
  const width = Math.max(1, Math.round(first.width * scale));
  const height = Math.max(1, Math.round(first.height * scale));
  first.close();
  const size = { resizeWidth: width, resizeHeight: height };

  const texture = createTexture(gl, gl.TEXTURE_2D_ARRAY);
  gl.texStorage3D(gl.TEXTURE_2D_ARRAY, 1, gl.RGBA8, width, height, frameCount);
  const upload = async (frame: Uint8Array, index: number) => {
    const bitmap = await decode(frame, alpha, size);
    // Bound again after the wait, since other uploads or drawing may have bound something else
    // meanwhile.
    gl.bindTexture(gl.TEXTURE_2D_ARRAY, texture);
    const place = [0, 0, index, width, height, 1] as const;
    gl.texSubImage3D(gl.TEXTURE_2D_ARRAY, 0, ...place, gl.RGBA, gl.UNSIGNED_BYTE, bitmap);
    bitmap.close();
  };
  // A few at a time: all of them decoded at once could fill the memory too.
  for (let start = 0; start < frameCount; start += 8) {
    const some = frames.slice(start, Math.min(start + 8, frameCount));
    await Promise.all(some.map((frame, i) => upload(frame, start + i)));
  }
  return { texture, width, height, frameCount };
}

/** The side of the square atlas that colour tables are sampled from, and of one of its slices. */
const atlasSide = 512;
const sliceSide = atlasSide / 8;

export function loadColourTable(gl: WebGL2RenderingContext, text: string): MediaTexture {
  const table = parseCubeTable(text);
  // The parser answers with a message instead of a table when it cannot read the text.
  if (typeof table === 'string') throw new Error(table);
  if (table.kind !== '3D') throw new Error('it is no 3D colour table');
  const texture = createTexture(gl, gl.TEXTURE_2D);
  const format = [atlasSide, atlasSide, 0, gl.RGBA, gl.UNSIGNED_BYTE] as const;
  gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA8, ...format, colourAtlas(table));
  return { texture, width: atlasSide, height: atlasSide, frameCount: 0 };
}

/** One slice for each blue level; red grows to the right in it, green downwards. */
function colourAtlas({ size, values }: CubeTable): Uint8Array {
  const atlas = new Uint8Array(atlasSide * atlasSide * 4);
  const slices = Math.min(size, 64);
  // For each of the 64 steps along a slice, the two table levels around it and how far it lies
  // between them. With 33 levels, step 1 is at 0.508 between levels 0 and 1; step 63 is exactly
  // level 32, where the limit keeps the upper neighbour inside the table.
  const axis = Array.from({ length: sliceSide }, (_, at) => {
    const exact = (at / (sliceSide - 1)) * (size - 1);
    const low = Math.floor(exact);
    return { low, high: Math.min(low + 1, size - 1), part: exact - low };
  });
  for (let blue = 0; blue < slices; blue += 1) {
    // Eight slices lie in a row: blue level 10 starts at column 128, row 64.
    const left = (blue % 8) * sliceSide;
    const top = Math.floor(blue / 8) * sliceSide;
    for (const [y, green] of axis.entries()) {
      for (const [x, red] of axis.entries()) {
        const at = ((top + y) * atlasSide + left + x) * 4;
        for (let channel = 0; channel < 3; channel += 1) {
          // In the table red changes fastest, then green, then blue, with three numbers for each
          // colour.
          const level = (r: number, g: number) =>
            values[((blue * size + g) * size + r) * 3 + channel]!;
          const upper = mix(level(red.low, green.low), level(red.high, green.low), red.part);
          const lower = mix(level(red.low, green.high), level(red.high, green.high), red.part);
          // Tables may hold levels outside 0 to 1; unclamped, they would wrap around in a byte.
          atlas[at + channel] = Math.round(clamp(mix(upper, lower, green.part)) * 255);
        }
        atlas[at + 3] = 255;
      }
    }
  }
  return atlas;
}

const mix = (a: number, b: number, part: number) => a + (b - a) * part;
const clamp = (level: number) => Math.min(1, Math.max(0, level));
