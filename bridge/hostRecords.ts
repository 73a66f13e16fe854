import type { JsonObject } from '../base/json';

/** Records that cross between page and host. Bytes always travel as `Uint8Array`. */

export interface FileFilter {
  readonly name: string;
  /** Without the dot; "*" for all. */
  readonly extensions: readonly string[];
}

export interface OpenedFile {
  readonly filePath: string;
  readonly fileName: string;
  readonly data: Uint8Array;
}

export interface WindowGeometry {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
  readonly scaleFactor: number;
}

export interface VideoSequenceRequest {
  readonly sourcePath?: string;
  readonly video?: Uint8Array;
  readonly fileName: string;
  readonly startSeconds: number;
  readonly endSeconds: number;
  readonly fps: number;
  readonly maxFrames: number;
  /** Output height in pixels; absent keeps the source's size. */
  readonly lines?: number;
  readonly mode: 'palette' | 'lossless';
  readonly sampleOnly?: boolean;
}

export type VideoSequenceResult =
  | {
      readonly success: true;
      readonly frames: readonly Uint8Array[];
      readonly sampleBytes?: number;
    }
  | Failure;

export interface Failure {
  readonly success: false;
  readonly error: string;
}

export type CallResult = { readonly success: true } | Failure;

export interface LivePreviewStatus {
  readonly isRunning: boolean;
  readonly port: number;
  readonly connectedDevices: number;
  readonly currentFilter: string | null;
  /** As it is advertised; null while no project is open. */
  readonly currentProject: string | null;
  readonly serviceName: string;
}

/** What a device has told of itself, in its own words. */
export interface DeviceProfiling {
  readonly device?: JsonObject;
  readonly perf?: JsonObject;
  /** Of the last report, in milliseconds since the epoch. */
  readonly updatedAt: number;
}

export type ProfilingSample = { readonly deviceName: string } & DeviceProfiling;

/** A phone with the companion app, or a browser with the preview extension. */
export interface DeviceRecord {
  readonly deviceName: string;
  /** For a browser, the browser's own version. */
  readonly osVersion: string;
  /** ISO 8601. */
  readonly connectedAt: string;
  readonly kind: 'device' | 'browser';
  readonly profiling: DeviceProfiling | null;
}

export interface ExportOutputs {
  readonly metadata: boolean;
  readonly mp4: boolean;
  readonly webp: boolean;
  readonly gif: boolean;
  readonly png: boolean;
}

/** Which files an export writes, and where. */
export interface ExportTarget {
  readonly parentDirectory: string;
  readonly id: string;
  readonly outputs: ExportOutputs;
  readonly overwrite: boolean;
  readonly sourceVideoName?: string;
}

export interface ExportDeliverablesRequest extends ExportTarget {
  readonly jobId: string;
  readonly filter: Uint8Array;
  /** Of what went ahead of a large filter's end. */
  readonly filterPartsId?: string;
  readonly metadata: string;
  readonly masterWebm?: Uint8Array;
  readonly posterPng?: Uint8Array;
  readonly durationSeconds: number;
}

export interface ExportDeliverablesResult {
  readonly outputDirectory: string;
  readonly files: readonly string[];
}

export interface ExportProgressEvent {
  readonly jobId: string;
  readonly label: string;
  readonly detail?: string;
  /** 0 to 1. */
  readonly value: number;
}

export type FbxConversionResult =
  { readonly success: true; readonly data: Uint8Array; readonly size: number } | Failure;

export interface PreviewWindowState {
  readonly open: boolean;
  readonly alwaysOnTop: boolean;
}

export interface CloseGuardRequest {
  readonly requestId: number;
  readonly action: 'query' | 'save';
}

export type CloseGuardAnswer =
  { readonly dirty: boolean; readonly name?: string } | { readonly saved: boolean };

export type CloseGuardHandler = (
  action: CloseGuardRequest['action'],
) => CloseGuardAnswer | null | Promise<CloseGuardAnswer | null>;

export interface InstallerDownload {
  readonly url: string;
  /** Hexadecimal digest, optionally with the prefix "sha256:". */
  readonly sha256: string;
  readonly bytes?: number;
}

export interface UpdateRecord {
  readonly updateAvailable: boolean;
  readonly forceUpdate: boolean;
  readonly currentVersion: string;
  readonly latestVersion: string;
  readonly releaseNotes: string;
  readonly download?: InstallerDownload;
}

export type UpdateCheckResult =
  | { readonly ok: true; readonly data: UpdateRecord }
  | { readonly ok: false; readonly error: string };

export interface UpdateDownloadProgress {
  readonly received: number;
  /** 0 when unknown. */
  readonly total: number;
  readonly fraction: number;
}

export interface HostOutcome {
  readonly ok: boolean;
  readonly error?: string;
}

export interface ConsoleAccount {
  readonly name?: string;
  readonly email?: string;
  readonly [field: string]: unknown;
}

export type SessionStatus =
  /** `error` says why a stored session could not be checked. */
  | { readonly authed: false; readonly error?: string }
  | { readonly authed: true; readonly account: ConsoleAccount };

export type SignInResult =
  | { readonly ok: true }
  | {
      readonly ok: false;
      readonly requireTwoFactor: true;
      readonly userId: string;
      readonly email: string;
    }
  | { readonly ok: false; readonly requireTwoFactor?: false; readonly error: string };

export type BrowserSignInResult =
  | { readonly ok: true }
  | { readonly ok: false; readonly cancelled: true }
  | { readonly ok: false; readonly cancelled?: false; readonly error: string };

/** What every call to the console service yields. */
export interface ConsoleApiEnvelope<Data = unknown> {
  readonly success: boolean;
  readonly data?: Data;
  readonly error?: { readonly code: string; readonly message: string };
  readonly httpStatus?: number;
}

export interface NamedBytes {
  readonly filename: string;
  readonly bytes: Uint8Array;
}

export interface StudioFilterUploadRequest extends NamedBytes {
  readonly id?: string;
  readonly name?: string;
  readonly description?: string;
  readonly categoryId?: string;
  readonly media?: {
    readonly thumbnail?: NamedBytes;
    readonly mobilePreview?: NamedBytes;
    readonly filterPreview?: NamedBytes;
  };
}
