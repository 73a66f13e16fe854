import { findContractUniform } from '../contract/shaderContract';
import { commentLines } from './commentText';
import type {
  GeneratedHeader,
  HeaderOmission,
  HeaderProblem,
  HeaderSymbol,
  OmissionReason,
} from './generatedHeader';
import type { HeaderAttachPoint } from './headerRequest';

/** Collects the lines of one header together with what they declare and leave out. */
export class HeaderBuilder {
  readonly #lines: string[] = [];
  readonly #symbols: HeaderSymbol[] = [];
  readonly #omitted: HeaderOmission[] = [];
  readonly #problems: HeaderProblem[] = [];
  readonly #macros: string[] = [];
  readonly #types = new Map<string, string>();

  constructor(readonly attachPoint: HeaderAttachPoint) {}

  get omitted(): readonly HeaderOmission[] {
    return this.#omitted;
  }

  get source(): string {
    return `${this.#lines.join('\n')}\n`;
  }

  line(...lines: readonly string[]): void {
    this.#lines.push(...lines);
  }

  comment(text: string): void {
    this.line(...commentLines(text));
  }

  section(title: string): void {
    this.line('', `// ── ${title} ${'─'.repeat(Math.max(3, 76 - title.length - 6))}`);
  }

  /** Declares a uniform, once: several inputs may share a sampler. */
  uniform(type: string, name: string, remark = ''): void {
    this.#declare(name, type, `uniform ${type} ${name};${remark && `  // ${remark}`}`);
  }

  /** Declares runtime bindings as the catalogue types them. */
  bind(...names: readonly string[]): void {
    for (const name of names) {
      const { array, glslType } = findContractUniform(name)!;
      this.#declare(name, glslType, array?.declareAs ?? `uniform ${glslType} ${name};`);
    }
  }

  #declare(name: string, glslType: string, declaration: string): void {
    if (this.typeOf(name)) return;
    this.#types.set(name, glslType);
    this.line(declaration);
  }

  macro(name: string, glslType: string, target: string): void {
    this.line(`#define ${name} ${target}`);
    this.emit({ symbol: name, glslType, kind: 'macro', backedBy: [target] });
  }

  /** A function of one expression, such as `bool hasFace()`. */
  accessor(signature: string, expression: string, ...backedBy: readonly string[]): void {
    this.function(signature, [`return ${expression};`], backedBy);
  }

  /** A function that answers for each index of a list and has one answer for all others. */
  indexed(
    signature: string,
    answers: readonly (readonly [index: number, expression: string])[],
    otherwise: string,
    backedBy: readonly string[] = [],
  ): void {
    const cases = answers.map(([index, expression]) => `if (i == ${index}) return ${expression};`);
    this.function(signature, [...cases, `return ${otherwise};`], backedBy);
  }

  function(signature: string, body: readonly string[], backedBy: readonly string[]): void {
    if (body.length === 1) this.line(`${signature} { ${body[0]} }`);
    else this.line(`${signature} {`, ...body.map((line) => `  ${line}`), '}');
    const [glslType = '', symbol = ''] = signature.split(/[ (]/);
    this.emit({ symbol, glslType, kind: 'function', backedBy });
  }

  emit(symbol: HeaderSymbol): void {
    this.#symbols.push(symbol);
    this.#types.set(symbol.symbol, symbol.glslType);
    if (symbol.kind === 'macro') this.#macros.push(symbol.symbol);
  }

  /** `out_colour` is an output to authors, yet a macro to the compiler. */
  outputMacro(name: string, glslType: string, target: string): void {
    this.line(`#define ${name} ${target}`);
    this.emit({ symbol: name, glslType, kind: 'output', backedBy: [] });
    this.#macros.push(name);
  }

  omit(symbol: string, reason: OmissionReason, detail: string): void {
    this.#omitted.push({ symbol, reason, detail });
  }

  problem(severity: HeaderProblem['severity'], code: HeaderProblem['code'], message: string): void {
    this.#problems.push({ severity, code, message });
  }

  /** The GLSL type of what the header has declared under this name so far. */
  typeOf(name: string): string | undefined {
    return this.#types.get(name);
  }

  finish(): GeneratedHeader {
    return {
      attachPoint: this.attachPoint,
      source: this.source,
      lineCount: this.#lines.length,
      symbols: this.#symbols,
      omitted: this.#omitted,
      problems: this.#problems,
      macros: this.#macros,
    };
  }
}
