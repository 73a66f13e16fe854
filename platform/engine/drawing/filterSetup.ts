import type { DrawingGap } from './frame';
import type { Painter } from './gl/painter';
import { Program } from './gl/program';
import type { KeptParts } from './keptParts';
import { LiveParameters } from './liveParameters';
import type { FilterFiles } from './media/filterMedia';

/** What a stage gets to prepare itself with. */
export class FilterSetup {
  readonly gaps: DrawingGap[] = [];
  readonly parameters: LiveParameters;

  constructor(
    readonly gl: WebGL2RenderingContext,
    private readonly parts: KeptParts,
    readonly files: FilterFiles,
    readonly painter: Painter,
  ) {
    this.parameters = new LiveParameters(files.contents.manifest);
  }

  report(gap: DrawingGap): void {
    this.gaps.push(gap);
  }

  /** The owner tells apart users whose shaders may have the same text. */
  program(owner: string, fragmentShader: string, vertexShader?: string): Promise<Program> {
    return this.parts.get(
      `program ${owner} ${fragmentShader} ${vertexShader ?? ''}`,
      () => new Program(this.gl, fragmentShader, vertexShader),
      (program) => program.dispose(),
    );
  }
}
