/** A fault in the shader or script that the model wrote, with its line. */
export function findingText(finding: {
  readonly line?: number | null;
  readonly message: string;
}): string {
  return `line ${finding.line ?? '?'}: ${finding.message}`;
}
