/*
 * Supplies the bridge with what needs Node: environment settings, the engine library, the Windows
 * window functions and the process's memory.
 */
import { dirname, join } from 'node:path';
import { createPreviewEngine } from '../../platform/engine/previewEngine';
import { openAppendedFile } from './appendedFile';
import { bindEngineLibrary } from './bindEngineLibrary';
import { bindUser32 } from './bindUser32';
import type { EngineRuntime } from './engineRuntime';
import { findEngineLibrary, listFolderInPath } from './findEngineLibrary';

const mebibyte = 1024 * 1024;

/** The real shell's privileged layer: a Node process with the page's document. */
export const engineRuntime: EngineRuntime = {
  platform: process.platform,
  arch: process.arch,
  pid: process.pid,
  versions: process.versions,
  setting: (name) => process.env[name],

  loadEngine() {
    // Electron adds this property to process; under plain Node it is absent, and one folder is
    // searched instead of two.
    const { resourcesPath } = process as { resourcesPath?: string };
    const folders = [join(__dirname, '..', '..'), ...(resourcesPath ? [resourcesPath] : [])];
    const file = findEngineLibrary(process.platform, process.arch, folders);
    // Without a library file the preview engine takes over, unless the variable is exactly '0':
    // then there is no engine at all.
    if (!file) return process.env.KELVRA_STANDIN_ENGINE === '0' ? null : createPreviewEngine();
    // Has to come before binding, because Windows looks through PATH for the DLLs a library
    // depends on.
    if (process.platform === 'win32') listFolderInPath(dirname(file));
    return bindEngineLibrary(file);
  },

  loadWindowFunctions: () => (process.platform === 'win32' ? bindUser32() : null),

  readMemory() {
    // Node reports bytes: 52428800 becomes 50 MiB.
    const { rss, heapUsed, external, arrayBuffers } = process.memoryUsage();
    return {
      rssMiB: rss / mebibyte,
      heapMiB: heapUsed / mebibyte,
      externalMiB: external / mebibyte,
      arrayBuffersMiB: arrayBuffers / mebibyte,
    };
  },

  openLog: openAppendedFile,
};
