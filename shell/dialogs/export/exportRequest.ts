import type { ExportOutputs, ExportProgressEvent } from '../../../bridge/hostRecords';
import type { ExportMetadata } from './exportMetadata';

export type ExportDialogProgress = Omit<ExportProgressEvent, 'jobId'>;

export interface ExportRequest {
  /** With an id that is a slug, and the resolved package type. */
  readonly metadata: ExportMetadata;
  /** The package itself is always written. */
  readonly outputs: ExportOutputs;
  readonly durationSeconds: number;
  readonly posterTimeSeconds: number;
  readonly previewQuality: 'realtime' | 'high';
  readonly parentDirectory: string;
  readonly overwrite: boolean;
  readonly sourceVideoName: string;
  readonly onProgress: (progress: ExportDialogProgress) => void;
}
