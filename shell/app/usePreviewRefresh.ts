import { useEffect } from 'react';
import { messageOf } from '../../base/messageOf';
import { useProjectStore } from '../../document/store/projectStore';
import { useEnginePreview } from '../../engine/registry';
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
    const stop = useProjectStore.subscribe(({ project }, before) => {
      if (project?.modified === before.project?.modified) return;
      const { running, reload } = useEnginePreview.getState();
      if (!project || !running || !reload) return;
      clearTimeout(timer);
      timer = setTimeout(refresh, settleMs);
    });
    return () => {
      stop();
      clearTimeout(timer);
    };
  }, []);
}
