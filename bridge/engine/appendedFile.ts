import { mkdirSync, openSync, writeSync } from 'node:fs';
import { dirname } from 'node:path';

/** Opens a text file to append to, making its folders. */
export function openAppendedFile(path: string): (text: string) => void {
  mkdirSync(dirname(path), { recursive: true });
  const file = openSync(path, 'a');
  return (text) => {
    writeSync(file, text);
  };
}
