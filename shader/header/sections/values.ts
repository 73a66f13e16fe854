/*
 * Declares a uniform for each value the author defined on the layer. Every value goes through
 * refuse() first, which compares its symbol with the names accepted so far, the reserved names and
 * what the header has declared already. A refusal becomes a problem entry and the loop goes on, so
 * one bad name doesn't cost the others their declaration.
 */
import { onOneLine } from '../../../base/onOneLine';
import { findContractUniform } from '../../contract/shaderContract';
import { headerSymbolFromName } from '../../contract/symbolFromName';
import type { HeaderProblemCode } from '../generatedHeader';
import { isGlslIdentifier } from '../glslText';
import type { HeaderBuilder } from '../headerBuilder';
import type { HeaderRequest, HeaderValueKind } from '../headerRequest';
import { reservedShaderNames } from '../reservedNames';

const glslTypes: Readonly<Record<HeaderValueKind, string>> = {
  num: 'float',
  col: 'vec3',
  int: 'int',
  bool: 'bool',
  vec: 'vec2',
  vec3: 'vec3',
  vec4: 'vec4',
  tex: 'sampler2D',
};

/** The author's own values. One whose name can't be declared is reported and left out. */
export function writeValues(header: HeaderBuilder, request: HeaderRequest): void {
  const values = request.values ?? [];
  if (values.length === 0) return;
  header.section('Your values');
  header.comment('Declared on the layer. Your app can set them too.');
  const taken = new Set<string>();
  for (const { name, kind, ...value } of values) {
    // Only a missing symbol is derived from the name. An empty string given as symbol stays empty,
    // and refuse() reports it.
    const symbol = value.symbol ?? headerSymbolFromName(name);
    // An image slot can be a value and an input at once; the input has declared its sampler.
    const isInput =
      kind === 'tex' && request.inputs?.some(({ uniformName }) => uniformName === symbol) === true;
    const refusal = refuse(header, name, symbol, taken, isInput);
    if (refusal) {
      header.problem('error', ...refusal);
      continue;
    }
    // Filled only after acceptance, so a refused value doesn't block its symbol for a later one.
    taken.add(symbol);
    // The own-key check matters for a kind outside the table: one that matches an inherited member
    // such as toString would otherwise yield a function. Unknown kinds become float.
    const glslType = Object.hasOwn(glslTypes, kind) ? glslTypes[kind] : 'float';
    header.uniform(glslType, symbol, `"${onOneLine(name)}"`);
    header.emit({ symbol, glslType, kind: 'value', backedBy: [] });
    // A warning only: the sampler has been declared by now. An image slot that is also a connected
    // input gets none.
    if (kind === 'tex' && !isInput) {
      header.problem(
        'warning',
        'value.kind.texture',
        `"${name}" is an image slot. Author textures come in through inputs[], not uniforms[] — the manifest has no sampler value type, so this declaration will never be bound.`,
      );
    }
  }
}

/**
 * Returns the arguments for header.problem, or undefined if the symbol can be used. The first
 * matching rule wins, so an empty symbol is reported as such and not as an invalid identifier.
 */
function refuse(
  header: HeaderBuilder,
  name: string,
  symbol: string,
  taken: ReadonlySet<string>,
  isInput: boolean,
): readonly [HeaderProblemCode, string] | undefined {
  if (!symbol) return ['value.symbol.empty', `Value "${name}" has no name.`];
  if (!isGlslIdentifier(symbol)) {
    return [
      'value.symbol.invalid',
      `Value "${name}" becomes the GLSL symbol "${symbol}", which is not a valid identifier. Rename it.`,
    ];
  }
  if (taken.has(symbol)) {
    return [
      'value.symbol.duplicate',
      `Two values on this pass both become "${symbol}". The second one wins and the first silently stops working.`,
    ];
  }
  const { attachPoint } = header;
  // Being an input excuses a symbol only from the check for earlier declarations. A reserved name
  // is refused even if an input uses it.
  if (reservedShaderNames(attachPoint).has(symbol) || (header.typeOf(symbol) && !isInput)) {
    return [
      'value.symbol.reserved',
      `Value "${name}" becomes "${symbol}", which the runtime already binds at ${attachPoint}. ${whyReserved(header, symbol)}`,
    ];
  }
  return undefined;
}

function whyReserved({ attachPoint }: HeaderBuilder, symbol: string): string {
  if (symbol === 'strength' && attachPoint === 'pre_3d') {
    return 'The binder writes strength = 1.0f unconditionally near the top of the pre-3D loop, and the manifest-uniform loop that would write your value runs afterwards but only when the value is dirty — clearing the flag as it goes. Your value would apply for exactly one frame after each change and read 1.0 on every other. Rename it.';
  }
  // Reserved names needn't be contract uniforms; for those without an entry only the advice to
  // rename is left.
  const entry = findContractUniform(symbol);
  return entry
    ? `It is bound as a ${entry.glslType} built-in (${entry.status}). Rename it.`
    : 'Rename it.';
}
