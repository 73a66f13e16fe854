/*
 * Delivers a channel's messages as bare payloads, without Electron's event.
 */
import type { IpcRenderer } from 'electron';
import type { Unsubscribe } from './channels';

/** The channels as a window's page reaches them. */
export type HostLink = Pick<IpcRenderer, 'invoke' | 'send' | 'on' | 'off'>;

export function subscribe(
  link: HostLink,
  channel: string,
  callback: (payload: never) => void,
): Unsubscribe {
  // Kept in a constant because `off` must get the same function that `on` got.
  const listener = (_event: unknown, payload: unknown) => callback(payload as never);
  link.on(channel, listener);
  return () => {
    link.off(channel, listener);
  };
}
