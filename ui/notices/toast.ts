import type { ToastSeverity } from './toastRecord';
import { useToastStore } from './toastStore';

const raise = (severity: ToastSeverity) => (title: string, detail?: string) =>
  useToastStore.getState().push({ severity, title, detail });

/** Raises and clears notices from anywhere in the page. */
export const toast = {
  info: raise('info'),
  success: raise('success'),
  error: raise('error'),
  dismiss: (id: number) => useToastStore.getState().dismiss(id),
  /** For what starts anew, as a save or an export: what went wrong before is done with. */
  clearErrors: () => useToastStore.getState().dismissSeverity('error'),
};
