/*
 * Holds the FFmpeg settings of the preview formats as plain data, with the recording's input
 * argument and the output path left to the caller.
 */
import type { ExportOutputs } from '../../bridge/hostRecords';

/**
 * `output` does two jobs: it is the switch in the request's outputs and the key under which the
 * file's name is found.
 */
export interface PreviewEncoding {
  readonly output: keyof ExportOutputs;
  readonly label: string;
  /** What FFmpeg is told between the recording and the file to write. */
  readonly settings: readonly string[];
}

/**
 * The -2 picks an even height that keeps the proportions: 1920x1080 becomes 480x270.
 */
const smallMovingPicture = 'fps=15,scale=480:-2:flags=lanczos';

/** In the order they are made. */
export const previewEncodings: readonly PreviewEncoding[] = [
  {
    output: 'mp4',
    label: 'Encoding MP4',
    settings: [
      ...['-an', '-c:v', 'libx264', '-preset', 'medium', '-crf', '20'],
      ...['-pix_fmt', 'yuv420p', '-movflags', '+faststart'],
    ],
  },
  {
    output: 'webp',
    label: 'Encoding animated WebP',
    settings: [
      ...['-an', '-vf', smallMovingPicture, '-c:v', 'libwebp'],
      ...['-quality', '78', '-compression_level', '4', '-loop', '0'],
    ],
  },
  {
    output: 'gif',
    label: 'Encoding animated GIF',
    settings: [
      '-an',
      '-filter_complex',
      `[0:v]${smallMovingPicture},split[a][b];[a]palettegen=max_colors=128[p];` +
        '[b][p]paletteuse=dither=bayer:bayer_scale=3',
      ...['-loop', '0'],
    ],
  },
];
