/*
 * Wraps Electron's channels between the host and its pages with typed arguments and a check of who
 * is calling. Requests go through `handle` and are answered with either a result or a failure
 * text; one-way messages go through `onMessage`, and events for a page through `sendTo`. Both
 * incoming kinds look at the sending frame's address before any handler runs.
 */
import { type IpcMainEvent, type IpcMainInvokeEvent, ipcMain, type WebContents } from 'electron';
import { messageOf } from '../base/messageOf';
import type {
  EventChannel,
  EventChannels,
  MessageChannel,
  MessageChannels,
  RequestChannel,
  RequestChannels,
} from '../bridge/channels';
import type { HostReply } from '../bridge/hostReply';
import { isOwnPage } from './pageAddress';

type Handler<C extends RequestChannel> = (
  event: IpcMainInvokeEvent,
  ...args: Parameters<RequestChannels[C]>
) => ReturnType<RequestChannels[C]> | Promise<ReturnType<RequestChannels[C]>>;

const handled = new Set<RequestChannel>();

/** Answers a request channel. What the handler throws reaches the page with its bare message. */
export function handle<C extends RequestChannel>(channel: C, handler: Handler<C>): void {
  handled.add(channel);
  ipcMain.handle(channel, async (event, ...args): Promise<HostReply> => {
    try {
      requireOwnPage(event);
      // Awaiting inside the `try` catches a rejected promise as well as a direct throw.
      return { result: await handler(event, ...(args as Parameters<RequestChannels[C]>)) };
    } catch (error) {
      // The failure is returned because Electron would put words of its own around the message of
      // a rejected handler.
      return { failure: messageOf(error) };
    }
  });
}

export function isHandled(channel: RequestChannel): boolean {
  return handled.has(channel);
}

/** Listens to a one-way channel from the page. */
export function onMessage<C extends MessageChannel>(
  channel: C,
  listener: (event: IpcMainEvent, ...args: MessageChannels[C]) => void,
): void {
  ipcMain.on(channel, (event, ...args) => {
    // A one-way message has no reply to carry a failure, so one from a foreign page is dropped
    // silently.
    if (isOwnPage(event.senderFrame?.url)) listener(event, ...(args as MessageChannels[C]));
  });
}

/**
 * Lets `sendTo` take no payload for a channel declared with undefined, and exactly one for any
 * other.
 */
type Payload<C extends EventChannel> = EventChannels[C] extends undefined
  ? []
  : [payload: EventChannels[C]];

/** Sends an event to one window's page; a page that is gone is skipped. */
export function sendTo<C extends EventChannel>(
  page: WebContents | null | undefined,
  channel: C,
  ...payload: Payload<C>
): void {
  if (page && !page.isDestroyed()) page.send(channel, ...payload);
}

function requireOwnPage(event: IpcMainInvokeEvent): void {
  if (!isOwnPage(event.senderFrame?.url)) {
    throw new Error('Only the pages of this program may call its host.');
  }
}
