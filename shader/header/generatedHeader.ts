/*
 * Describes the result of header generation: the text, the symbols it offers, those it leaves out
 * and the problems met. An omission explains an absent symbol and is normal; a problem reports
 * something wrong with the request or the text.
 */
import type { HeaderAttachPoint } from './headerRequest';

export interface HeaderSymbol {
  readonly symbol: string;
  readonly glslType: string;
  readonly kind: 'output' | 'function' | 'macro' | 'uniform' | 'value' | 'helper';
  /** The runtime bindings that the symbol reads. */
  readonly backedBy: readonly string[];
}

/**
 * The closing comment of a header counts the first two, which depend on the request and the attach
 * point.
 */
export type OmissionReason =
  'not-requested' | 'not-at-this-attach-point' | 'never-emit' | 'not-in-contract';

export interface HeaderOmission {
  readonly symbol: string;
  readonly reason: OmissionReason;
  readonly detail: string;
}

export type HeaderProblemCode =
  | 'input.type.not-at-attach-point'
  | 'input.sampler.wrong-type'
  | 'input.sampler.name'
  | 'pass.sequence.multiple'
  | 'pass.sequence.no-frame-uniform'
  | 'value.symbol.empty'
  | 'value.symbol.invalid'
  | 'value.symbol.duplicate'
  | 'value.symbol.reserved'
  | 'value.kind.texture'
  | 'face_mask.shader_inputs.limit'
  | 'precheck.adreno_const_array_double_indirection'
  | 'header.normalize_fragment_shift';

export interface HeaderProblem {
  readonly severity: 'error' | 'warning';
  /**
   * Identifies the kind of problem independently of the wording in `message`.
   */
  readonly code: HeaderProblemCode;
  readonly message: string;
}

export interface GeneratedHeader {
  readonly attachPoint: HeaderAttachPoint;
  readonly source: string;
  /**
   * One less than the parts got by splitting `source` at line feeds, as it ends with one.
   */
  readonly lineCount: number;
  readonly symbols: readonly HeaderSymbol[];
  readonly omitted: readonly HeaderOmission[];
  readonly problems: readonly HeaderProblem[];
  /** Preprocessor names, which the author can't reuse for locals. */
  readonly macros: readonly string[];
}
