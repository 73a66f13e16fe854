import type { AiToolResult } from '../../../bridge/aiRecords';
import type { ValidationResult } from '../../../shader/validate/validateFragmentShader';
import { findingText } from '../findingText';

export const findingTexts = ({ diagnostics }: ValidationResult, wanted: 'error' | 'warning') =>
  diagnostics.filter(({ severity }) => severity === wanted).map(findingText);

/** The answer to a shader that a compiler has refused; without a compiler nothing is refused. */
export function compileRefusal(check: ValidationResult, error: string): AiToolResult | undefined {
  return check.compiled && !check.ok
    ? { error, diagnostics: findingTexts(check, 'error') }
    : undefined;
}
