import type { HostMessage, LinkSettings, PageMessage } from '../linkMessages';
import { PacketReader, writePacket } from '../wire';

/** Put before this script by the host; the page's own code can't see it. */
declare const desktopLink: LinkSettings;

export const platform = desktopLink.platform;

const ownHost = location.hostname.endsWith('.localhost') ? location.host : 'desktop.localhost';
const socket = new WebSocket(`ws://${ownHost}${desktopLink.socket}`);
socket.binaryType = 'arraybuffer';

const opened = new Promise((resolve) => socket.addEventListener('open', resolve, { once: true }));
const listeners = new Set<(message: HostMessage) => void>();
const reader = new PacketReader();

socket.addEventListener('message', ({ data }: MessageEvent<string | ArrayBuffer>) => {
  const packet = reader.read(data);
  if (packet) for (const listener of [...listeners]) listener(packet.value as HostMessage);
});

export function onHostMessage(listener: (message: HostMessage) => void): void {
  listeners.add(listener);
}

export function post(message: PageMessage): void {
  const parts: (string | Uint8Array)[] = [];
  writePacket(message, (part) => parts.push(part));
  const send = () => {
    for (const part of parts) socket.send(part as string | Uint8Array<ArrayBuffer>);
  };
  if (socket.readyState === WebSocket.CONNECTING) opened.then(send);
  else if (socket.readyState === WebSocket.OPEN) send();
}
