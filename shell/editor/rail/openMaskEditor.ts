/*
 * Loads the face mask part on demand, then opens its editor; a failure in either step ends in a
 * toast, so callers needn't catch.
 */
import { toast } from '../../../ui/notices/toast';
import { loadAppPart } from '../../../workbench/appParts';

export async function openMaskEditor(): Promise<void> {
  try {
    const { useFaceMaskStore } = await loadAppPart('FaceMask');
    useFaceMaskStore.getState().openEditor();
  } catch (error) {
    toast.error('The mask editor could not be opened', (error as Error).message);
  }
}
