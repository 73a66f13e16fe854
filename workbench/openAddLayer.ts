import { type AddLayerStep, useShellUi } from './shellUi';

/** Opens the dialog that adds a layer, or an object inside the 3D model layer. */
export function openAddLayer(step: AddLayerStep = 'layer'): void {
  useShellUi.getState().setAddLayerOpen(true, step);
}
