import type { PackageContents } from '../../../document/packageContents';
import { FilterSetup } from './filterSetup';
import type { Frame, Stage } from './frame';
import type { Painter } from './gl/painter';
import type { KeptParts } from './keptParts';
import { FilterFiles } from './media/filterMedia';
import { nameNotDrawn } from './notDrawn';
import { openChainPasses } from './stages/chainPasses';
import { openMediaLayers } from './stages/mediaLayers';
import { openTextLayers } from './stages/textLayers';

export interface Graphics {
  readonly gl: WebGL2RenderingContext;
  readonly painter: Painter;
  readonly parts: KeptParts;
}

/** Everything that draws, the bottom of the picture first. */
const stageOpeners: readonly ((setup: FilterSetup) => Promise<readonly Stage[]>)[] = [
  (setup) => openChainPasses(setup, 'pre_3d'),
  (setup) => openMediaLayers(setup, 'before3D'),
  (setup) => openChainPasses(setup, 'post_3d'),
  (setup) => openMediaLayers(setup, 'after3D'),
  openTextLayers,
];

/** An opened package, ready to be drawn. */
export class Filter {
  private constructor(
    private readonly stages: readonly Stage[],
    /** The layers and effects that the picture lacks, by their names in the layer stack. */
    readonly notDrawn: readonly string[],
  ) {}

  static async open(graphics: Graphics, contents: PackageContents): Promise<Filter> {
    const { gl, painter, parts } = graphics;
    const files = new FilterFiles(gl, parts, contents);
    const setup = new FilterSetup(gl, parts, files, painter);
    const stages = await Promise.all(stageOpeners.map((open) => open(setup)));
    return new Filter(stages.flat(), nameNotDrawn(contents, setup.gaps));
  }

  draw(frame: Frame): void {
    for (const stage of this.stages) stage.draw(frame);
  }

  close(): void {
    for (const stage of this.stages) stage.dispose?.();
  }
}
