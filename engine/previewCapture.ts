export interface PreviewCaptureRequest {
  /** 0 or less asks for the poster alone. */
  readonly durationSeconds: number;
  /** From the start of the source, or of the recording. */
  readonly posterTimeSeconds: number;
  readonly quality?: 'realtime' | 'high';
  readonly onProgress?: (fraction: number) => void;
}

export interface PreviewCapture {
  /** Empty for a poster alone. */
  readonly webm: Uint8Array;
  readonly png: Uint8Array;
  readonly width: number;
  readonly height: number;
  readonly durationSeconds: number;
  /** How many different ones a second of the recording holds, as far as the engine's pace limits them. */
  readonly picturesPerSecond?: number;
  /** The still was taken before the filter's trails had their full length. */
  readonly hasShortTrails?: boolean;
}

export type CapturePreview = (request: PreviewCaptureRequest) => Promise<PreviewCapture>;
