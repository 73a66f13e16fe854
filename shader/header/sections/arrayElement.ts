import { findContractUniform } from '../../contract/shaderContract';

/** Element `i` of a bound array. Drivers don't check an index, so it is clamped. */
export function arrayElement(array: string): string {
  const last = (findContractUniform(array)?.array?.maxCount ?? 478) - 1;
  return `${array}[clamp(i, 0, ${last})]`;
}
