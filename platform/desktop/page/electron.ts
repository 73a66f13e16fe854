/** The part of the `electron` module that a window's bridge script sees. */
import type * as Electron from 'electron';
import './windowFrame';
import { onHostMessage, post } from './link';

type Listener = (event: unknown, ...args: unknown[]) => void;

const listeners = new Map<string, Set<Listener>>();
/**
 * Calls without an answer so far, by the id that the reply or refusal brings back.
 */
const waiting = new Map<number, { resolve(value: unknown): void; reject(error: Error): void }>();
/** Byte data that a reply brought: nobody else holds it, so it may cross to the page uncopied. */
const unshared = new WeakSet<Uint8Array>();
let lastId = 0;

onHostMessage((message, byteData) => {
  if (message.kind === 'event') {
    // The group is copied first, so a listener that removes itself or adds another doesn't change
    // who hears this event.
    for (const listener of [...(listeners.get(message.channel) ?? [])]) {
      listener({}, ...message.args);
    }
  } else if (message.kind === 'reply' || message.kind === 'refusal') {
    const call = waiting.get(message.id);
    waiting.delete(message.id);
    // Marked before the call is resolved, so that `cross` finds the mark when the result goes on
    // to the page.
    for (const bytes of byteData) unshared.add(bytes);
    if (message.kind === 'reply') call?.resolve(message.result);
    else call?.reject(new Error(`Error invoking remote method: ${message.message}`));
  }
});

export const ipcRenderer = {
  invoke(channel: string, ...args: unknown[]): Promise<unknown> {
    lastId += 1;
    const id = lastId;
    return new Promise((resolve, reject) => {
      // Entered before posting, so the answer always finds its call.
      waiting.set(id, { resolve, reject });
      post({ kind: 'invoke', id, channel, args });
    });
  },

  send(channel: string, ...args: unknown[]): void {
    post({ kind: 'send', channel, args });
  },

  on(channel: string, listener: Listener) {
    const group = listeners.get(channel) ?? new Set();
    // A group is a set: the same listener added twice is called once, and one `off` removes it.
    listeners.set(channel, group.add(listener));
    return ipcRenderer;
  },

  off(channel: string, listener: Listener) {
    listeners.get(channel)?.delete(listener);
    return ipcRenderer;
  },
};

/** The page gets copies only, as from the real shell, where both sides are separate worlds. */
export const contextBridge: Pick<Electron.ContextBridge, 'exposeInMainWorld'> = {
  exposeInMainWorld(key, api) {
    // A property defined this way can't be written or redefined, so the page can't swap it, and
    // exposing a second value under the same key throws.
    Object.defineProperty(window, key, { value: Object.freeze(cross(api)), enumerable: true });
  },
};

function cross(value: unknown): unknown {
  if (typeof value === 'function') {
    // Arguments are copied on the way in, results and thrown errors on the way out. A callback
    // among the arguments is wrapped in turn, so what it is called with is copied too.
    return (...args: unknown[]) => {
      try {
        return cross(value(...args.map(cross)));
      } catch (error) {
        throw cross(error);
      }
    };
  }
  // Elements pass as they are, since `structuredClone` throws on DOM nodes.
  if (typeof value !== 'object' || value === null || value instanceof Element) return value;
  if (value instanceof Promise) {
    return value.then(cross, (error: unknown) => Promise.reject(cross(error)));
  }
  // Only the message crosses; the error's class, stack and further fields stay behind.
  if (value instanceof Error) return new Error(value.message);
  // `delete` asks for the mark and removes it in one step. The first crossing hands over the array
  // itself; from then on the page holds it, so a second crossing makes a copy.
  if (value instanceof Uint8Array) return unshared.delete(value) ? value : value.slice();
  if (Array.isArray(value)) return value.map(cross);
  // Plain objects are rebuilt member by member because they may hold functions, which
  // `structuredClone` refuses. Others, such as a Map or a Date, are cloned whole.
  const isPlain = [Object.prototype, null].includes(Object.getPrototypeOf(value));
  if (!isPlain) return structuredClone(value);
  return Object.fromEntries(Object.entries(value).map(([key, member]) => [key, cross(member)]));
}
