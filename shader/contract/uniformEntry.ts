import { firstSentence } from './firstSentence';

export type ChainAttachPoint = 'pre_3d' | 'post_3d';

/** How far a bound name can be relied on. */
export type UniformStatus = 'stable' | 'divergent' | 'stale' | 'unmapped' | 'dead' | 'degenerate';

/** A shader that declares such a name compiles, links and reads nothing useful. */
export const neverEmitStatuses: readonly UniformStatus[] = ['dead', 'degenerate', 'unmapped'];

export interface UniformArraySpec {
  readonly maxCount: number;
  readonly declareAs: string;
  /** The entry that says how many elements are valid. */
  readonly countUniform: string | null;
  readonly layout: string;
}

/** One name that the runtime binds, or only declares, for full-frame passes. */
export interface UniformContractEntry {
  readonly name: string;
  readonly authorSymbol: string;
  readonly glslType: 'float' | 'int' | 'vec2' | 'vec3' | 'mat4' | 'sampler2D';
  readonly binderType: string;
  readonly attachPoints: readonly ChainAttachPoint[];
  readonly status: UniformStatus;
  readonly advertise: boolean;
  /** Must read non-zero before this value means anything. */
  readonly gateUniform: string | null;
  readonly requires: string;
  readonly gate: string;
  readonly firstFrame: string | 0;
  readonly coordinateSystem: string;
  readonly uvOrigin: string;
  readonly meaning: string;
  readonly summary: string;
  readonly platforms: readonly ('ios' | 'android' | 'wasm')[];
  readonly minContract: string;
  readonly performance: string;
  readonly array: UniformArraySpec | null;
  readonly textureUnit: number | null;
  readonly meaningByAttachPoint: Readonly<Record<ChainAttachPoint, string>> | null;
  readonly replacement: string | null;
  readonly generatedCodeRule: string | null;
}

/** What the catalogue states for an entry; the other members follow from it. */
export interface UniformFacts
  extends Pick<
      UniformContractEntry,
      'name' | 'glslType' | 'requires' | 'gate' | 'firstFrame' | 'meaning'
    >,
    Partial<
      Pick<
        UniformContractEntry,
        | 'attachPoints'
        | 'status'
        | 'gateUniform'
        | 'coordinateSystem'
        | 'uvOrigin'
        | 'performance'
        | 'array'
        | 'textureUnit'
        | 'meaningByAttachPoint'
        | 'replacement'
        | 'generatedCodeRule'
      >
    > {
  /** A second name for another entry: valid, but not offered. */
  readonly alias?: boolean;
}

export function completeEntry(facts: UniformFacts): UniformContractEntry {
  const { name, glslType, meaning, status = 'stable', array = null } = facts;
  const dead = status === 'dead';
  return {
    name,
    authorSymbol: name,
    glslType,
    binderType: glslType === 'sampler2D' ? 'int' : array ? `${glslType}[]` : glslType,
    attachPoints: facts.attachPoints ?? ['pre_3d', 'post_3d'],
    status,
    advertise: !facts.alias && !neverEmitStatuses.includes(status),
    gateUniform: facts.gateUniform ?? null,
    requires: facts.requires,
    gate: facts.gate,
    firstFrame: facts.firstFrame,
    coordinateSystem: facts.coordinateSystem ?? 'n/a',
    uvOrigin: facts.uvOrigin ?? 'n/a',
    meaning,
    summary: firstSentence(meaning),
    platforms: dead ? [] : ['ios', 'android', 'wasm'],
    minContract: dead ? 'never' : '1.0',
    performance: facts.performance ?? 'Free.',
    array,
    textureUnit: facts.textureUnit ?? null,
    meaningByAttachPoint: facts.meaningByAttachPoint ?? null,
    replacement: facts.replacement ?? null,
    generatedCodeRule: facts.generatedCodeRule ?? null,
  };
}
