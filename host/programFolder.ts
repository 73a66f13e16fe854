import { join } from 'node:path';

/** Where the files shipped beside the program lie: its resources when installed, else the checkout. */
export function programFolder(): string {
  const installed = process.resourcesPath && !process.defaultApp;
  return installed ? process.resourcesPath : process.cwd();
}

/** Path of an executable that ships with the program. */
export function shippedExecutable(fileName: string): string {
  return join(programFolder(), 'bin', fileName);
}
