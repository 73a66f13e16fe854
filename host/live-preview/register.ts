/*
 * Connects the page's live preview channels to one `LivePreviewServer` that the whole process
 * shares. Channels that act on the server run inside `attempt`, which turns a failure into a
 * `CallResult` instead of a rejected call; the ones that only ask return their value directly.
 * Registering also hands the server to `backgroundServers`.
 */
import type { CallResult, DeviceRecord } from '../../bridge/hostRecords';
import { setLivePreviewServer } from '../backgroundServers';
import { failureMessage } from '../failureMessage';
import { handle, sendTo } from '../ipc';
import { getMainPage } from '../windows';
import type { ConnectedDevice } from './connectedDevices';
import { LivePreviewServer } from './livePreviewServer';

let sharedServer: LivePreviewServer | undefined;

export function getLivePreviewServer(): LivePreviewServer {
  // Made at the first request for it; later callers get the same server with its devices and
  // handlers.
  sharedServer ??= new LivePreviewServer();
  return sharedServer;
}

export function registerLivePreviewHandlers(): void {
  const server = getLivePreviewServer();
  setLivePreviewServer(server);
  handle('livePreview:startServer', (_event, projectName) =>
    attempt('start live preview server', async () => {
      // The result decides the log line alone. The steps after it run on a repeated start too, so
      // a second call with another project name still sets that name.
      if (await server.start()) console.log('[Main] Live preview server started');
      // The page is looked up for each clip, so a clip reaches the main page of that moment, not
      // the one that started the server.
      server.setBlendshapeClipHandler((clip) =>
        sendTo(getMainPage(), 'livePreview:blendshapeClip', clip),
      );
      server.setProjectName(projectName);
    }),
  );
  handle('livePreview:stopServer', () =>
    attempt('stop live preview server', async () => {
      await server.stop();
      console.log('[Main] Live preview server stopped');
    }),
  );
  handle('livePreview:getStatus', () => server.getStatus());
  handle('livePreview:getDevices', () => server.getConnectedDevices().map(deviceRecord));
  handle('livePreview:getProfiling', () => server.getLastProfiling() ?? null);
  handle('livePreview:broadcastPreview', (_event, path, name, type) =>
    attempt('broadcast preview', () => server.broadcastPreview(path, name, type)),
  );
  handle('livePreview:broadcastParameterChange', (_event, parameter, value) =>
    attempt('broadcast parameter change', () => server.broadcastParameterChange(parameter, value)),
  );
  handle('livePreview:broadcastClear', () =>
    attempt('broadcast clear', () => server.broadcastClear()),
  );
}

async function attempt(what: string, act: () => unknown): Promise<CallResult> {
  try {
    // Awaiting inside the `try` catches both a direct throw and a rejected promise, as `act` may
    // be either kind.
    await act();
    return { success: true };
  } catch (error) {
    console.error(`[Main] Failed to ${what}:`, error);
    return { success: false, error: failureMessage(error) };
  }
}

function deviceRecord(device: ConnectedDevice): DeviceRecord {
  const { deviceName, osVersion, connectedAt, kind, profiling } = device;
  return {
    deviceName,
    osVersion,
    connectedAt: connectedAt.toISOString(),
    kind,
    profiling: profiling ?? null,
  };
}
