export function fileBaseName(path: string): string {
  return path.slice(Math.max(path.lastIndexOf('/'), path.lastIndexOf('\\')) + 1);
}

/** With forward slashes, and without a leading "./". */
export function normaliseFilePath(path: string): string {
  return path.replaceAll('\\', '/').replace(/^\.\//, '');
}

/** The path without a final ".png" or the like. */
export function withoutExtension(path: string): string {
  return path.replace(/\.[^./\\]+$/, '');
}

/** The file name without folder and extension. */
export function fileStem(path: string): string {
  return withoutExtension(fileBaseName(path));
}

/** The package path as manifests name it: files lie under "assets/" whether they say so or not. */
export function withoutAssetsFolder(path: string): string {
  return path.replace(/^assets\//, '');
}
