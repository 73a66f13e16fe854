/*
 * Draws artwork or an author's shader over the tracked face, on triangles that follow its
 * landmarks. openFaceMask makes one stage from the metadata and openFaceArtwork one for each
 * usable layer of a beauty effect; both end in FaceMaskStage. Its constructor settles mesh,
 * artwork places and fixed uniforms once. On each frame draw leaves early without a face pose,
 * brings the copied clip frame up to date, and paints either straight onto the picture or through
 * retouch when the blend has to read the skin.
 */
import { hexToUnitRgb } from '../../../../base/colour';
import {
  asList,
  asObject,
  finiteOr,
  type JsonObject,
  nonEmptyStringOr,
  stringOr,
} from '../../../../base/json';
import type { FaceMaskBlock } from '../../../../document/filterManifest';
import {
  CANONICAL_FACE_TRIANGLES,
  CANONICAL_FACE_UVS,
  CANONICAL_FACE_VERTICES,
} from '../../../../scene/geometry/canonicalFaceMesh';
import { faceBounds } from '../../../../scene/geometry/faceLandmarks';
import { maskSurfaceMode, maskUvMode, placeMaskArtwork } from '../../../../scene/maskSurface';
import { completeFragment } from '../../../../shader/header/completeFragment';
import type { FilterSetup } from '../filterSetup';
import type { Frame, Stage } from '../frame';
import type { Program, UniformValue } from '../gl/program';
import { Surface } from '../gl/surface';
import { type FilterMediaItem, frameAt } from '../media/filterMedia';
import { FaceMesh, ovalTriangles } from '../sight/faceMesh';
import { skinBlendMode, skinBlendShader } from './skinBlending';

const pointer = '/metadata/faceMask';

/** Artwork that lies on the skin as a layer of its own, the lowest first. */
export async function openFaceArtwork(setup: FilterSetup): Promise<Stage[]> {
  const { manifest } = setup.files.contents;
  // Other filters carry such layers without any effect.
  if (manifest.type !== 'beauty_effect') return [];
  // The pointer is made before filtering and sorting, so it names the layer's place in the
  // manifest and not its place in the drawing order.
  const layers = asList(manifest.layers)
    .map((layer, index) => ({ layer: asObject(layer), pointer: `/layers/${index}` }))
    .filter(({ layer }) => !layer.type && layer.enabled !== false && stringOr(layer.texture))
    .sort((a, b) => finiteOr(a.layer.zOrder, 0) - finiteOr(b.layer.zOrder, 0));
  const opened = layers.map(async ({ layer, pointer }) => {
    try {
      const picture = await setup.files.file(stringOr(layer.texture), 'straight');
      const program = await setup.program('face artwork', artworkShader, vertexShader);
      const { opacity, blendMode } = layer;
      // A layer passes on just its opacity and blend mode; for the rest the stage uses its
      // defaults, such as a white tint and single-sided triangles.
      const block = { opacity, blendMode, uvMode: 'canonical' } as FaceMaskBlock;
      return new FaceMaskStage(setup, block, program, { ...picture, fps: 1, loops: false }, []);
    } catch (error) {
      setup.reportFailure(pointer, error);
      return null;
    }
  });
  // The results come in the sorted order whichever picture loads first, so lower layers are still
  // drawn first.
  return (await Promise.all(opened)).filter((stage) => stage !== null);
}

/** The artwork or shader that lies on the skin. */
export async function openFaceMask(setup: FilterSetup): Promise<Stage[]> {
  const { metadata } = setup.files.contents.manifest;
  const block = asObject(asObject(metadata).faceMask) as FaceMaskBlock;
  // The mask needs a literal true, unlike the layers above, which count as on when the field is
  // missing.
  if (block.enabled !== true) return [];
  try {
    const source = maskShader(setup, block);
    const artwork = stringOr(block.textureFile);
    if (source === null && !artwork) return [];
    const media = artwork ? await setup.files.artwork(artwork, 'straight') : null;
    // With both a shader and artwork the shader runs, and the artwork is offered to it as a
    // texture.
    const program = await setup.program(pointer, source ?? artworkShader, vertexShader);
    program.reset();
    return [new FaceMaskStage(setup, block, program, media, await openInputs(setup, block))];
  } catch (error) {
    setup.reportFailure(pointer, error);
    return [];
  }
}

/** Null when the mask is painted artwork alone. */
function maskShader({ files }: FilterSetup, block: FaceMaskBlock): string | null {
  if (block.shaderMode !== 'shader') return null;
  const inline = stringOr(block.fragmentShader);
  const file = stringOr(block.fragmentShaderFile);
  // Inline text wins unless it is blank and a file is named. If what is left is blank too, the
  // null sends openFaceMask back to the plain artwork shader.
  const source = inline.trim() || !file ? inline : files.text(file);
  if (!source.trim()) return null;
  return completeFragment(source, 'face_mask').source;
}

