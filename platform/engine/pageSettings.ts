/** What the stand-in shell's host tells a page's engine bridge. */
export interface EnginePageSettings {
  readonly platform: string;
  readonly arch: string;
  readonly pid: number;
  readonly versions: Readonly<Record<string, string | undefined>>;
  readonly environment: Readonly<Record<string, string | undefined>>;
  /** Why the benchmark log can't be written. */
  readonly logFailure: string | null;
}

/** Carries lines of the benchmark log to the host, which alone knows the file. */
export const logChannel = 'engine:benchmark-log';
