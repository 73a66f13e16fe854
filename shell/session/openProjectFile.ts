import { hostBridge } from '../../base/hostBridge';
import { readProjectFile } from '../../document/projectFile/projectFile';
import { currentPath } from '../../document/session/openProject';
import { beginProgressTask } from '../../ui/notices/taskProgress';
import { askToDiscard, type Consent, consentTo, replaceProject } from './replaceProject';
import { saveUnderWay } from './saveProject';

/** Most files are open before a notice could be read. */
const noticeDelayMs = 300;

/** A project file without a byte in it. */
export class EmptyProjectFile extends Error {}

/** Opens the project file; the open project stays when that fails or the author declines. */
export async function openProjectFile(path: string, consent?: Consent): Promise<boolean> {
  const agreed = consent ?? askToDiscard('Open another project?');
  const host = hostBridge();
  if (!agreed || !host) return false;
  return replaceProject(agreed, async () => {
    await saveUnderWay();
    const task = beginProgressTask('Opening project');
    const notice = setTimeout(() => task.stage('Reading the file', 0.3), noticeDelayMs);
    try {
      const bytes = await host.readFile(path);
      if (!bytes?.length) throw new EmptyProjectFile(path);
      return { ...(await readProjectFile(bytes)), path };
    } finally {
      clearTimeout(notice);
      task.done();
    }
  });
}

/** Goes back to the project's file. Unsaved work counts as unsaved until the file is open. */
export async function revertToFile(): Promise<boolean> {
  const path = currentPath();
  if (!path) return false;
  const question = 'Revert to the last save?';
  if (!window.confirm(`${question}\n\nEverything since then is lost.`)) return false;
  return openProjectFile(path, consentTo(question));
}
