import { toast } from '../../ui/notices/toast';

/** The editor itself adds the layer, with its first stroke. */
export function openReshapeEditor(): void {
  toast.info('The face reshape editor is not here yet');
}
