import type { AiToolResult } from '../../../bridge/aiRecords';
import type { HeaderRequest } from '../../../shader/header/headerRequest';
import { shaderAsShipped } from '../../../shader/header/splice';
import {
  type ValidationResult,
  validateFragmentShader,
} from '../../../shader/validate/validateFragmentShader';
import { findingText } from '../findingText';

/** Compiles what the package would ship; findings count the lines of the text as the model wrote it. */
export function checkAsShipped(source: string, request: HeaderRequest): ValidationResult {
  const shipped = shaderAsShipped(source, request);
  return validateFragmentShader(shipped.source, {
    authorSource: shipped.authorSource,
    headerLineCount: shipped.lineOffset,
    lineMap: shipped.lineMap,
  });
}

export const findingTexts = ({ diagnostics }: ValidationResult, wanted: 'error' | 'warning') =>
  diagnostics.filter(({ severity }) => severity === wanted).map(findingText);

/** The answer to a shader that a compiler has refused; without a compiler nothing is refused. */
export function compileRefusal(check: ValidationResult, error: string): AiToolResult | undefined {
  return check.compiled && !check.ok
    ? { error, diagnostics: findingTexts(check, 'error') }
    : undefined;
}
