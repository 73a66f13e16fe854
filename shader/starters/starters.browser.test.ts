/*
 * Checks the starters on a real WebGL 2 context, first that they compile and then that they draw
 * what they promise. Both go through shippedSource, which writes a draft into a package and reads
 * the shader back, so the tests see the text a filter would carry. `draw` feeds it painted
 * textures and uniforms, renders one frame and returns a reader for single pixels. The expected
 * colours are worked out by hand from the GLSL and the starting values.
 */
import { expect, test } from 'vitest';
import { Program, type UniformValue } from '../../platform/engine/drawing/gl/program';
import { createTexture, Surface } from '../../platform/engine/drawing/gl/surface';
import { frontalFace } from '../../platform/engine/drawing/testing/drawFilter';
import { draftFromStarter } from '../draft/createShaderDraft';
import { withInput } from '../draft/draftEdits';
import { valueUniform } from '../draft/draftUniforms';
import { shaderPlacementOrder } from '../draft/placements';
import type { ShaderDraft, ShaderPlacement } from '../draft/shaderDraft';
import { writeShaderDraft } from '../draft/writeShaderDraft';
import { validateFragmentShader } from '../validate/validateFragmentShader';
import { findEditedShader, shippedShader } from '../workspace/editedShader';
import type { StarterShader } from './starterShader';
import { findStarterShader, startersForPlacement } from './starterShaders';

const picture = { id: 'a', type: 'texture', name: 'art.png', metadata: {} } as const;

function draftOf(starter: StarterShader, attach: ShaderPlacement): ShaderDraft {
  const draft = draftFromStarter(starter, attach);
  // Just the starters that require an image get one; it then arrives in the shader as input 0.
  return withInput(draft, starter.requires.includes('img') ? picture : undefined);
}

/** The shader in the package of a filter that holds nothing else. */
function shippedSource(draft: ShaderDraft): string {
  // With no passes of its own, the filter adds nothing to the shader under test.
  const empty = { metadata: {}, chain: { passes: [] } };
  const { asset, manifest } = writeShaderDraft(draft, empty, [picture]);
  return shippedShader(findEditedShader({ manifest, assets: [asset, picture] }, asset.id)!).source;
}

test.each(shaderPlacementOrder)(
  'every starter for "%s" compiles as a new shader ships it',
  (attach) => {
    for (const starter of startersForPlacement(attach)) {
      const source = shippedSource(draftOf(starter, attach));
      const { compiled, diagnostics } = validateFragmentShader(source);
      // Comparing both fields at once makes a failure print the diagnostics, and a shader that
      // compiles with a diagnostic fails too.
      expect({ compiled, diagnostics }, starter.name).toEqual({ compiled: true, diagnostics: [] });
      for (const { symbol } of draftOf(starter, attach).values) {
        // Searches the starter's own code, where values are used but not declared, so a match
        // means the control has an effect to steer. Whole words matter: glow must not be found
        // inside glowAmount.
        const uses = starter.code.join('\n').match(new RegExp(`\\b${symbol}\\b`, 'g'));
        expect(uses, `${starter.name} uses ${symbol}`).not.toBeNull();
      }
    }
  },
);

type Paint = (x: number, y: number) => readonly [number, number, number, number?];

/**
 * Side of both the painted textures and the surface, so one texel falls on one pixel.
 */
const size = 128;
const gl = new OffscreenCanvas(1, 1).getContext('webgl2')!;

function textureOf(paint: Paint): WebGLTexture {
  const pixels = new Uint8Array(size * size * 4);
  for (let at = 0; at < size * size; at += 1) {
    // Paints are asked at texel centres: the first column is x = 0.5 / 128, about 0.004, and no
    // texel lies exactly on the 0.5 border of the half-and-half paints.
    const [r, g, b, a = 1] = paint(
      ((at % size) + 0.5) / size,
      (Math.floor(at / size) + 0.5) / size,
    );
    // A Uint8Array cuts off fractions, hence the rounding: 0.9 * 255 = 229.5 is stored as 230.
    pixels.set(
      [r, g, b, a].map((level) => Math.round(level * 255)),
      at * 4,
    );
  }
  const texture = createTexture(gl, gl.TEXTURE_2D);
  gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA8, size, size, 0, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
  return texture;
}

/**
 * Vertices 0, 1 and 2 get (0, 0), (2, 0) and (0, 2), which land on (-1, -1), (3, -1) and (-1, 3):
 * one triangle that covers the frame. Mask and screen coordinates are the same here, so the
 * artwork lies flat over the picture.
 */
const maskVertexShader = `#version 300 es
out vec2 v_uv;
out vec2 v_screenUV;
void main() {
  v_uv = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
  v_screenUV = v_uv;
  gl_Position = vec4(v_uv * 2.0 - 1.0, 0.0, 1.0);
}`;

