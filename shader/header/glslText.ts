/** Comments become blanks of the same length, so every offset, line and column stays. */
export function blankGlslComments(source: string): string {
  return source.replace(/\/\/[^\n]*|\/\*[\s\S]*?(?:\*\/|$)/g, blanked);
}

/** Every character but the line feeds becomes a space. */
export function blanked(text: string): string {
  // Checks run this over every comment of a header, nearly all of one line.
  return text.includes('\n') ? text.replace(/[^\n]/g, ' ') : ' '.repeat(text.length);
}

export function glslIdentifiers(source: string): Set<string> {
  return new Set(blankGlslComments(source).match(/[A-Za-z_][A-Za-z0-9_]*/g));
}

/** Letters, digits and underscores; the language keeps some beginnings for itself. */
export function isGlslIdentifier(name: string): boolean {
  return /^(?!.*__|gl_|GL_|webgl_|_webgl_)[A-Za-z_][A-Za-z0-9_]*$/.test(name);
}

export interface UniformStatement {
  readonly start: number;
  readonly end: number;
  readonly type: string;
  /** Where the list of declared names starts. */
  readonly namesStart: number;
  /** The list as written, comments blanked: "a, b[4]". */
  readonly names: string;
}

/** The `uniform` statements of a source, blocks aside. */
export function uniformStatements(source: string): UniformStatement[] {
  const pattern = /\buniform\s+(?:(?:lowp|mediump|highp)\s+)?(\w+)\s+([^;{}()]*);/g;
  return [...blankGlslComments(source).matchAll(pattern)].map((match) => {
    const [text, type = '', names = ''] = match;
    const end = match.index + text.length;
    return { start: match.index, end, type, namesStart: end - 1 - names.length, names };
  });
}

/** "weights [4]" declares `weights` with the type `float[4]`. */
export function declaredUniform(type: string, declarator: string): { name: string; type: string } {
  const [name = '', length = ''] = declarator.replace(/\s+/g, '').split(/(?=\[)/);
  return { name, type: type + length };
}

export type SamplerType = 'sampler2D' | 'sampler2DArray' | 'samplerCube';

const samplerTypes: readonly string[] = ['sampler2D', 'sampler2DArray', 'samplerCube'];

/** The sampler type with which a source itself declares a uniform, if it does. */
export function declaredSampler(source: string, uniformName: string): SamplerType | undefined {
  return uniformStatements(source).find(
    ({ type, names }) =>
      samplerTypes.includes(type) &&
      names.split(',').some((name) => declaredUniform(type, name).name === uniformName),
  )?.type as SamplerType | undefined;
}
