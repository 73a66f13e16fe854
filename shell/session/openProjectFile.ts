import { hostBridge } from '../../bridge/hostBridge';
import { formatBytes } from '../../document/packageSize/formatBytes';
import { readProjectFile, unpackedProjectSize } from '../../document/projectFile/projectFile';
import { currentPath } from '../../document/session/openProject';
import { saveUnderWay } from '../../document/session/saveUnderWay';
import { beginProgressTask } from '../../ui/notices/taskProgress';
import { askToDiscard, type Consent, consentTo, replaceProject } from './replaceProject';

/** Most files are open before a notice could be read. */
const noticeDelayMs = 300;

const largestUnaskedBytes = 2 * 1024 ** 3;

/** A project file without a byte in it. */
export class EmptyProjectFile extends Error {}

/**
 * Opens the project file; the open project stays when that fails or the author declines. A large file
 * takes seconds to read, so what has just been read can come along.
 */
export async function openProjectFile(
  path: string,
  { consent, content }: { readonly consent?: Consent; readonly content?: Uint8Array } = {},
): Promise<boolean> {
  const agreed = consent ?? askToDiscard('Open another project?');
  const host = hostBridge();
  if (!agreed || !host) return false;
  return replaceProject(agreed, async () => {
    await saveUnderWay();
    const task = beginProgressTask('Opening project');
    const notice = setTimeout(() => task.stage('Reading the file', 0.3), noticeDelayMs);
    try {
      const bytes = content ?? (await host.readFile(path));
      if (!bytes?.length) throw new EmptyProjectFile(path);
      return mayUnpack(bytes) ? { ...(await readProjectFile(bytes)), path } : undefined;
    } finally {
      clearTimeout(notice);
      task.done();
    }
  });
}

/** A file of a few megabytes can hold more than the computer's memory. */
function mayUnpack(bytes: Uint8Array): boolean {
  const size = unpackedProjectSize(bytes);
  return (
    size <= largestUnaskedBytes ||
    window.confirm(
      `Open this project?\n\nIts files take ${formatBytes(size)} of memory once they are unpacked.`,
    )
  );
}

/** Goes back to the project's file. Unsaved work counts as unsaved until the file is open. */
export async function revertToFile(): Promise<boolean> {
  const path = currentPath();
  if (!path) return false;
  const question = 'Revert to the last save?';
  if (!window.confirm(`${question}\n\nEverything since then is lost.`)) return false;
  return openProjectFile(path, { consent: consentTo(question) });
}
