import type { EngineLibrary } from './engineLibrary';
import type { LoopMemory } from './kelvraNative';
import type { WindowFunctions } from './windowFunctions';

export type EngineSetting = 'KELVRA_BENCH_LOG' | 'KELVRA_NATIVE_STATS' | 'KELVRA_PRESENT';

/** What the engine bridge needs of the process that it runs in. */
export interface EngineRuntime {
  /** The runtime's names of the operating system and the processor. */
  readonly platform: string;
  readonly arch: string;
  readonly pid: number;
  readonly versions: Readonly<Record<string, string | undefined>>;
  setting(name: EngineSetting): string | undefined;
  /** Gives null where this machine has no engine. */
  loadEngine(): EngineLibrary | null;
  /** The system's own window functions, where the engine can present into a window. */
  loadWindowFunctions(): WindowFunctions | null;
  /** Gives null where the process can't tell. */
  readMemory(): LoopMemory | null;
  /** Opens a text file to append to, with its folders. */
  openLog(path: string): (text: string) => void;
}
