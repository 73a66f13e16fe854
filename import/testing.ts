/*
 * Helpers for the import tests, which share the program's own project and notice stores. A test
 * calls startImporting first, so that the others read a new project and no notices from before.
 */
import type { HostApi } from '../bridge/channels';
import { useProjectStore } from '../document/store/projectStore';
import { useToastStore } from '../ui/notices/toastStore';
import { encodeWav16 } from './media/encodeWav16';

/** Opens an empty filter beside a host that offers just what is given, and clears the notices. */
export function startImporting(host: Partial<HostApi> = {}): void {
  // The cast hides what is missing: a host function that wasn't given is undefined, and calling it
  // throws.
  window.hostApi = host as HostApi;
  useProjectStore.getState().createNewProject('Test');
  useToastStore.getState().clear();
}

export const openProject = () => useProjectStore.getState().project!;
export const assetNames = () => openProject().assets.map(({ name }) => name);
export const noticeTitles = () => useToastStore.getState().items.map(({ title }) => title);

export const pngPicture = (width: number, height = width) =>
  drawnPicture('image/png', width, height);

export async function drawnPicture(
  type: string,
  width: number,
  height: number,
): Promise<Uint8Array<ArrayBuffer>> {
  // Nothing is drawn, so the picture is blank. A type that the browser can't encode comes back as
  // PNG.
  const canvas = new OffscreenCanvas(width, height);
  canvas.getContext('2d');
  return new Uint8Array(await (await canvas.convertToBlob({ type })).arrayBuffer());
}

export async function fetchBytes(url: string): Promise<Uint8Array> {
  return new Uint8Array(await (await fetch(url)).arrayBuffer());
}

/** A very short sound; another number gives other bytes. */
export const wavSound = (sample = 1) => encodeWav16(Int16Array.of(sample), 8000, 1);
