import type { ProjectFileContents } from '../../document/projectFile/projectFile';
import { currentOpening, openingTime, setCurrentPath } from '../../document/session/openProject';
import {
  isAnyEditorUnsaved,
  isSameWork,
  markWork,
  prepareParts,
  type WorkMark,
} from '../../document/session/sessionParts';
import { useProjectStore } from '../../document/store/projectStore';
import { handOverTypedText } from '../../ui/typedText';

/** The author's word that the open project may go as it stands. */
export interface Consent {
  readonly question: string;
  readonly projectLoss?: string;
  readonly work: WorkMark;
}

/** Takes the consent for given, after a question of the caller's own. */
export function consentTo(question: string, projectLoss?: string): Consent {
  return { question, projectLoss, work: currentWork() };
}

/** With what the author has typed and not left, since a key or the menu may ask. */
function currentWork(): WorkMark {
  handOverTypedText();
  return markWork();
}

/**
 * Asks only when there is something to lose; nothing comes back when the author declines.
 * `projectLoss` replaces the usual words for unsaved changes of the project.
 */
export function askToDiscard(question: string, projectLoss?: string): Consent | undefined {
  const loss = isSameWork(abandoned, currentWork()) ? undefined : lossFromClosing(projectLoss);
  const isFine = !loss || window.confirm(`${question}\n\n${loss}`);
  return isFine ? consentTo(question, projectLoss) : undefined;
}

/** The unsaved work that the author agreed to lose on the way to the home screen. */
let abandoned: WorkMark = [];

/** Asks before the editor is left; the answer also counts for what is opened next. */
export function askToLeave(question: string): boolean {
  const consent = askToDiscard(question);
  if (consent) abandoned = consent.work;
  return consent !== undefined;
}

function lossFromClosing(projectLoss?: string): string | undefined {
  const { project, isDirty } = useProjectStore.getState();
  if (isDirty) {
    return projectLoss ?? `“${project?.name}” has unsaved changes. They will be lost.`;
  }
  return isAnyEditorUnsaved()
    ? 'The text in the open editor has unsaved changes. They will be lost.'
    : undefined;
}

export interface NextProject extends ProjectFileContents {
  /** The file to save to. */
  readonly path?: string | null;
  readonly isDirty?: boolean;
}

/**
 * Opens what `load` gives, whole or not at all. False when nothing came, when the author has begun
 * to open something else meanwhile, or wants to keep what was edited while this was loading.
 */
export function replaceProject(
  consent: Consent,
  load: () => Promise<NextProject | undefined>,
): Promise<boolean> {
  return switchTo(consent, async () => {
    const next = await load();
    return next && { faceMaskDoc: next.faceMaskDoc, install: () => installProject(next) };
  });
}

/** Opens a fresh project in place of the present one. */
export function startProject(consent: Consent, name: string): Promise<boolean> {
  return switchTo(consent, async () => ({
    install: () => useProjectStore.getState().createNewProject(name),
  }));
}

interface Switch {
  readonly faceMaskDoc?: unknown;
  install(): void;
}

let latestAttempt = 0;

async function switchTo(
  consent: Consent,
  load: () => Promise<Switch | undefined>,
): Promise<boolean> {
  latestAttempt += 1;
  const attempt = latestAttempt;
  const opening = currentOpening();
  const next = await load();
  if (!next) return false;
  const switchParts = await prepareParts(next);
  if (attempt !== latestAttempt || opening !== currentOpening()) return false;
  const { question, projectLoss, work } = consent;
  if (!isSameWork(work, currentWork()) && !askToDiscard(question, projectLoss)) return false;
  next.install();
  switchParts();
  return true;
}

function installProject({ path = null, isDirty = false, ...contents }: NextProject): void {
  const { loadProject, setDirty } = useProjectStore.getState();
  const now = openingTime();
  loadProject({ ...contents, version: '1.0', created: now, modified: now });
  // Before the path: a clean project with a file has no use for its recovery copy.
  if (isDirty) setDirty(true);
  setCurrentPath(path);
}
