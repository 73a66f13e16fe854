/*
 * Routes what pages send to the host's code. A request goes to the one handler kept for its
 * channel and the result goes back to the caller, while a plain send is emitted as an event, which
 * may have several listeners or none.
 */
import { EventEmitter } from 'node:events';

type Listener = (event: never, ...args: never[]) => unknown;

const handlers = new Map<string, Listener>();

class IpcMain extends EventEmitter {
  handle(channel: string, listener: Listener): void {
    if (handlers.has(channel)) {
      throw new Error(`Attempted to register a second handler for '${channel}'`);
    }
    handlers.set(channel, listener);
  }

  removeHandler(channel: string): void {
    handlers.delete(channel);
  }
}

export const ipcMain = new IpcMain();

export async function receiveRequest(
  event: object,
  channel: string,
  args: readonly unknown[],
): Promise<unknown> {
  // As the function is async, a missing handler and one that throws at once both become a rejected
  // promise, so the caller has one failure path.
  const handler = handlers.get(channel);
  if (!handler) throw new Error(`No handler registered for '${channel}'`);
  return handler(event as never, ...(args as never[]));
}

export function receiveSend(event: object, channel: string, args: readonly unknown[]): void {
  ipcMain.emit(channel, event, ...args);
}
