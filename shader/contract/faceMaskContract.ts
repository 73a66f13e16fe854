/*
 * Holds the contract of the face mask's shader program as plain data: its varyings, its uniforms
 * and what it can't use. The uniforms are written as compact tuples in uniformRows and mapped
 * once, at load, into named objects on faceMaskContract. attachPoints takes its uniform count from
 * that result, so adding a row changes the count there as well. Some names also exist in the
 * full-frame passes but mean something else here, so the two lists can't be merged by name.
 */
import { prose } from '../../base/prose';

export interface FaceMaskVarying {
  readonly name: string;
  /**
   * Includes the storage qualifier, as in "in vec2", unlike the type of a uniform.
   */
  readonly glslType: string;
  readonly meaning: string;
}

export interface FaceMaskUniform {
  readonly name: string;
  /**
   * May carry a precision: sampler2DArray has no default one in GLSL ES 3.00, so its row says
   * highp.
   */
  readonly glslType: string;
  /** "custom_only" names resolve only when a custom fragment shader declares them. */
  readonly stage: 'fragment' | 'vertex' | 'custom_only';
  /**
   * Texture unit, null for a uniform that has none recorded. Unit 0 is a real value, so test
   * against null and not for truthiness.
   */
  readonly unit: number | null;
  /**
   * Null where no explanation is recorded, as for u_uvScale and iResolution; code that shows it
   * must allow for that.
   */
  readonly meaning: string | null;
}

/** What the mask program binds: mesh space, a world apart from the full-frame passes. */
export interface FaceMaskContract {
  readonly version: string;
  readonly shaderInputLimit: number;
  /**
   * For v_screenUV the mapping ndc * 0.5 + 0.5 takes -1 to 0, 0 to 0.5 and 1 to 1.
   */
  readonly varyings: readonly FaceMaskVarying[];
  readonly uniforms: readonly FaceMaskUniform[];
  readonly notAvailable: string;
}

/**
 * The unit stands last because an optional tuple element can't come before a required one. Rows
 * without a texture leave it out.
 */
type Row = readonly [
  name: string,
  glslType: string,
  stage: FaceMaskUniform['stage'],
  meaning: string | null,
  unit?: number,
];

/**
 * The order of the rows is the order of faceMaskContract.uniforms. The three stages stand in
 * groups: fragment, then vertex, then custom_only.
 */
const uniformRows: readonly Row[] = [
  [
    'u_texture',
    'sampler2D',
    'fragment',
    "The selected mask's baked still texture. This is the primary input.",
    0,
  ],
  [
    'u_textureArray',
    'highp sampler2DArray',
    'fragment',
    prose`
      The mask's animation sequence. When no sequence is active, a placeholder 2D array is still
      bound on unit 1, so strict drivers raise no error at draw time.`,
    1,
  ],
  ['u_isSequence', 'bool', 'fragment', 'Selects u_textureArray over u_texture.'],
  [
    'u_currentFrame',
    'float',
    'fragment',
    prose`
      The layer index of the mask's sequence. Name and meaning are those of the full-frame entry,
      but it belongs to another program and is bound on another path.`,
  ],
  [
    'u_tintColor',
    'vec4',
    'fragment',
    prose`
      Tint RGB plus an alpha that selects the mode. Alpha below 0.01 means no tint: use the texture's
      colour. Alpha of 0.01 or more together with u_tintAsMask means the tint's RGB, with the
      texture's alpha as coverage.`,
  ],
  ['u_opacity', 'float', 'fragment', 'Final alpha multiplier.'],
  [
    'u_blendMode',
    'int',
    'fragment',
    '1 means premultiplied output. Any other value means straight alpha.',
  ],
  [
    'u_tintAsMask',
    'int',
    'fragment',
    "1 means that the texture's alpha is a coverage mask for the tint.",
  ],
  ['u_texelSize', 'vec2', 'fragment', 'One texel of u_texture, for the edge-softening taps.'],
  [
    'u_edgeSoftness',
    'float',
    'fragment',
    prose`
      Radius multiplier of the 9-tap edge softening. It applies only when u_tintAsMask is 1,
      u_edgeSoftness exceeds 0.001 and the mask is not a sequence.`,
  ],
  ['u_hasScreenClip', 'int', 'fragment', 'Switches the horizontal screen-space clip band on.'],
  [
    'u_screenClip',
    'vec3',
    'fragment',
    'Left edge, right edge and feather of the clip band, in v_screenUV x.',
  ],
  ['u_modelMatrix', 'mat4', 'vertex', 'From the face mesh to the world.'],
  [
    'u_projectionMatrix',
    'mat4',
    'vertex',
    prose`
      The overlay stage's real projection, unlike the synthetic full-frame entry of the same
      name.`,
  ],
  ['u_uvScale', 'float', 'vertex', null],
  ['u_uvOffset', 'vec2', 'vertex', null],
  ['u_uvRotation', 'float', 'vertex', null],
  [
    'u_faceMaskRegion',
    'int',
    'custom_only',
    prose`
      0 for the live face surface, 1 for the dynamic eye-opening fans. It is set for each draw call,
      and only when a custom fragment shader declares it.`,
  ],
  [
    'iTime',
    'float',
    'custom_only',
    prose`
      Seconds since the custom shader started. Each renderer starts this clock when it sets the
      custom shader up; it is not the clock of the full-frame passes.`,
  ],
  ['iResolution', 'vec2', 'custom_only', null],
];

/**
 * The mapping uses ?? for the unit, so u_texture keeps unit 0 where || would turn it into null. A
 * row without a unit, such as u_opacity, gets null and not undefined, as FaceMaskUniform requires.
 */
export const faceMaskContract: FaceMaskContract = {
  version: 'v3',
  shaderInputLimit: 4,
  varyings: [
    {
      name: 'v_uv',
      glslType: 'in vec2',
      meaning: prose`
        Mask UV after the vertex shader applies u_uvScale, u_uvRotation and u_uvOffset around 0.5.
        This is the primary sampling coordinate.`,
    },
    {
      name: 'v_screenUV',
      glslType: 'in vec2',
      meaning: prose`
        Clip-space position mapped to 0..1 (ndc * 0.5 + 0.5). This is screen space, which the
        screen-clip band uses.`,
    },
  ],
  uniforms: uniformRows.map(([name, glslType, stage, meaning, unit]) => ({
    name,
    glslType,
    stage,
    unit: unit ?? null,
    meaning,
  })),
  notAvailable: prose`
    No same-pass feedback, no arbitrary asset inputs, no person or hair mask, no frame history, no
    landmark arrays. If those are added later, extend a versioned Face Mask resource block - do not
    pretend chain.passes[] fields already apply here.`,
};
