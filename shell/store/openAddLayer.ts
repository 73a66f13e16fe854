import { toast } from '../../ui/notices/toast';
import { hasLazyPanel } from './lazyPanels';
import { type AddLayerStep, useShellUi } from './shellUi';

/** Opens the dialog that adds a layer, or an object inside the 3D model layer. */
export function openAddLayer(step: AddLayerStep = 'layer'): void {
  if (canAddLayers()) useShellUi.getState().setAddLayerOpen(true, step);
}

/** Says so when this build can't. */
export function canAddLayers(): boolean {
  const isHere = hasLazyPanel('AddLayer');
  if (!isHere) toast.info('This build cannot add layers yet');
  return isHere;
}
