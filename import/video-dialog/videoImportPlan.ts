import { videoImportMaxFrames } from '../media/clipSource';

export const videoImportResolutions = ['source', '1080', '720', '540'] as const;
export type VideoImportResolution = (typeof videoImportResolutions)[number];

export const videoImportResolutionLabels: Readonly<Record<VideoImportResolution, string>> = {
  source: 'Source',
  1080: '1080p',
  720: '720p',
  540: '540p',
};

export const videoImportFrameRates = ['24', '15', '12', '8'] as const;
export type VideoImportFrameRate = (typeof videoImportFrameRates)[number];

/** Lines of the frames' shorter side; null for the source's own. */
export const linesOf = (resolution: VideoImportResolution): number | null =>
  resolution === 'source' ? null : Number(resolution);

/** Part of a clip, in seconds. */
export interface ClipRange {
  readonly start: number;
  readonly end: number;
}

const initialSeconds = 4;
const smallestStep = 0.1;

export const initialRange = (duration: number): ClipRange => ({
  start: 0,
  end: Math.min(duration, initialSeconds),
});

export const rangeSeconds = ({ start, end }: ClipRange) => Math.max(0, end - start);

/** How much of a clip the most frames cover. */
export const longestSeconds = (fps: number) => videoImportMaxFrames / fps;

export const wantedFrames = (range: ClipRange, fps: number) =>
  Math.round(rangeSeconds(range) * fps);

export const frameCount = (range: ClipRange, fps: number) =>
  Math.min(videoImportMaxFrames, Math.max(1, wantedFrames(range, fps)));

/** Shortened to what the rate allows; a lower rate never lengthens it. */
export function fitRange(range: ClipRange, fps: number, duration: number): ClipRange {
  const longest = longestSeconds(fps);
  return rangeSeconds(range) > longest + 1e-6
    ? { ...range, end: Math.min(duration, range.start + longest) }
    : range;
}

/** The end gives way to a start that passes it. */
export const moveStart = (range: ClipRange, start: number, sliderMax: number): ClipRange => ({
  start,
  end: start > range.end ? Math.min(sliderMax, start + smallestStep) : range.end,
});

export const moveEnd = (range: ClipRange, end: number): ClipRange => ({
  start: end < range.start ? Math.max(0, end - smallestStep) : range.start,
  end,
});

const kib = 1024;
const mib = kib * kib;

/** Rounder than elsewhere, since these sizes are estimates. */
export function formatByteSize(bytes: number): string {
  if (bytes >= 10 * mib) return `${Math.round(bytes / mib)} MB`;
  if (bytes >= mib) return `${(bytes / mib).toFixed(1)} MB`;
  return `${Math.max(1, Math.round(bytes / kib))} KB`;
}
