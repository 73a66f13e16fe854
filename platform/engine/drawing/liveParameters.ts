import type { FilterManifest } from '../../../document/filterManifest';
import { listParameterDecls } from '../../../document/parameters/parameterDeclaration';

/** The named values that texts and shaders show, and that the filter's script writes. */
export class LiveParameters {
  private readonly values = new Map<string, unknown>();
  private readonly declaredUniforms = new Set<string>();
  private readonly uniforms = new Map<string, number>();

  constructor(manifest: FilterManifest) {
    for (const { decl } of listParameterDecls(manifest)) this.values.set(decl.name, decl.default);
  }

  set(name: string, value: unknown): void {
    this.values.set(name, value);
  }

  text(name: string): string {
    return `${this.values.get(name) ?? ''}`;
  }

  declareUniform(name: string): void {
    this.declaredUniforms.add(name);
  }

  /** False when no shader of the filter has such a value. */
  setUniform(name: string, value: number): boolean {
    if (!this.declaredUniforms.has(name) || Number.isNaN(value)) return false;
    this.uniforms.set(name, value);
    return true;
  }

  uniform(name: string): number | undefined {
    return this.uniforms.get(name);
  }
}
