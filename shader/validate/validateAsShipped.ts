import { completeFragment } from '../header/completeFragment';
import type { HeaderRequest } from '../header/headerRequest';
import { shaderAsShipped } from '../header/splice';
import { type ValidationResult, validateFragmentShader } from './validateFragmentShader';

/** Compiles what the engine makes of the shader in a package, in terms of the author's own text. */
export function validateAsShipped(authorSource: string, request: HeaderRequest): ValidationResult {
  const shipped = shaderAsShipped(authorSource, request);
  const completed = completeFragment(shipped.source, request.attachPoint);
  return validateFragmentShader(completed.source, {
    headerLineCount: shipped.lineOffset,
    lineMap(line) {
      const own = completed.lineMap(line);
      return own === undefined ? undefined : shipped.lineMap(own);
    },
  });
}
