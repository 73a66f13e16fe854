import { brokenPartsText, useEnginePreview } from '../../../engine/useEnginePreview';
import { toast } from '../../../ui/notices/toast';

/** Tells of what the preview can't run in a filter that has just been shipped. */
export function reportFaults(shipped: 'exported' | 'uploaded'): void {
  const { broken } = useEnginePreview.getState();
  if (broken.length > 0) toast.error(`The ${shipped} filter has a fault`, brokenPartsText(broken));
}
