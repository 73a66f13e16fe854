import { ipcRenderer } from 'electron';
import type { EngineRuntime } from '../../bridge/engine/engineRuntime';
import { type EnginePageSettings, logChannel } from './pageSettings';
import { createPreviewEngine } from './previewEngine';

/** Put before this script by the stand-in shell. */
declare const desktopLink: { readonly engine: EnginePageSettings };

const { engine } = desktopLink;

/** A browser page: no library can be loaded here, and the host keeps the files. */
export const engineRuntime: EngineRuntime = {
  platform: engine.platform,
  arch: engine.arch,
  pid: engine.pid,
  versions: engine.versions,
  setting: (name) => engine.environment[name],
  loadEngine: () =>
    engine.environment.KELVRA_STANDIN_ENGINE === '0' ? null : createPreviewEngine(),
  loadWindowFunctions: () => null,
  readMemory: () => null,
  openLog() {
    if (engine.logFailure) throw new Error(engine.logFailure);
    return (text) => ipcRenderer.send(logChannel, text);
  },
};
