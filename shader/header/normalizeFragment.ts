/**
 * The runtime completes a fragment source that lacks a version line or an output, which shifts the
 * lines that later errors name. Says what it would add, or nothing.
 */
export function normalizeFragmentCheck(source: string): string | undefined {
  const missing: string[] = [];
  if (!source.includes('#version')) {
    missing.push('"#version" (the SDK prepends "#version 300 es")');
  }
  if (!source.includes('out vec4 fragColor')) {
    missing.push(
      /\bprecision\b/.test(source)
        ? '"out vec4 fragColor" (the SDK inserts it after the precision line, mid-file, shifting everything below)'
        : '"out vec4 fragColor" (the SDK prepends a precision line and it)',
    );
  }
  if (missing.length === 0) return undefined;
  return `NormalizeFragment would rewrite this source: it is missing ${missing.join(' and ')}.`;
}
