import { useEffect, useEffectEvent } from 'react';
import type { UpdateRecord } from '../../bridge/hostRecords';
import { getUpdatesBridge } from '../updates/getUpdatesBridge';

const delayMs = 4000;

/** Looks for a newer version once, a while after the start; only a found one is worth a word. */
export function useUpdateCheck(onFound: (update: UpdateRecord) => void): void {
  const report = useEffectEvent(onFound);
  useEffect(() => {
    let isShown = true;
    const check = async () => {
      const result = await getUpdatesBridge()?.check();
      if (isShown && result?.ok && result.data.updateAvailable) report(result.data);
    };
    const timer = setTimeout(() => check().catch(() => {}), delayMs);
    return () => {
      isShown = false;
      clearTimeout(timer);
    };
  }, []);
}
