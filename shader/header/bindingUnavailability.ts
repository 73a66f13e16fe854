/*
 * Explains why one runtime binding can't be declared at one attach point, as a record for the
 * header's list of omissions. The checks run from general to particular, and the last reason is
 * simply what remains after the others.
 */
import type { AttachPointId } from '../contract/attachPoints';
import { findContractUniform, isEmittableAt } from '../contract/shaderContract';
import { neverEmitStatuses } from '../contract/uniformEntry';
import type { HeaderOmission } from './generatedHeader';

/** Why a header can't declare a runtime binding here, or nothing when it can. */
export function bindingUnavailability(
  symbol: string,
  attachPoint: AttachPointId,
): HeaderOmission | undefined {
  if (isEmittableAt(symbol, attachPoint)) return undefined;
  const entry = findContractUniform(symbol);
  if (!entry) {
    return {
      symbol,
      reason: 'not-in-contract',
      detail: `${symbol} is not in the catalogue at all.`,
    };
  }
  // Tested before the places, so such a binding gets this reason at every attach point where it
  // isn't emittable.
  if (neverEmitStatuses.includes(entry.status)) {
    const instead = entry.replacement ? ` Use instead: ${entry.replacement}` : '';
    return {
      symbol,
      reason: 'never-emit',
      detail: `${symbol} is ${entry.status}. ${entry.summary}${instead}`,
    };
  }
  const places = entry.attachPoints.join(', ') || 'nowhere';
  return {
    symbol,
    reason: 'not-at-this-attach-point',
    detail: `${symbol} is bound at ${places}, not at ${attachPoint}. A shader that declares it here compiles, links and reads zero.`,
  };
}
