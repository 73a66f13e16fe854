/*
 * Gathers the attach points, uniform catalogue, helper snippets and face-mask contract into one
 * constant, and adds the names that shaders use although they come from outside the uniform
 * binder. On load the uniforms are indexed by name. Both lookups below read that index, so they
 * answer for catalogue entries alone and not for the conventions or the name families.
 */
import { prose } from '../../base/prose';
import { type AttachPoint, type AttachPointId, attachPoints } from './attachPoints';
import { type FaceMaskContract, faceMaskContract } from './faceMaskContract';
import { type HelperSnippet, helperSnippets } from './helperSnippets';
import { uniformCatalogue } from './uniformCatalogue';
import {
  type ChainAttachPoint,
  neverEmitStatuses,
  type UniformContractEntry,
  type UniformStatus,
} from './uniformEntry';

/** A name that shaders rely on although the uniform binder does not bind it. */
export interface ContractConvention {
  readonly symbol: string;
  /**
   * Free text, unlike the closed list of types in a uniform entry, because a convention may
   * include a qualifier, as in "in vec2".
   */
  readonly glslType: string;
  readonly description: string;
}

/** Numbered names; the first goes without its number. */
export interface NameFamily {
  /**
   * %d stands for the number: 1 gives inputImageTexture1, while 0 is written as the alias, without
   * a number.
   */
  readonly pattern: string;
  readonly zeroIndexAlias: string;
  readonly glslType: string;
  readonly attachPoints: readonly ChainAttachPoint[];
  /**
   * Says in words how far the numbers may go, since no fixed maximum is stored.
   */
  readonly bound: string;
  readonly meaning: string;
}

/** What the filter runtime binds into custom shaders, and where. */
export interface ShaderContract {
  readonly contractVersion: string;
  readonly source: { readonly catalogue: string };
  readonly neverEmitStatuses: readonly UniformStatus[];
  readonly attachPoints: Readonly<Record<AttachPointId, AttachPoint>>;
  readonly uniforms: readonly UniformContractEntry[];
  readonly helpers: readonly HelperSnippet[];
  readonly faceMask: FaceMaskContract;
  /**
   * The keys are names for the roles; the name to write in a shader is the symbol inside, such as
   * inputImageTexture under scene_input.
   */
  readonly conventions: Readonly<
    Record<'scene_input' | 'varying' | 'mirror_input_x', ContractConvention>
  >;
  readonly nameFamilies: readonly NameFamily[];
}

/**
 * The uniforms keep the catalogue's order here, so reordering the catalogue reorders what readers
 * of this list see.
 */
export const shaderContract: ShaderContract = {
  contractVersion: '1.0',
  source: { catalogue: 'tools/shader-contract/catalogue.yaml' },
  neverEmitStatuses,
  attachPoints,
  uniforms: uniformCatalogue,
  helpers: helperSnippets,
  faceMask: faceMaskContract,
  conventions: {
    scene_input: {
      symbol: 'inputImageTexture',
      glslType: 'sampler2D',
      description: prose`
        The pass's input picture. The runtime binds it from the pass's input framebuffer, not through
        the uniform binder. At pre-3D it is the output of the previous stage, which for the first
        pass is the camera picture; at post-3D it is the full AR composite.`,
    },
    varying: {
      symbol: 'textureCoordinate',
      glslType: 'in vec2',
      description: prose`
        The pass's own texture coordinate, 0..1 across the pass output. It is an input varying, not a
        uniform. Its orientation follows the runtime's per-pass rotation table, so a shader need not
        turn the picture itself.`,
    },
    mirror_input_x: {
      symbol: 'mirrorInputX',
      glslType: 'int',
      description: prose`
        Not a built-in binding but an ordinary int uniform, declared among the pass's manifest
        uniforms. The runtime forces it to 1 on Android. It is the way for a shader to learn that the
        camera feed is mirrored.`,
    },
  },
  nameFamilies: [
    {
      pattern: 'inputImageTexture%d',
      zeroIndexAlias: 'inputImageTexture',
      glslType: 'sampler2D',
      attachPoints: ['pre_3d', 'post_3d'],
      bound: prose`
        The number is the texture unit of the input framebuffer. Unit 0 is named inputImageTexture,
        without a number; from unit 1 on the name carries it, as in inputImageTexture1. The runtime
        sets no upper bound. GL ES 3.0 guarantees 16 texture units, 0 to 15, and the built-in
        samplers hold 12 to 15 of them, so a higher number is not safe on every phone.`,
      meaning: prose`
        The input framebuffers of a pass, one name for each texture unit. Most passes have one, the
        picture that the previous stage left; further ones appear when a pass reads several
        framebuffers at once.`,
    },
  ],
};

/**
 * Built once, when the module loads. A map has no inherited keys, so a name like "constructor"
 * finds nothing. Of two entries with one name the later would win, which is why names must be
 * distinct.
 */
const uniformsByName = new Map(shaderContract.uniforms.map((entry) => [entry.name, entry]));

/**
 * The name must match exactly, capitals included: U_hasFace finds nothing although u_hasFace
 * exists.
 */
export function findContractUniform(name: string): UniformContractEntry | undefined {
  return uniformsByName.get(name);
}

/** Whether a shader at this attach point can declare the name and rely on it. */
export function isEmittableAt(name: string, attachPoint: AttachPointId): boolean {
  // An unknown name ends here too, because the optional chain gives undefined. The comparison uses
  // some, as includes on a list of the two chain points would not accept the wider attach point
  // type. For face_mask or feedback the result is therefore false for each entry.
  const entry = findContractUniform(name);
  if (!entry?.attachPoints.some((id) => id === attachPoint)) return false;
  // Stale and divergent names pass: they carry a value, but one that the shader must handle with
  // care. u_faceCenter at pre_3d is such a case and gives true.
  return !neverEmitStatuses.includes(entry.status);
}
