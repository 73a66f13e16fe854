import { useShellUi } from '../workbench/shellUi';

/** Selects a row of the layer stack for the Inspector. */
export const select = (id: string) =>
  useShellUi.getState().select({ id, name: id, anchor: 'none', technicalName: id });
