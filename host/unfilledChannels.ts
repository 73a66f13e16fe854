import { bridgeObjects } from '../bridge/channels';
import { handle, isHandled } from './ipc';

/** A service that this build lacks says so, where a silent channel would look like a fault. */
export function answerUnfilledChannels(): void {
  const methods = Object.values(bridgeObjects).flatMap((methods) => Object.values(methods));
  for (const { kind, channel } of methods) {
    if (kind !== 'request' || isHandled(channel)) continue;
    handle(channel, () => {
      throw new Error('This function is not available in this build.');
    });
  }
}
