import type { FilterManifest } from '../../../document/filterManifest';
import { listParameterDecls } from '../../../document/views/parameters/parameterDeclaration';

const reference = /\$PARAM\(([^)]*)\)/g;

/** The named values that texts show, and that the filter's script writes. */
export class LiveParameters {
  private readonly values = new Map<string, unknown>();

  constructor(manifest: FilterManifest) {
    for (const { decl } of listParameterDecls(manifest)) this.values.set(decl.name, decl.default);
  }

  set(name: string, value: unknown): void {
    this.values.set(name, value);
  }

  /** The words with every reference replaced by what it stands for now. */
  fillIn(words: string): string {
    return words.replace(reference, (_, name: string) => `${this.values.get(name.trim()) ?? ''}`);
  }
}
