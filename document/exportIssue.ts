import type { ManifestPointer } from './filterManifest';

/** One finding of the export rules. A blocker would make the engine fail or lose part of the filter. */
export interface ExportIssue {
  readonly severity: 'blocker' | 'warning';
  /** Dotted, family first, such as "manifest.name.missing". */
  readonly code: string;
  readonly message: string;
  readonly locator: ExportIssueLocator;
}

export interface ExportIssueLocator {
  readonly target:
    | 'manifest'
    | 'asset'
    | 'faceMask'
    | 'handSurface'
    | 'pass'
    | 'passTrigger'
    | 'audio'
    | 'liveFacePatches'
    | 'mediaLayer'
    | 'textLayer'
    | 'game';
  readonly id?: string;
  readonly pointer: ManifestPointer;
  readonly file?: string;
}

export interface ExportValidationResult {
  readonly ok: boolean;
  readonly blockers: readonly ExportIssue[];
  readonly warnings: readonly ExportIssue[];
  /** The blockers, then the warnings. */
  readonly issues: readonly ExportIssue[];
}
