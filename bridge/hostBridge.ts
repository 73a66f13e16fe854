import type { HostApi } from './channels';

/** The host bridge; nothing in a plain browser. */
export function hostBridge(): HostApi | undefined {
  return typeof window === 'undefined' ? undefined : window.hostApi;
}
