/** A fault in the model's own code, where the model can find it. */
export function findingText(finding: {
  readonly line?: number | null;
  readonly message: string;
}): string {
  return `line ${finding.line ?? '?'}: ${finding.message}`;
}
