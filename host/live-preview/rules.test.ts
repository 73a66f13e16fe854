/*
 * Checks four rules of the live preview: which network address is picked, which Host headers mean
 * this machine, when a silent peer is dropped and when a missed delivery counts as a failure. The
 * first two are tables of input and expected result. The other two register peers through `join`,
 * whose sockets are plain objects, so a test can set their state and fire their events by hand;
 * the server itself is never started.
 */
import type { NetworkInterfaceInfo } from 'node:os';
import { expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { ConnectedDevices } from './connectedDevices';
import { pickLanAddress } from './lanAddress';
import { LivePreviewServer } from './livePreviewServer';
import { isOwnHost } from './ownHost';

vi.spyOn(console, 'log').mockImplementation(() => undefined);

test.each([
  [
    'the wireless adapter before a container bridge',
    { docker0: '172.17.0.1', en0: '10.0.0.7' },
    '10.0.0.7',
  ],
  ['the first of equals', { eth0: '10.0.0.1', eth1: '10.0.0.2' }, '10.0.0.1'],
  ['a bridge when there is nothing else', { docker0: '172.17.0.1' }, '172.17.0.1'],
  ['no link-local address', { en0: '169.254.10.2' }, undefined],
  ['no tunnel with a public address', { utun3: '8.8.8.8' }, undefined],
])('picks %s', (_name, addresses, expected) => {
  // Rebuilds the shape that `os.networkInterfaces()` returns, a list of addresses under each
  // adapter's name. The order of the table's keys is kept, and the "first of equals" case relies
  // on it.
  const interfaces = Object.entries(addresses).map(([name, address]) => [
    name,
    [{ address, family: 'IPv4', internal: false } as NetworkInterfaceInfo],
  ]);
  expect(pickLanAddress(Object.fromEntries(interfaces))).toBe(expected);
});

test.each([
  ['192.168.1.20:47831', true],
  ['[fe80::1%25en0]:47831', true],
  ['localhost', true],
  ['Anna-Mac.local.:47831', true],
  ['anna-mac', true],
  ['anna-mac.evil.example:47831', false],
  ['127.0.0.1.evil.example', false],
  [undefined, false],
])('the host %s is this machine: %s', (host, isOwn) => {
  // The machine's name is passed in, so the result doesn't depend on the computer that runs the
  // test. Names are compared whole: one that merely begins with the machine's name or with an IP
  // address is refused.
  expect(isOwnHost(host, 'Anna-Mac.local')).toBe(isOwn);
});

/** Registers a peer whose socket is a stand-in. */
function join(devices: ConnectedDevices, deviceName: string, kind?: string) {
  // Holds the listeners that `accept` attaches, one for each event name, so they can be called
  // without a connection.
  const listeners: Record<string, (...args: unknown[]) => void> = {};
  const socket = {
    readyState: WebSocket.OPEN as number,
    on: (event: string, listener: () => void) => {
      listeners[event] = listener;
    },
    send: vi.fn(),
    ping: vi.fn(),
    terminate: vi.fn(),
  };
  devices.accept(socket as unknown as WebSocket, { headers: {} } as never);
  // `JSON.stringify` leaves out an undefined `kind`, so a peer joined without one announces none.
  listeners.message?.(JSON.stringify({ type: 'device_info', deviceName, kind }));
  return { socket, pong: () => listeners.pong?.() };
}

test('a peer that leaves a protocol ping unanswered is dropped at the next', () => {
  const devices = new ConnectedDevices('Studio', undefined);
  const [silent, living] = [join(devices, 'Silent'), join(devices, 'Living')];
  // The first check pings both peers and only one answers. The second finds the other's ping still
  // open and drops that peer.
  devices.checkAlive();
  living.pong();
  devices.checkAlive();
  expect(devices.list().map(({ deviceName }) => deviceName)).toEqual(['Living']);
  expect(silent.socket.terminate).toHaveBeenCalledOnce();
});

test('only a phone that misses the filter fails the send', () => {
  const server = new LivePreviewServer();
  // The cast reaches the server's own device list, so peers can join without a network.
  const { devices } = server as unknown as { devices: ConnectedDevices };
  const browser = join(devices, 'Chrome', 'browser').socket;
  const phone = join(devices, 'iPhone').socket;
  // The browser misses this message and the phone gets it, so the call must not throw.
  browser.readyState = WebSocket.CLOSING;
  server.broadcastPreview('a', 'A', 'effect');
  // Now the roles are swapped: one of two is reached, but the one left out is a phone, so the send
  // fails.
  [browser.readyState, phone.readyState] = [WebSocket.OPEN, WebSocket.CLOSED];
  expect(() => server.broadcastPreview('a', 'A', 'effect')).toThrow(
    'Delivered to 1/2 device(s): Chrome. Missed: iPhone (socket is closed, not open).',
  );
  // With nobody reached, the error names the browser as well.
  browser.readyState = WebSocket.CLOSED;
  expect(() => server.broadcastClear()).toThrow(
    'None of the 2 connected device(s) received the message: Chrome (socket is closed, not open), iPhone (socket is closed, not open)',
  );
});
