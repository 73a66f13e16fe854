import { asObject } from '../../base/json';
import type { ExportIssue } from '../exportIssue';
import { gameDefaults } from '../manifest/defaultManifest';
import type { ExportSubject } from './exportSubject';
import { blocker, isBlank, isName, message } from './finding';
import { resolveGameScriptPath } from './packageFiles';

export function* checkGameScript({ manifest, files }: ExportSubject): Generator<ExportIssue> {
  if (!manifest.game) return;
  const { script } = asObject(manifest.game);
  const file = isBlank(script) ? gameDefaults.script : script;
  if (!isName(file) || resolveGameScriptPath(files, file)) return;
  yield blocker(
    'ref.file.unresolved',
    { target: 'game', pointer: '/game/script', file },
    message`The game script "${file}" is not in the package. The runtime refuses to start without it,
      so the package loads and the game never runs.`,
  );
}
