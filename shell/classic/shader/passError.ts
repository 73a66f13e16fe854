/*
 * Validates a pass's shader together with the header request made for it from the manifest, and
 * words the first diagnostic of severity error for display.
 */
import { stringOr } from '../../../base/json';
import type { ChainPass, FilterManifest } from '../../../document/filterManifest';
import { passHeaderRequest } from '../../../document/package/generatedHeaders';
import { validateAsShipped } from '../../../shader/validate/validateAsShipped';

/** The first of the errors that keep the pass's shader from running. */
export function findPassError(manifest: FilterManifest, pass: ChainPass): string | undefined {
  const source = stringOr(pass.shader);
  const { diagnostics } = validateAsShipped(source, passHeaderRequest(manifest, pass, source));
  const error = diagnostics.find(({ severity }) => severity === 'error');
  return error && (error.line === null ? error.message : `Line ${error.line}: ${error.message}`);
}
