import { existsSync } from 'node:fs';
import { findProgram } from '../../scripts/systemPrograms.mjs';
import { shippedExecutable } from '../programFolder';

const fileName = process.platform === 'win32' ? 'ffmpeg.exe' : 'ffmpeg';

/** The setting `KELVRA_FFMPEG` comes first, then the program's own copy, then the search path. */
export function resolveFfmpegPath(): string {
  const shipped = shippedExecutable(fileName);
  const isShipped = !process.env.KELVRA_FFMPEG && existsSync(shipped);
  const path = isShipped ? shipped : findProgram('ffmpeg');
  if (!path) throw new Error('The preview encoder is missing from this Studio build.');
  return path;
}
