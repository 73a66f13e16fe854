import type { HeaderAttachPoint } from './headerRequest';

export interface CompletedFragment {
  readonly source: string;
  /** From a line of `source` to the one given; nothing for lines that were added. */
  readonly lineMap: (line: number) => number | undefined;
}

const output = 'out vec4 fragColor;';
const newestVersion = '#version 300 es\n';

/** Masks without a version line are written in the older language. */
const olderDialect = `precision highp float;
#define varying in
#define texture2D texture
#define gl_FragColor fragColor
${output}
`;

/** Adds what a shader may leave out, as the engine does: the language's version and the output. */
export function completeFragment(
  source: string,
  attachPoint: HeaderAttachPoint = 'pre_3d',
): CompletedFragment {
  const version = /^\s*#version[^\n]*\n/.exec(source)?.[0] ?? '';
  const body = source.slice(version.length);
  // A version line further down can't be helped, and another one would only hide it.
  const hasVersion = source.includes('#version');
  const head = hasVersion ? version.trimStart() : newestVersion;
  if (attachPoint === 'face_mask') {
    return join(version, hasVersion ? head : head + olderDialect, body);
  }
  if (source.includes('out vec4 fragColor')) return join(version, head, body);
  // On the same line, so that the lines below keep their numbers.
  const withOutput = body.replace(/^[^\n/]*\bprecision\b[^;\n]*;/m, `$& ${output}`);
  return withOutput === body
    ? join(version, `${head}precision highp float;\n${output}\n`, body)
    : join(version, head, withOutput);
}

const countLines = (text: string) => text.split('\n').length - 1;

/** The body under its new beginning; its own version line is the first one there. */
function join(version: string, beginning: string, body: string): CompletedFragment {
  const added = countLines(beginning);
  const before = countLines(version);
  return {
    source: beginning + body,
    lineMap(line) {
      if (line > added) return line - added + before;
      return line === 1 && before > 0 ? before : undefined;
    },
  };
}