/**
 * 0.4 is exactly 102 of 255, so it survives the trip through 8-bit pixels, and it leaves room to
 * get both lighter and darker.
 */
const grey: Paint = () => [0.4, 0.4, 0.4];
const leftHalf: Paint = (x) => (x < 0.5 ? [1, 1, 1] : [0, 0, 0]);

/**
 * Keys are the names used in the GLSL; entries here replace the defaults that `draw` sets.
 */
interface Sight {
  readonly textures?: Readonly<Record<string, Paint>>;
  readonly uniforms?: Readonly<Record<string, UniformValue>>;
}

/** Draws the shader with the values it starts with, and reads colours of 0 to 1. */
function draw(id: string, { textures, uniforms }: Sight = {}) {
  const starter = findStarterShader(id)!;
  const isMask = starter.group === 'mask';
  // Hair starters are drawn on the camera placement too, like the pre ones.
  const attach = isMask ? 'mask' : starter.group === 'post' ? 'post' : 'camera';
  const draft = draftOf(starter, attach);
  const program = new Program(gl, shippedSource(draft), isMask ? maskVertexShader : undefined);
  const surface = new Surface(gl, size, size);
  const paints: Record<string, Paint> = { inputImageTexture: grey, ...textures };
  surface.use();
  program.reset();
  // Later entries win: fixed values first, then the starter's own defaults, then what the test
  // asks for.
  program.setAll({
    iResolution: [size, size, 1],
    u_tintColor: [1, 1, 1, 0],
    u_opacity: 1,
    ...Object.fromEntries(
      draft.values.map((value) => [value.symbol, valueUniform(value)!.default as UniformValue]),
    ),
    ...uniforms,
  });
  const bound = new Map(Object.entries(paints).map(([name, paint]) => [name, textureOf(paint)]));
  program.bind((name) => bound.get(name));
  program.drawFullFrame();
  const pixels = new Uint8Array(size * size * 4);
  // Reads from the framebuffer bound at this moment, so it has to follow the drawing while the
  // surface is still in use.
  gl.readPixels(0, 0, size, size, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
  // Takes positions from 0 up to, but not including, 1: x = 1 would run into the next row. For
  // (0.2, 0.5) it is column 25 of row 64, which starts at byte (64 * 128 + 25) * 4 = 32868.
  const at = (x: number, y: number) => {
    const start = (Math.floor(y * size) * size + Math.floor(x * size)) * 4;
    return [...pixels.slice(start, start + 4)].map((level) => level / 255) as [
      number,
      number,
      number,
      number,
    ];
  };
  return { at, pixels };
}

function near(colour: readonly number[], wanted: readonly number[]): void {
  // A precision of 1.5 allows a difference of about 0.016, or four of 255 levels. Channels missing
  // from `wanted` go unchecked, so [0.4] tests red alone.
  for (const [at, level] of wanted.entries()) expect(colour[at]).toBeCloseTo(level, 1.5);
}

const points = frontalFace();
/**
 * `points` holds three numbers a landmark and the uniform takes two, so z is dropped: entry 21 is
 * the y of landmark 10, read from points[31].
 */
const face = {
  u_hasFace: 1,
  u_landmarkCount: 478,
  u_landmarks2D: Float32Array.from(
    { length: 478 * 2 },
    (_, at) => points[(at >> 1) * 3 + (at & 1)]!,
  ),
  u_faceCenter: [0.5, 0.5],
  u_faceSize: [0.5, 0.6],
};

test('mask starters draw the artwork, each in its way', () => {
  // The right half is transparent but still red, which shows that colour and alpha are handled
  // apart.
  const red: Sight['textures'] = { u_texture: (x) => [1, 0, 0, x < 0.5 ? 1 : 0] };
  for (const id of ['t0', 't5']) {
    const { at } = draw(id, {
      textures: red,
      uniforms: { u_tintColor: [0.5, 1, 1, 1], u_opacity: 0.5 },
    });
    near(at(0.2, 0.5), [0.5, 0, 0, 0.5]);
    near(at(0.8, 0.5), [0.5, 0, 0, 0]);
  }
  const breath = (iTime: number) =>
    draw('t1', { textures: red, uniforms: { iTime } }).at(0.2, 0.5)[3];
  // At the starting speed of 2.0 these times put the sine at 0, 1 and -1, so the breath is 0.5, 1
  // and 0.
  near([breath(0), breath(Math.PI / 4), breath((3 * Math.PI) / 4)], [0.5, 1, 0]);

  const ripple = draw('t2', { textures: { u_texture: (x) => [x, x, x] }, uniforms: { amount: 4 } });
  // The two heights times 24 are close to π/2 and 3π/2, where the wave shifts the lookup by 0.08
  // to either side; on a ramp in x that shows as brightness.
  expect(ripple.at(0.5, 0.065)[0]).toBeGreaterThan(ripple.at(0.5, 0.196)[0] + 0.1);

  const edge = draw('t3', { textures: red });
  // x = 0.497 is the last column before the border, with its centre at 0.496; the shader's step of
  // 0.004 just crosses 0.5, where the alpha drops.
  expect(edge.at(0.497, 0.5)[2]).toBeGreaterThan(edge.at(0.2, 0.5)[2] + 0.1);

  const shown = (progress: number) => {
    const { pixels } = draw('t4', { textures: { u_texture: grey }, uniforms: { progress } });
    return pixels.filter((level, at) => at % 4 === 3 && level > 0).length / size ** 2;
  };
  expect([shown(0), shown(1)]).toEqual([1, 0]);
  expect(Math.abs(shown(0.5) - 0.5)).toBeLessThan(0.2);

  const region = draw('t20', { textures: { u_texture: (x) => (x < 0.5 ? [1, 0, 1] : [1, 1, 0]) } });
  // The left half is exactly the target colour. Even at the pulse's lowest, green rises to about
  // 0.76 * 0.80 * 0.44 = 0.27. Yellow lies 1.41 from the target, far outside the tolerance.
  expect(region.at(0.2, 0.5)[1]).toBeGreaterThan(0.2);
  near(region.at(0.8, 0.5), [1, 1, 0]);
});

test('starters over everything change the whole picture', () => {
  const [r, g, b] = draw('t6').at(0.5, 0.5);
  expect([r > g, g > b]).toEqual([true, true]);

  const vignette = draw('t7', { uniforms: { grain: 0 } });
  expect(vignette.at(0.5, 0.5)[0]).toBeGreaterThan(vignette.at(0.02, 0.02)[0] + 0.05);
  // Without grain a flat grey frame would hold two byte values, 102 for the colours and 255 for
  // alpha.
  expect(new Set(draw('t7', { uniforms: { grain: 1, vignette: 0 } }).pixels).size).toBeGreaterThan(
    5,
  );

  const lamp: Paint = (x) => (x < 0.5 ? [0.9, 0.9, 0.6] : [0.4, 0.4, 0.4]);
  const glow = draw('t8', { textures: { inputImageTexture: lamp } });
  const [lampRed, , lampBlue] = glow.at(0.2, 0.5);
  expect(lampBlue).toBeGreaterThan(0.7);
  // Plain addition would bring red to about 1.0; the screen blend keeps it near 0.91.
  expect(Math.max(lampRed, lampBlue)).toBeLessThan(0.95);
  near(glow.at(0.8, 0.5), [0.4, 0.4, 0.4]);

  const overlay = draw('t9', {
    textures: { u_input1: leftHalf },
    uniforms: { overlayCentre: [0.25, 0.5], overlaySize: [0.5, 0.5] },
  });
  // The overlay spans x from 0 to 0.5 and y from 0.25 to 0.75. Opacity 0.80 turns grey 0.4 into
  // 0.08 + 0.80 = 0.88 under white and 0.08 under black; the last two points lie outside.
  near(overlay.at(0.1, 0.5), [0.88, 0.88, 0.88]);
  near(overlay.at(0.4, 0.5), [0.08, 0.08, 0.08]);
  near(overlay.at(0.6, 0.5), [0.4, 0.4, 0.4]);
  near(overlay.at(0.1, 0.1), [0.4, 0.4, 0.4]);

  for (const id of ['t10', 't11', 't19']) near(draw(id).at(0.5, 0.5), [0.4, 0.4, 0.4, 1]);
});

test('starters on the camera picture see the person, hands, depth and time', () => {
  const pale = draw('t12', {
    textures: { inputImageTexture: () => [0.2, 0.6, 0.2] },
    uniforms: { saturation: 0, warmth: 0 },
  }).at(0.5, 0.5);
  near(pale, [pale[1], pale[1], pale[1]]);

  // Brightness equals height, so a pixel tells which row the warp looked up.
  const ramp = { inputImageTexture: (_: number, y: number) => [y, y, y] as const };
  const warp = draw('t13', { textures: ramp, uniforms: { ...face, warpStrength: 4 } });
  const plain = draw('t13', { textures: ramp, uniforms: { warpStrength: 4 } });
  expect(warp.at(0.5, 0.95)[0]).toBeGreaterThan(plain.at(0.5, 0.95)[0] + 0.02);
  near(plain.at(0.5, 0.5), [0.5]);

  const person = { segmentationMask: leftHalf };
  const uniforms = { u_hasSegmentationMask: 1 };
  const replaced = draw('t14', { textures: { ...person, u_input1: () => [0, 1, 0] }, uniforms });
  near(replaced.at(0.2, 0.5), [0.4, 0.4, 0.4]);
  near(replaced.at(0.8, 0.5), [0, 1, 0]);

  const stripes: Paint = (x) => (Math.floor(x * size) % 2 ? [1, 1, 1] : [0, 0, 0]);
  const blurred = draw('t15', { textures: { ...person, inputImageTexture: stripes }, uniforms });
  // Stripes one pixel wide make neighbours differ by 1 until a blur evens them out.
  const contrastAt = (x: number) =>
    Math.abs(blurred.at(x, 0.5)[0] - blurred.at(x + 1 / size, 0.5)[0]);
  expect(contrastAt(0.25)).toBeCloseTo(1, 1);
  expect(contrastAt(0.75)).toBeLessThan(0.6);

  const trail = draw('t16', { textures: { u_feedback: leftHalf } });
  // The brighter one wins: 1 * 0.85 over 0.4 on the left, 0.4 over 0 on the right.
  near(trail.at(0.2, 0.5), [0.85]);
  near(trail.at(0.8, 0.5), [0.4]);

  const hand = draw('t17', { uniforms: { u_hasHand: 1, u_handLandmarks: [0.25, 0.25, 0] } });
  // On the wrist the glow is full: 1 - 0.6 * 0.6 = 0.64.
  near(hand.at(0.25, 0.25), [0.64]);
  near(hand.at(0.8, 0.8), [0.4]);
  near(draw('t17').at(0.1, 0.1), [0.4]);

  const depth = draw('t18', {
    textures: { u_depthMask: leftHalf },
    uniforms: { u_hasDepthMask: 1 },
  });
  near([depth.at(0.2, 0.5)[0], depth.at(0.8, 0.5)[0]], [0, 0.4]);
});

test('hair starters colour the hair alone', () => {
  const textures = { hairMatte: leftHalf };
  const uniforms = { u_hasHairMatte: 1 };
  for (const id of ['h0', 'h1']) {
    const { at } = draw(id, { textures, uniforms });
    const [r, g, b] = at(0.2, 0.5);
    expect(b, id).toBeGreaterThan(Math.min(r, g) + 0.1);
    near(at(0.8, 0.5), [0.4, 0.4, 0.4]);
  }
  const matte = draw('h2', { textures, uniforms });
  near([matte.at(0.2, 0.5)[0], matte.at(0.8, 0.5)[0]], [1, 0]);
  // Without u_hasHairMatte the starter must show the frame, even though a matte is bound.
  near(draw('h2', { textures }).at(0.2, 0.5), [0.4]);
});

test('sparkles lie on the skin and the ornament on the forehead', () => {
  const dark = { inputImageTexture: (() => [0, 0, 0]) as Paint };
  const clear = { ...dark, u_input1: (() => [0, 0, 0, 0]) as Paint };
  // Density 0 still gives a grid of 22 cells, the coarsest one, whose larger sparkles cover enough
  // pixels to be counted.
  const glitter = draw('t21', { textures: clear, uniforms: { ...face, sparkleDensity: 0 } });
  const litIn = (isInside: (x: number, y: number) => boolean) =>
    Array.from({ length: size * size }, (_, at) => [
      (at % size) / size,
      Math.floor(at / size) / size,
    ])
      .filter(([x, y]) => isInside(x!, y!))
      .filter(([x, y]) => glitter.at(x!, y!)[0] > 0.1).length;
  // Distance in units of the face's size, so 0.5 is its edge. The skin region has faded out by
  // about 0.64, which is why nothing may be lit beyond 0.7.
  const fromCentre = (x: number, y: number) => Math.hypot((x - 0.5) / 0.5, (y - 0.5) / 0.6);
  expect(litIn((x, y) => fromCentre(x, y) < 0.45)).toBeGreaterThan(5);
  expect(litIn((x, y) => fromCentre(x, y) > 0.7)).toBe(0);

  const horns = { ...dark, u_input1: (() => [1, 0, 0]) as Paint };
  // Sparkle amount 0 leaves the ornament as the one source of light on a black frame.
  const worn = draw('t21', { textures: horns, uniforms: { ...face, sparkleAmount: 0 } });
  const forehead = points[10 * 3 + 1]!;
  expect(worn.at(0.5, forehead)[0]).toBeGreaterThan(0.9);
  near([worn.at(0.5, 0.5)[0], worn.at(0.05, forehead)[0]], [0, 0]);
  // No face uniforms are passed, so the shader must return the scene before it draws any ornament.
  near(draw('t21', { textures: horns }).at(0.5, forehead), [0]);
});
