import { toast } from '../../ui/notices/toast';
import { isCutShort } from '../media/isCutShort';
import type { PreparedImport } from './importedFile';

/** The same import, which says once it is in that a broken file held only the start of its clip. */
export async function withCutShortNotice(
  prepared: PreparedImport,
  clip: File,
): Promise<PreparedImport> {
  if (!(await isCutShort(clip))) return prepared;
  const report = () => {
    prepared.report?.();
    toast.error(
      `${clip.name} is incomplete`,
      'The file ends before the clip does, as after a broken download, so only its start came in. Get the whole file and import it again.',
    );
  };
  return { ...prepared, report };
}