/**
 * Takes the first four inputs in their order, since the position is the digit in u_maskInput0 to
 * u_maskInput3. One input that fails to load rejects them all, and openFaceMask then reports the
 * mask and draws none.
 */
async function openInputs({ files }: FilterSetup, { inputs }: FaceMaskBlock) {
  const sources = asList(inputs).map((input) => stringOr(asObject(input).source));
  return Promise.all(sources.slice(0, 4).map((source) => files.artwork(source, 'straight')));
}

/**
 * Place runs from 0 to 1 over the picture and is stretched to clip space, so 0.25 becomes -0.5.
 * The artwork's coordinate goes out under two names, so a fragment shader may declare either.
 */
const vertexShader = `#version 300 es
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 artwork;
out vec2 v_uv;
out vec2 v_screenUV;
out vec2 vUv;

void main() {
  v_uv = artwork;
  vUv = artwork;
  v_screenUV = place;
  gl_Position = vec4(place * 2.0 - 1.0, 0.0, 1.0);
}
`;

/**
 * Mixes the colour with the skin only when skinBlend is not 0. The alpha written here is the
 * strength of the paint, and the blending switched on in paint uses it to lay the colour over the
 * picture.
 */
const artworkShader = `#version 300 es
precision highp float;
precision highp sampler2DArray;
uniform sampler2D u_texture;
uniform sampler2DArray u_textureArray;
uniform bool u_isSequence;
uniform float u_currentFrame;
uniform vec3 uTint;
uniform float u_opacity;
uniform sampler2D skin;
in vec2 v_uv;
in vec2 v_screenUV;
out vec4 colour;
${skinBlendShader}
void main() {
  vec4 paint = u_isSequence
    ? texture(u_textureArray, vec3(v_uv, u_currentFrame))
    : texture(u_texture, v_uv);
  vec3 tinted = paint.rgb * uTint;
  if (skinBlend != 0) tinted = blendOnSkin(texture(skin, v_screenUV).rgb, tinted);
  colour = vec4(tinted, paint.a * u_opacity);
}
`;

class FaceMaskStage implements Stage {
  private readonly mesh: FaceMesh;
  private readonly isStill: boolean;
  private readonly values: Readonly<Record<string, UniformValue>>;
  private readonly blend: number;
  /** What `uTexture` reads where the artwork is no still picture. */
  private readonly base: Surface | null;
  /**
   * Below the first frame number, so the first showFrame copies a frame.
   */
  private baseFrame = -1;
  private startSeconds: number | null = null;

  constructor(
    private readonly setup: FilterSetup,
    block: FaceMaskBlock,
    private readonly program: Program,
    private readonly artwork: FilterMediaItem | null,
    private readonly inputs: readonly FilterMediaItem[],
  ) {
    const surface = maskSurfaceMode(block);
    this.isStill = surface === 'static';
    this.mesh = new FaceMesh(setup.gl, {
      triangles: surface === 'ovalCurved' ? ovalTriangles : CANONICAL_FACE_TRIANGLES,
      uvs: artworkPlaces(block),
      isDoubleSided: block.doubleSided === true,
    });
    // The extra surface is made only for a shader that samples uTexture; without it showFrame has
    // nothing to do.
    this.base = program.samplers.some(({ name }) => name === 'uTexture')
      ? baseSurface(setup.gl, artwork)
      : null;
    // A shader without this uniform cannot mix with the skin itself, so the block's blend mode is
    // passed over and 0 selects plain painting.
    this.blend = program.has('skinBlend') ? skinBlendMode(stringOr(block.blendMode)) : 0;
    const { r, g, b } = hexToUnitRgb(nonEmptyStringOr(block.tintColor, '#ffffff'));
    // White adds up to exactly 3 and any other colour to less: #ff0000 gives 1, so the fourth part
    // of u_tintColor becomes 1.
    const isTinted = r + g + b < 3;
    const opacity = finiteOr(block.opacity, 1);
    // The author's values come first, so the names below replace any of the same name.
    this.values = {
      ...authorValues(block),
      uTint: [r, g, b],
      uOpacity: opacity,
      u_opacity: opacity,
      u_tintColor: [r, g, b, isTinted ? 1 : 0],
      u_isSequence: (artwork?.frameCount ?? 0) > 0,
      skinBlend: this.blend,
      u_texelSize: artwork ? [1 / artwork.width, 1 / artwork.height] : [1, 1],
    };
  }

