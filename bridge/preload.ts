import { contextBridge, ipcRenderer } from 'electron';
import { installBridge } from './installBridge';

installBridge(ipcRenderer, (name, api) => contextBridge.exposeInMainWorld(name, api));
