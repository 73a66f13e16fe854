export type DiagnosticOrigin = 'author' | 'header' | 'unknown';

export type DriverLogFormat = 'angle' | 'mesa' | 'nvidia' | 'unrecognised';

/** One finding about a shader, in terms of the author's own file. */
export interface GlslDiagnostic {
  readonly severity: 'error' | 'warning';
  /** Line in the author's file, from 1; null in the generated header or without a line. */
  readonly line: number | null;
  /** Column from 1, when `line` is set and the finding has one. */
  readonly column: number | null;
  readonly message: string;
  /** What the finding's source said, unchanged. */
  readonly raw: string;
  readonly origin: DiagnosticOrigin;
  readonly source: 'precheck' | 'validator' | 'driver';
  /** Line in the full shader text. */
  readonly generatedLine: number | null;
  /** The identifier that the message is about. */
  readonly symbol?: string;
  /** Only on findings of the driver. */
  readonly format?: DriverLogFormat;
  /** Only on findings of the pre-check. */
  readonly ruleId?: string;
}
