/*
 * Turns the table in `bridgeObjects` into callable objects: each row becomes a function that
 * invokes, sends or subscribes on its channel, according to its kind. Methods that need more than
 * plain forwarding are written by hand and merged over the generated ones.
 */
import { type BridgeMethod, bridgeObjects } from './channels';
import { installCloseGuard } from './closeGuardReplies';
import { type HostLink, subscribe } from './hostLink';
import { type HostReply, openHostReply } from './hostReply';

type AnyFunction = (...args: never[]) => unknown;

/** Hands each bridge object to `expose` under its global name. */
export function installBridge(
  link: HostLink,
  expose: (name: string, api: Record<string, AnyFunction>) => void,
): void {
  const ownMethods: Partial<Record<string, Record<string, AnyFunction>>> = {
    hostApi: {
      notifyDirty: (dirty: unknown) => link.send('window:setDirty', Boolean(dirty)),
      onCloseRequest: installCloseGuard(link),
    },
    kelvraAi: {
      onEvent: (runId: string, callback: (event: unknown) => void) =>
        subscribe(link, `ai:event:${runId}`, callback),
    },
  };
  for (const [name, methods] of Object.entries(bridgeObjects)) {
    const forwarders = Object.entries(methods).map(
      ([method, row]) => [method, forwarder(link, row)] as const,
    );
    // The later spread wins, so a handwritten method replaces a forwarder of the same name. A name
    // without handwritten ones spreads undefined, which adds nothing.
    expose(name, { ...Object.fromEntries(forwarders), ...ownMethods[name] });
  }
}

/**
 * A failure value in a reply becomes a rejection here; a kind that is neither request nor message
 * is treated as a subscription.
 */
function forwarder(link: HostLink, { kind, channel }: BridgeMethod): AnyFunction {
  if (kind === 'request') {
    return async (...args: unknown[]) =>
      openHostReply((await link.invoke(channel, ...args)) as HostReply);
  }
  if (kind === 'message') return (...args: unknown[]) => link.send(channel, ...args);
  return (callback: (payload: unknown) => void) => subscribe(link, channel, callback);
}
