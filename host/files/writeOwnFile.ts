import { rmSync, writeFileSync } from 'node:fs';

/** Writes a file that only its owner may read, also in place of one that others could. */
export function writeOwnFile(path: string, content: string | Uint8Array): void {
  rmSync(path, { force: true });
  writeFileSync(path, content, { mode: 0o600, flag: 'wx' });
}
