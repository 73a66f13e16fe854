import { toast } from '../../../ui/notices/toast';
import { loadPlace } from '../places';

export async function openMaskEditor(): Promise<void> {
  try {
    const mask = await loadPlace('FaceMask');
    if (mask) mask.useFaceMaskStore.getState().openEditor();
    else toast.info('The mask editor is not here yet');
  } catch (error) {
    toast.error('The mask editor could not be opened', (error as Error).message);
  }
}
