import type { Unsubscribe } from './channels';
import type { HostLink } from './hostLink';
import type { CloseGuardHandler, CloseGuardRequest } from './hostRecords';

/** The page's side of the close guard: answers each of the host's questions with its handler. */
export function installCloseGuard(link: HostLink) {
  return (handler: CloseGuardHandler): Unsubscribe => {
    const answer = async (_event: unknown, { requestId, action }: CloseGuardRequest) => {
      // Lets the current task end first, so that the handler sees settled state.
      await new Promise((resolve) => setTimeout(resolve, 0));
      try {
        const result = await handler(action);
        link.send('window:closeGuardReply', requestId, result ?? null);
      } catch (error) {
        console.error('The close guard failed:', error);
        link.send('window:closeGuardReply', requestId, null);
      }
    };
    link.on('window:closeGuard', answer);
    link.send('window:closeGuardReady', true);
    return () => {
      link.off('window:closeGuard', answer);
      link.send('window:closeGuardReady', false);
    };
  };
}
