/*
 * Exposes the forwarding objects and the engine bridge to the page through Electron's context
 * bridge, both over `ipcRenderer`.
 */
import { contextBridge, ipcRenderer } from 'electron';
import { engineRuntime } from '#engine-runtime';
import { createEngineBridge } from './engine/engineBridge';
import { installBridge } from './installBridge';

installBridge(ipcRenderer, (name, api) => contextBridge.exposeInMainWorld(name, api));
contextBridge.exposeInMainWorld('kelvraNative', createEngineBridge(engineRuntime, ipcRenderer));
