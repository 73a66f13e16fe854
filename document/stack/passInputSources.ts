import { asList, asObject } from '../../base/json';
import type { ChainPass, PassInputType } from '../filterManifest';

/** What a pass reads through its inputs of the given types. */
export function passInputSources(
  pass: ChainPass,
  types: readonly PassInputType[] = ['asset', 'sequence'],
): string[] {
  return asList(pass.inputs)
    .map(asObject)
    .filter(({ type }) => types.includes(type as PassInputType))
    .map(({ source }) => source)
    .filter((source) => typeof source === 'string');
}
