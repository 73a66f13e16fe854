/** Adds what shader files may leave out: the language's version and the output. */
export function completeFragment(source: string): string {
  const output = 'out vec4 fragColor;';
  let complete = source;
  if (!source.includes('out vec4 fragColor')) {
    const withOutput = source.replace(/^[^\n/]*\bprecision\b[^;\n]*;/m, `$&\n${output}`);
    const version = /^\s*#version[^\n]*\n/.exec(source)?.[0] ?? '';
    complete =
      withOutput === source
        ? `${version}precision highp float;\n${output}\n${source.slice(version.length)}`
        : withOutput;
  }
  return complete.includes('#version') ? complete.trimStart() : `#version 300 es\n${complete}`;
}
