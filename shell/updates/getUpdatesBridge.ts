import type { UpdatesApi } from '../../bridge/channels';

/** The host's update service, where there is one. */
export function getUpdatesBridge(): UpdatesApi | undefined {
  return typeof window === 'undefined' ? undefined : window.kelvraUpdates;
}
