/*
 * Finds the values whose symbol the runtime binds itself at the chosen place and explains each
 * clash to the author.
 */
import { reservedShaderNames } from '../header/reservedNames';
import { attachPointForPlacement } from './placements';
import type { ShaderPlacement, ShaderValue } from './shaderDraft';

/** The names that a value can't take there. */
export function runtimeBoundNames(placement: ShaderPlacement): ReadonlySet<string> {
  // Names are reserved by attach point, so bg, camera and hair share one set.
  return reservedShaderNames(attachPointForPlacement(placement));
}

export interface ValueClash {
  readonly valueId: string;
  readonly displayName: string;
  readonly symbol: string;
  readonly message: string;
}

export function runtimeBoundValueClashes(
  values: readonly Pick<ShaderValue, 'id' | 'name' | 'symbol'>[],
  placement: ShaderPlacement,
): ValueClash[] {
  const bound = runtimeBoundNames(placement);
  // Results keep the order of the values, and two values with the same bound symbol give two
  // clashes. Nothing is renamed here.
  return values
    .filter(({ symbol }) => bound.has(symbol))
    .map(({ id, name, symbol }) => ({
      valueId: id,
      displayName: name,
      symbol,
      message: `‘${symbol}’ is a name the runtime binds itself here, so it overwrites this value every frame. Rename the value — and the name the shader reads — or move the pass to another attach point.`,
    }));
}
