import { join } from 'node:path';
import { app, type NativeImage, nativeImage } from 'electron';

export function loadAppIcon(): NativeImage | undefined {
  const beside = app.getAppPath();
  const places = [
    join(beside, 'build', 'icon.ico'),
    join(beside, 'build', 'icon.png'),
    join(beside, 'public', 'logo.png'),
    join(process.resourcesPath ?? beside, 'icon.ico'),
  ];
  return places.map((path) => nativeImage.createFromPath(path)).find((image) => !image.isEmpty());
}

/** Found once, when the host loads; most systems then show it on every window. */
export const appIcon = loadAppIcon();
