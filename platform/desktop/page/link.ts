import type { HostMessage, LinkSettings, PageMessage } from '../linkMessages';
import { PacketReader, writePacket } from '../wire';

/** Put before this script by the host; the page's own code can't see it. */
declare const desktopLink: LinkSettings;

export const platform = desktopLink.platform;

const ownHost = location.hostname.endsWith('.localhost') ? location.host : 'desktop.localhost';
const socket = new WebSocket(`ws://${ownHost}${desktopLink.socket}`);
socket.binaryType = 'arraybuffer';

const opened = new Promise((resolve) => socket.addEventListener('open', resolve, { once: true }));
type HostListener = (message: HostMessage, byteData: readonly Uint8Array[]) => void;

const listeners = new Set<HostListener>();
const reader = new PacketReader();

socket.addEventListener('message', ({ data }: MessageEvent<string | ArrayBuffer>) => {
  const packet = reader.read(typeof data === 'string' ? data : new Uint8Array(data));
  if (!packet) return;
  for (const listener of [...listeners]) listener(packet.value as HostMessage, packet.parts);
});

export function onHostMessage(listener: HostListener): void {
  listeners.add(listener);
}

type Piece = string | Uint8Array<ArrayBuffer>;

/** The socket copies what it is given at once: it gets no more than this before the page draws again. */
const sendAheadLimit = 4 * 2 ** 20;
let sent: Promise<unknown> = opened;

/** Byte data must stay as it is until it has left. */
export function post(message: PageMessage): void {
  const pieces: Piece[] = [];
  writePacket(message, (piece) => pieces.push(piece as Piece));
  sent = sent.then(() => send(pieces));
}

async function send(pieces: readonly Piece[]): Promise<void> {
  for (const piece of pieces) {
    socket.send(piece);
    while (socket.bufferedAmount > sendAheadLimit && socket.readyState === WebSocket.OPEN) {
      await new Promise((resolve) => setTimeout(resolve));
    }
  }
}
