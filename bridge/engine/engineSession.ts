import { messageOf } from '../../base/messageOf';
import type { EngineLibrary } from './engineLibrary';
import type { EngineRuntime } from './engineRuntime';
import type { EngineFailure, EngineResult } from './kelvraNative';
import { failure } from './results';

/** The one engine of this process and how far it has been brought. */
export class EngineSession {
  initialized = false;
  glRenderer = '';
  /** A chain was built after the last package was loaded. */
  chainReady = false;
  /** Set while the engine rebuilds its pipeline: frames have to wait. */
  engineBusy = false;
  firstFrameLogged = false;

  private library: EngineLibrary | null = null;
  private loadFailureReason = '';

  constructor(private readonly runtime: EngineRuntime) {}

  /** Tries once: a library that failed or was missing stays so until the program restarts. */
  get engine(): EngineLibrary | null {
    if (this.library || this.loadFailureReason) return this.library;
    const { platform, arch } = this.runtime;
    try {
      this.library = this.runtime.loadEngine();
      if (!this.library) this.loadFailureReason = `no native engine for ${platform}/${arch}`;
    } catch (error) {
      this.loadFailureReason = messageOf(error);
      console.warn(`[native-engine] ${this.loadFailureReason}`);
    }
    return this.library;
  }

  get absence(): EngineFailure {
    return failure(this.loadFailureReason);
  }

  /** Runs work that needs the engine; whatever is thrown becomes a failure. */
  attempt<Result>(work: (engine: EngineLibrary) => Result): Result | EngineFailure {
    const { engine } = this;
    if (!engine) return this.absence;
    try {
      return work(engine);
    } catch (error) {
      return failure(messageOf(error));
    }
  }

  /** Runs work that needs a filter's chain. */
  attemptOnChain<Result extends EngineResult>(
    work: (engine: EngineLibrary) => Result,
  ): Result | EngineFailure {
    return this.attempt((engine) => (this.chainReady ? work(engine) : failure('chain not built')));
  }

  /** "<call> failed: " with the engine's own words. */
  callFailure(call: string): EngineFailure {
    return failure(`${call} failed: ${this.library?.core.kelvra_last_error() ?? ''}`);
  }
}
