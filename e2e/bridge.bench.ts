import { WebSocket, WebSocketServer } from 'ws';
import { measure } from '../scripts/benchHarness';
import { launchStudio, type Studio } from './launch';

const megabytes = 50;
const echo = new WebSocketServer({ port: 0, host: '127.0.0.1', maxPayload: 0 });
echo.on('connection', (socket) => socket.on('message', (data) => socket.send(data)));
await new Promise((resolve) => echo.once('listening', resolve));
const { port } = echo.address() as { port: number };

/** Hands a page's bytes to the host and takes the same amount back, with the file in between. */
function timeRoundTrip(studio: Studio): Promise<number> {
  return studio.measureInPage(
    async (length) => {
      const api = window.hostApi;
      if (!api) throw new Error('The page has no bridge.');
      const path = `${await api.getPath('userData')}/round-trip`;
      const bytes = new Uint8Array(length).fill(7);
      const start = performance.now();
      await api.writeFile(path, bytes);
      const back = await api.readFile(path);
      if (back.length !== length) throw new Error('Bytes were lost.');
      return performance.now() - start;
    },
    megabytes * 1024 * 1024,
  );
}

async function timeSocket(): Promise<number> {
  const socket = new WebSocket(`ws://127.0.0.1:${port}`, { maxPayload: 0 });
  await new Promise((resolve) => socket.once('open', resolve));
  const start = performance.now();
  const back = new Promise((resolve) => socket.once('message', resolve));
  socket.send(new Uint8Array(megabytes * 1024 * 1024).fill(7));
  await back;
  const end = performance.now();
  socket.close();
  return end - start;
}

const studio = await launchStudio();
await measure(`Bridge: ${megabytes} MB to the host's disk and back, against a plain socket`, {
  ours: () => timeRoundTrip(studio),
  bare: timeSocket,
});
await studio.close();
echo.close();
