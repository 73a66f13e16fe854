import { formatRecoveryAge } from '../../document/projectFile/recoveryAge';
import {
  clearRecoverySnapshot,
  readRecoverySnapshot,
} from '../../document/projectFile/recoverySnapshot';
import { useProjectStore } from '../../document/store/projectStore';
import { consentTo, replaceProject } from './replaceProject';

/** Offers the work that an earlier run left unsaved. `isWanted` says whether to go on after reading. */
export async function offerRecovery(isWanted: () => boolean): Promise<boolean> {
  // Then the copy is an older state of what is open, and answering could only lose work.
  if (useProjectStore.getState().isDirty) return false;
  const consent = consentTo('Recover unsaved work?');
  const found = await readRecoverySnapshot();
  if (!found || !isWanted()) return false;
  const { meta, ...contents } = found;
  const question = [
    consent.question,
    `"${meta.name}" was autosaved ${formatRecoveryAge(meta.savedAt)} and not saved afterwards.`,
    'Cancel discards it.',
  ].join('\n\n');
  if (!window.confirm(question)) {
    await clearRecoverySnapshot();
    return false;
  }
  return replaceProject(consent, async () => ({
    ...contents,
    path: meta.sourcePath,
    isDirty: true,
  }));
}
