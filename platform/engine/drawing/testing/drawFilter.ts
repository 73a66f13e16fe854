import type { FilterManifest } from '../../../../document/filterManifest';
import { CANONICAL_FACE_VERTICES } from '../../../../scene/geometry/canonicalFaceMesh';
import type { Landmarks, TrackedHand, TrackerFindings } from '../../tracking/trackingMessages';
import { FilterRenderer } from '../renderer';

type Colour = readonly [number, number, number];

/** A small picture that the filter under test is drawn on: plain grey unless told otherwise. */
export interface TestPicture {
  readonly size?: number;
  /** The same all over, or by the place in fractions of the picture. */
  readonly colour?: Colour | ((x: number, y: number) => Colour);
  readonly seconds?: number;
  readonly findings?: Partial<{ [Name in keyof TrackerFindings]: TrackerFindings[Name] | null }>;
  readonly isMirrored?: boolean;
  readonly isBeautySplit?: boolean;
  readonly scale?: number;
}

export class TestStage {
  readonly renderer: FilterRenderer;
  private width = 0;
  private pixels = new Uint8Array();

  constructor(luaAddress?: string) {
    const gl = new OffscreenCanvas(1, 1).getContext('webgl2', { antialias: true });
    this.renderer = new FilterRenderer(gl!, luaAddress);
  }

  async open(
    manifest: Partial<FilterManifest>,
    files: Readonly<Record<string, Uint8Array | string>> = {},
  ): Promise<void> {
    const assets = new Map(
      Object.entries(files).map(([path, file]) => [
        path,
        typeof file === 'string' ? new TextEncoder().encode(file) : file,
      ]),
    );
    await this.renderer.open({ manifest: manifest as FilterManifest, assets });
  }

  draw({ size = 100, colour = [100, 100, 100], ...picture }: TestPicture = {}): void {
    const pixels = new Uint8Array(size * size * 4);
    for (let at = 0; at < size * size; at += 1) {
      const place = [((at % size) + 0.5) / size, (Math.floor(at / size) + 0.5) / size] as const;
      pixels.set([...(typeof colour === 'function' ? colour(...place) : colour), 255], at * 4);
    }
    const plain = { isMirrored: false, scale: 1, seconds: 0, findings: {} };
    const given = { ...plain, ...picture, pixels, width: size, height: size };
    this.width = this.renderer.draw(given).width;
    this.renderer.read(pixels);
    this.pixels = pixels;
  }

  /** Red, green and blue at a place in fractions of the picture from its top left corner. */
  at(x: number, y: number): readonly number[] {
    const [column, row] = [Math.floor(x * this.width), Math.floor(y * this.width)];
    const start = (row * this.width + column) * 4;
    return [...this.pixels.slice(start, start + 3)];
  }
}

/** A face that looks straight ahead, its centre and height in fractions of a square picture. */
export function frontalFace(centreX = 0.5, centreY = 0.5, height = 0.6): Landmarks {
  const scale = height / 18;
  const points = new Float32Array(478 * 3);
  CANONICAL_FACE_VERTICES.forEach(([x, y, z], at) => {
    points.set([centreX + x * scale, centreY - y * scale, -z * scale], at * 3);
  });
  return points;
}

/** An open hand with its fingers up, in the middle of the picture; its palm is 0.4 high. */
export function openHand(): TrackedHand {
  const points = new Float32Array(21 * 3);
  points.set([0.5, 0.9]);
  for (let finger = 0; finger < 5; finger += 1) {
    for (let joint = 0; joint < 4; joint += 1) {
      points.set([0.3 + finger * 0.1, 0.5 - joint * 0.1], (1 + finger * 4 + joint) * 3);
    }
  }
  return { points, handedness: 1, confidence: 1 };
}

/** A picture file of one colour, and half of it transparent on request. */
export async function pictureFile(colour: string, width = 8, height = 8): Promise<Uint8Array> {
  const canvas = new OffscreenCanvas(width, height);
  const paint = canvas.getContext('2d')!;
  paint.fillStyle = colour;
  paint.fillRect(0, 0, width, height);
  const file = await canvas.convertToBlob({ type: 'image/png' });
  return new Uint8Array(await file.arrayBuffer());
}

/** A full-frame shader that only states its colour. */
export const shaderOf = (body: string, declarations = '') => `#version 300 es
precision highp float;
uniform sampler2D inputImageTexture;
${declarations}
in vec2 textureCoordinate;
out vec4 fragColor;
void main() {
  vec4 scene = texture(inputImageTexture, textureCoordinate);
  ${body}
}
`;
