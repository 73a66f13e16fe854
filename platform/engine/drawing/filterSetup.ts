/*
 * Gathers what the stages share while a filter opens and runs: live parameters, triggers, sounds,
 * the link to the game and the graphics. It also collects the gaps that stages report, which
 * Filter later turns into messages.
 */
import { messageOf } from '../../../base/messageOf';
import type { DrawingGap } from './frame';
import { GameLink } from './game/gameLink';
import { Program } from './gl/program';
import type { Graphics } from './graphics';
import { LiveParameters } from './liveParameters';
import { BlamelessGap, type FilterFiles } from './media/filterMedia';
import type { ThreeLayer } from './models/threeLayer';
import { FilterTriggers } from './signals/filterTriggers';
import { Sounds } from './sounds';

/** What a stage gets to prepare itself with. */
export class FilterSetup {
  readonly gaps: DrawingGap[] = [];
  readonly parameters: LiveParameters;
  readonly triggers: FilterTriggers;
  readonly sounds: Sounds;
  readonly game = new GameLink();

  constructor(
    private readonly graphics: Graphics,
    readonly files: FilterFiles,
  ) {
    const { manifest } = files.contents;
    this.parameters = new LiveParameters(manifest);
    // Triggers may report a gap while they are being built, which works because gaps is set before
    // the constructor's body runs. Sounds are built on the triggers and so come after them.
    this.triggers = new FilterTriggers(manifest, (gap) => this.report(gap));
    this.sounds = new Sounds(files, this.triggers);
  }

  get gl() {
    return this.graphics.gl;
  }

  get luaAddress() {
    return this.graphics.luaAddress;
  }

  get painter() {
    return this.graphics.painter;
  }

  get three(): ThreeLayer {
    return this.graphics.three;
  }

  report(gap: DrawingGap): void {
    this.gaps.push(gap);
  }

  /** Names what kept a part of the filter from being drawn. */
  reportFailure(pointer: string, error: unknown, part = ''): void {
    // Any error that isn't a BlamelessGap is held against the filter.
    const isBroken = !(error instanceof BlamelessGap);
    // The part goes straight before the message, so callers bring their own separator.
    this.report({ pointer, reason: part + messageOf(error), isBroken });
  }

  /** The owner tells apart users whose shaders may have the same text. */
  program(owner: string, fragmentShader: string, vertexShader?: string): Promise<Program> {
    return this.graphics.parts.get(
      `program ${owner} ${fragmentShader} ${vertexShader ?? ''}`,
      () => new Program(this.gl, fragmentShader, vertexShader),
      (program) => program.dispose(),
    );
  }
}
