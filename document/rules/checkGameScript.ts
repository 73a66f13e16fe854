/*
 * Reports a game manifest whose script cannot be found in the package; manifests without "game"
 * yield nothing.
 */
import { prose } from '../../base/prose';
import type { ExportIssue } from '../exportIssue';
import type { ExportSubject } from './exportSubject';
import { blocker } from './finding';
import { gameScriptPath } from './gameScript';
import { resolveGameScriptPath } from './packageFiles';

export function* checkGameScript({ manifest, files }: ExportSubject): Generator<ExportIssue> {
  if (!manifest.game) return;
  const file = gameScriptPath(manifest);
  // The path comes from gameScriptPath, and the issue carries that same value, so it shows exactly
  // what was looked up.
  if (resolveGameScriptPath(files, file)) return;
  yield blocker(
    'ref.file.unresolved',
    { target: 'game', pointer: '/game/script', file },
    prose`The game script "${file}" is not in the package. The runtime refuses to start without it,
      so the package loads and the game never runs.`,
  );
}