  draw(frame: Frame): void {
    if (!frame.face.pose) return;
    const { composite } = frame;
    this.showFrame(frame.seconds);
    // A texture cannot be sampled while it is being drawn to, so a blend that reads the skin goes
    // through retouch, which hands over the skin as a surface to read.
    if (this.blend > 0) {
      composite.retouch((skin) => this.paint(frame, skin));
    } else {
      composite.picture.use();
      this.paint(frame, null);
    }
  }

  private showFrame(seconds: number): void {
    const { artwork, base } = this;
    if (!artwork || !base) return;
    const frame = frameAt(artwork, seconds);
    // Copies only when the clip has moved on, as several pictures may fall on one clip frame.
    if (frame !== this.baseFrame) base.copyLayer(artwork.texture, frame);
    this.baseFrame = frame;
  }

  /** The skin as it was, for artwork that blends with it. */
  private paint({ composite, face, seconds }: Frame, skin: Surface | null): void {
    const { program, setup, artwork, inputs } = this;
    const { picture } = composite;
    const { gl } = setup;
    // The shader's clock starts with the first painted face and is not reset when the face is
    // lost: first seen at 12.5 seconds, the time at 14 seconds is 1.5.
    this.startSeconds ??= seconds;
    const time = seconds - this.startSeconds;
    const { width, height } = picture;
    program.use();
    program.setAll({ ...this.values, iTime: time, uTime: time });
    program.setAll({ iResolution: [width, height], uResolution: [width, height] });
    // Clip frames follow the frame's own seconds, not the shader's clock.
    program.set('u_currentFrame', artwork ? frameAt(artwork, seconds) : 0);
    inputs.forEach((input, i) => {
      program.set(`u_maskInput${i}Frame`, frameAt(input, seconds));
    });
    program.bind((name) => {
      if (name === 'skin') return skin?.texture;
      if (name === 'uTexture' && this.base) return this.base.texture;
      const input = /^u_maskInput(\d)$/.exec(name);
      if (input) return inputs[Number(input[1])]?.texture;
      const isClip = (artwork?.frameCount ?? 0) > 0;
      // A clip fits only the array sampler and a still only the flat ones. Every other pairing
      // gets null, since a texture of one kind cannot serve a sampler of the other.
      return isClip === (name === 'u_textureArray') ? artwork?.texture : null;
    });
    this.mesh.follow(this.isStill ? face.stillPoints(width, height) : face.points3D);
    gl.enable(gl.BLEND);
    // Colour is mixed by the paint's alpha, so 0.25 lays a quarter of the paint over three
    // quarters of the picture. The last two factors keep the picture's own alpha as it was.
    gl.blendFuncSeparate(gl.SRC_ALPHA, gl.ONE_MINUS_SRC_ALPHA, gl.ZERO, gl.ONE);
    this.mesh.draw();
    // Blending is global state and would otherwise leak into the draws that follow.
    gl.disable(gl.BLEND);
  }

  /**
   * Mesh and base were made here; the artwork, the inputs and the program came from outside and
   * are left alone.
   */
  dispose(): void {
    this.mesh.dispose();
    this.base?.dispose();
  }
}

/** White without artwork; a clip's frames are copied here one by one. */
function baseSurface(gl: WebGL2RenderingContext, artwork: FilterMediaItem | null): Surface | null {
  // A still needs no copy: with null here, uTexture falls through to the artwork's own texture in
  // paint.
  if (artwork?.frameCount === 0) return null;
  const surface = new Surface(gl, artwork?.width ?? 1, artwork?.height ?? 1);
  gl.clearColor(1, 1, 1, 1);
  gl.clear(gl.COLOR_BUFFER_BIT);
  return surface;
}

function authorValues({ values }: FaceMaskBlock): Record<string, UniformValue> {
  return Object.fromEntries(
    asList(values).map((value) => {
      const { symbol, default: initial } = asObject(value) as JsonObject;
      return [stringOr(symbol), Array.isArray(initial) ? initial : Number(initial)];
    }),
  );
}

/** Where each landmark finds its colour in the artwork. */
function artworkPlaces(block: FaceMaskBlock): Float32Array {
  // Measures each vertex within the bounds of the face: x at minX gives 0, and x at minX plus the
  // width gives 1.
  const flat = CANONICAL_FACE_VERTICES.map(([x, y]) => [
    (x - faceBounds.minX) / faceBounds.width,
    (y - faceBounds.minY) / faceBounds.height,
  ]);
  const base = (maskUvMode(block) === 'canonical' ? CANONICAL_FACE_UVS : flat).flat();
  // placeMaskArtwork writes its result into this array, which has to be as long as base.
  const placed = new Float32Array(base.length);
  placeMaskArtwork(base, placed, block);
  return placed;
}
