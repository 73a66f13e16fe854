/*
 * Reloads the engine preview after edits to the project. Each edit restarts a timer, and the
 * reload begins once the edits pause; while the preview is held, the edit is only remembered until
 * the hold ends. All state lives inside the one effect, so unmounting ends it together.
 */
import { useEffect } from 'react';
import { messageOf } from '../../base/messageOf';
import { useProjectStore } from '../../document/store/projectStore';
import { useEnginePreview } from '../../engine/useEnginePreview';
import { toast } from '../../ui/notices/toast';

const settleMs = 400;

/** Has a running preview follow the edits, a burst of them at once. */
export function usePreviewRefresh(): void {
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let failureNotice: number | undefined;
    let latestRun = 0;

    const clearNotice = () => {
      if (failureNotice !== undefined) toast.dismiss(failureNotice);
      failureNotice = undefined;
    };
    const refresh = async () => {
      const { reload, markRun } = useEnginePreview.getState();
      if (!reload) return;
      // A new edit does not cancel a reload under way, so two can overlap. If run 1 fails after
      // run 2 has begun, 1 is no longer the latest and its failure is not shown.
      latestRun += 1;
      const run = latestRun;
      const startedAt = Date.now();
      try {
        await reload();
        markRun(startedAt);
        if (run === latestRun) clearNotice();
      } catch (error) {
        if (run !== latestRun) return;
        clearNotice();
        failureNotice = toast.error('Preview could not refresh', messageOf(error));
      }
    };
    let isWaiting = false;
    const plan = () => {
      const { reload, isHeld } = useEnginePreview.getState();
      if (!reload) return;
      clearTimeout(timer);
      isWaiting = isHeld;
      if (!isHeld) timer = setTimeout(refresh, settleMs);
    };
    const endings = [
      useProjectStore.subscribe(({ project }, before) => {
        // Other changes in the store, such as a selection, leave this value alone and plan
        // nothing.
        if (project && project.modified !== before.project?.modified) plan();
      }),
      useEnginePreview.subscribe(({ isHeld }) => {
        if (isWaiting && !isHeld) plan();
      }),
    ];
    return () => {
      for (const end of endings) end();
      clearTimeout(timer);
    };
  }, []);
}
