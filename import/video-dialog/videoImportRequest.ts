import { create } from 'zustand';
import {
  askInDialog,
  type DialogRequest,
  type DialogRequestStore,
  dialogRequestStore,
} from '../dialogRequest';
import type { FrameCompression } from '../media/clipSource';

export interface VideoImportOptions {
  /** Lines of the frames' shorter side; null keeps the clip's own size. */
  readonly maxEdge: number | null;
  readonly fps: number;
  readonly startSeconds: number;
  readonly endSeconds: number;
  readonly compression: FrameCompression;
  readonly includeAudio: boolean;
}

export interface VideoProbe {
  readonly width: number;
  readonly height: number;
  /** In seconds. */
  readonly duration: number;
  readonly fileBytes: number;
}

/** Encodes one frame at the given second, and gives its size in bytes. */
export type MeasureFrameBytes = (
  lines: number | null,
  atSeconds: number,
  compression: FrameCompression,
) => Promise<number>;

export interface VideoImportRequest extends DialogRequest<VideoImportOptions> {
  readonly fileName: string;
  readonly probe: VideoProbe;
  readonly measureFrameBytes: MeasureFrameBytes;
}

export const useVideoImportRequest = create<DialogRequestStore<VideoImportRequest>>()(
  dialogRequestStore(),
);

export const requestVideoImportOptions = (
  fileName: string,
  probe: VideoProbe,
  measureFrameBytes: MeasureFrameBytes,
): Promise<VideoImportOptions | null> =>
  askInDialog(useVideoImportRequest, { fileName, probe, measureFrameBytes });
