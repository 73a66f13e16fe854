import { isPort } from '../isPort';

/** Where phones look for the editor when nothing has told them otherwise. */
export const livePreviewDefaultPort = 47831;

/** The one web origin that may use the server: "chrome-extension://" and the extension's identifier. */
export const previewExtensionOrigin = process.env.KELVRA_PREVIEW_EXTENSION_ORIGIN || undefined;

/** 0 takes any free port, so that programs side by side don't fight for one. */
export function livePreviewPort(setting = process.env.KELVRA_PREVIEW_PORT): number {
  const port = Number(setting || livePreviewDefaultPort);
  return isPort(port) ? port : livePreviewDefaultPort;
}
