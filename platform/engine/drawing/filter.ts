/*
 * Opens a package into a list of stages and draws them over one another for each frame. The
 * openers share one FilterSetup, through which they report gaps and reach files, sounds and the
 * game; the filter keeps it to answer for these later. The order of stageOpeners is the order of
 * drawing.
 */
import type { PackageContents } from '../../../document/packageContents';
import { FilterSetup } from './filterSetup';
import type { Frame, Stage } from './frame';
import { openGame } from './game/gameStage';
import type { Graphics } from './graphics';
import { FilterFiles } from './media/filterMedia';
import { openModels } from './models/openModels';
import { type MissingParts, nameMissingParts } from './notDrawn';
import { openChainPasses } from './stages/chainPasses';
import { openColourTable } from './stages/colourTable';
import { openFaceArtwork, openFaceMask } from './stages/faceMask';
import { openHair } from './stages/hair';
import { openHandSurface } from './stages/handSurface';
import { openMediaLayers } from './stages/mediaLayers';
import { openTextLayers } from './stages/textLayers';

/** Everything that draws, the bottom of the picture first. */
const stageOpeners: readonly ((setup: FilterSetup) => Promise<readonly Stage[]>)[] = [
  openColourTable,
  (setup) => openChainPasses(setup, 'pre_3d'),
  (setup) => openMediaLayers(setup, 'before3D'),
  openFaceArtwork,
  openHair,
  openFaceMask,
  openHandSurface,
  openModels,
  (setup) => openChainPasses(setup, 'post_3d'),
  (setup) => openMediaLayers(setup, 'after3D'),
  openGame,
  openTextLayers,
];

/** An opened package, ready to be drawn. */
export class Filter {
  /**
   * Starts at -1, which no count of gaps equals, so that the first read names the gaps even when
   * there are none.
   */
  private namedGaps = -1;
  private named: MissingParts = { notDrawn: [], broken: [] };

  private constructor(
    private readonly stages: readonly Stage[],
    private readonly setup: FilterSetup,
  ) {}

  static async open(graphics: Graphics, contents: PackageContents): Promise<Filter> {
    const files = new FilterFiles(graphics.gl, graphics.parts, contents);
    const setup = new FilterSetup(graphics, files);
    // The openers run side by side, but Promise.all keeps their results in list order, so a slow
    // one can't change what lies on top. If one rejects, opening fails as a whole.
    const stages = await Promise.all(stageOpeners.map((open) => open(setup)));
    return new Filter(stages.flat(), setup);
  }

  /** Grows when a script fails while the filter runs. */
  get missing(): MissingParts {
    const { gaps, files } = this.setup;
    // Comparing lengths is enough as long as gaps are only ever appended; replacing one in place
    // would go unnoticed.
    if (gaps.length !== this.namedGaps) {
      this.named = nameMissingParts(files.contents, gaps);
      this.namedGaps = gaps.length;
    }
    return this.named;
  }

  get sounds() {
    return this.setup.sounds;
  }

  get game() {
    return this.setup.game;
  }

  draw(frame: Frame): void {
    // Triggers take in the frame's signals first, so that sounds and stages act on this picture's
    // state and not on the last one's.
    this.setup.triggers.update(frame.signals, frame.step);
    this.sounds.update();
    for (const stage of this.stages) stage.draw(frame);
  }

  close(): void {
    for (const stage of this.stages) stage.dispose?.();
  }
}
