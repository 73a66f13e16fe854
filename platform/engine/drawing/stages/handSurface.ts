/*
 * Lays artwork or a plain tint over the tracked hand. openHandSurface loads what the manifest
 * names and makes a single HandSurface. On each frame with a hand, that stage smooths the points,
 * fits the mesh to them and lets the shader mix the paint with the picture beneath. The smoothed
 * points carry over to the next frame and are dropped once the hand is lost.
 */
import { hexToUnitRgb } from '../../../../base/colour';
import {
  asObject,
  clampFinite,
  finiteOr,
  type JsonObject,
  nonEmptyStringOr,
  stringOr,
} from '../../../../base/json';
import type { FilterSetup } from '../filterSetup';
import type { Frame, Stage } from '../frame';
import type { Program } from '../gl/program';
import { type FilterMediaItem, frameAt } from '../media/filterMedia';
import { FaceMesh } from '../sight/faceMesh';
import { handArtworkPlaces, handCorners, handTriangles } from '../sight/handMesh';

/** Artwork or a tint over the tracked hand. */
export async function openHandSurface(setup: FilterSetup): Promise<Stage[]> {
  const metadata = asObject(setup.files.contents.manifest.metadata);
  const { handSurface, handUVRequired, handSurfaceRequired } = metadata;
  const block = asObject(handSurface);
  const names = { handSurface, handUVRequired, handSurfaceRequired };
  // The first of the three with a truthy value gives the pointer its name. A flag alone is enough
  // to open the surface; the block is then empty and the defaults apply.
  const [name] = Object.entries(names).find(([, value]) => value) ?? [];
  if (!name || block.enabled === false) return [];
  const pointer = `/metadata/${name}`;
  try {
    const file = stringOr(block.textureFile);
    const artwork = file ? await setup.files.media(file, 'straight') : null;
    const program = await setup.program(pointer, fragmentShader, vertexShader);
    setup.report({ pointer, reason: 'where its artwork lies on the hand is a guess' });
    return [new HandSurface(setup, block, program, artwork)];
  } catch (error) {
    setup.reportFailure(pointer, error);
    return [];
  }
}

/**
 * Passes on two coordinates: at is the place in the artwork and seen the place on the picture.
 */
const vertexShader = `#version 300 es
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 artwork;
out vec2 at;
out vec2 seen;

void main() {
  at = artwork;
  seen = place;
  gl_Position = vec4(place * 2.0 - 1.0, 0.0, 1.0);
}
`;

/**
 * Mixes with the picture in the shader itself, so no blending is switched on. Without a still or a
 * clip the paint is white and the tint alone shows. With a threshold of 0.45 and a feather of
 * 0.28, clipping fades the paint in as the person cutout rises from 0.17 to 0.73.
 */
const fragmentShader = `#version 300 es
precision highp float;
precision highp sampler2DArray;
uniform sampler2D picture;
uniform sampler2D still;
uniform sampler2DArray clip;
uniform sampler2D person;
uniform bool hasStill;
uniform bool hasClip;
uniform bool isClipped;
uniform bool isStencil;
uniform bool isFlipped;
uniform float frame;
uniform float opacity;
uniform float threshold;
uniform float feather;
uniform int blend;
uniform vec3 tint;
in vec2 at;
in vec2 seen;
out vec4 colour;

void main() {
  vec2 place = isFlipped ? vec2(at.x, 1.0 - at.y) : at;
  vec4 paint = hasClip ? texture(clip, vec3(place, frame)) : hasStill ? texture(still, place) : vec4(1.0);
  paint.rgb = isStencil ? tint : paint.rgb * tint;
  vec4 scene = texture(picture, seen);
  float light = dot(scene.rgb, vec3(0.299, 0.587, 0.114));
  vec3 blended = blend == 1 ? scene.rgb * paint.rgb : blend == 2 ? paint.rgb * (0.4 + light) : paint.rgb;
  float amount = paint.a * opacity;
  if (isClipped) {
    amount *= smoothstep(threshold - feather, threshold + feather, texture(person, seen).r);
  }
  colour = vec4(mix(scene.rgb, min(blended, 1.0), amount), scene.a);
}
`;

/**
 * The position in this list is the number that the shader compares, so the order must match it. An
 * unknown name gives -1, which is raised to 0, the normal mode.
 */
const blends = ['normal', 'multiply', 'material'];

class HandSurface implements Stage {
  private readonly mesh: FaceMesh;
  private readonly values;
  private points: Float32Array<ArrayBuffer> | null = null;

  constructor(
    setup: FilterSetup,
    private readonly block: JsonObject,
    private readonly program: Program,
    private readonly artwork: FilterMediaItem | null,
  ) {
    const parts = { triangles: handTriangles, uvs: handArtworkPlaces, isDoubleSided: true };
    this.mesh = new FaceMesh(setup.gl, parts);
    const { r, g, b } = hexToUnitRgb(nonEmptyStringOr(block.tintColor, '#ffffff'));
    const isClip = (artwork?.frameCount ?? 0) > 0;
    this.values = {
      tint: [r, g, b],
      hasStill: artwork !== null && !isClip,
      hasClip: isClip,
      isStencil: block.tintAsMask === true,
      isFlipped: block.flipUvY === true,
      opacity: finiteOr(block.opacity, 1),
      threshold: finiteOr(block.clipThreshold, 0.45),
      feather: finiteOr(block.clipFeather, 0.28),
      blend: Math.max(0, blends.indexOf(stringOr(block.blendMode))),
    };
  }

  draw({ composite, cutouts: { person }, hand, seconds }: Frame): void {
    // Forgetting the points keeps a hand that turns up elsewhere from gliding in from its old
    // place.
    if (!hand.isTracked) {
      this.points = null;
      return;
    }
    const { artwork, block, mesh, program, values } = this;
    // The share of the old position that stays, 0 on the first tracked frame. The cap of 0.85
    // makes sure the mesh still moves towards the hand.
    const kept = this.points ? clampFinite(finiteOr(block.smoothing, 0.32), 0, 0.85) : 0;
    // While map runs, this.points is still the last frame's. With 0.32 kept, an old 0.5 and a new
    // 0.6 give 0.568.
    this.points = hand.points.map((value, at) => value + ((this.points?.[at] ?? 0) - value) * kept);
    const { width, height } = composite.picture;
    mesh.follow(handCorners(this.points, width / height, finiteOr(block.scale, 1.06)));
    composite.retouch(({ texture }) => {
      program.use();
      program.setAll(values);
      // Without a person cutout the clipping is switched off, so the artwork shows whole.
      program.set('isClipped', block.clipToSegmentation === true && person !== null);
      program.set('frame', artwork ? frameAt(artwork, seconds) : 0);
      program.bind((name) => {
        if (name === 'picture') return texture;
        if (name === 'person') return person;
        // Gives the clip only to the array sampler and a still only to the flat one; the sampler
        // left over gets null.
        return (name === 'clip') === values.hasClip ? artwork?.texture : null;
      });
      mesh.draw();
    });
  }

  /**
   * Only the mesh was made here; artwork and program belong to the setup.
   */
  dispose(): void {
    this.mesh.dispose();
  }
}
