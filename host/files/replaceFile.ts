import { randomUUID } from 'node:crypto';
import { constants, rmSync } from 'node:fs';
import { access, open, realpath, rename, rm, stat, writeFile } from 'node:fs/promises';
import { dirname, join } from 'node:path';
import { endWithProgram } from '../endWithProgram';

/**
 * Gives a file new content, creating it when it is missing. The old content stays whole until the
 * new one is safely on disk, so a full disk or a crash never costs the author both.
 */
export async function replaceFile(path: string, bytes: Uint8Array): Promise<void> {
  try {
    await replace(path, bytes);
  } catch (error) {
    throw nameFile(error as NodeJS.ErrnoException, path);
  }
}

async function replace(path: string, bytes: Uint8Array): Promise<void> {
  const target = await realpath(path).catch(ifMissing(path));
  const old = await stat(target).catch(ifMissing(undefined));
  if (old) await access(target, constants.W_OK);
  if (old && !old.isFile()) return writeFile(target, bytes);

  const draft = join(dirname(target), `.kelvra-${randomUUID()}.tmp`);
  const release = endWithProgram(() => rmSync(draft, { force: true }));
  try {
    await writeFlushed(draft, bytes, old?.mode);
    await rename(draft, target);
  } catch (error) {
    await rm(draft, { force: true }).catch(() => {});
    // A folder may refuse new files and still hold one that is ours to write.
    if (old && isRefusal(error)) return writeFile(target, bytes);
    throw error;
  } finally {
    release();
  }
}

async function writeFlushed(path: string, bytes: Uint8Array, mode?: number): Promise<void> {
  const file = await open(path, 'wx');
  try {
    if (mode !== undefined) await file.chmod(mode & 0o777);
    await file.writeFile(bytes);
    await file.sync();
  } finally {
    await file.close();
  }
}

function ifMissing<Value>(value: Value): (error: NodeJS.ErrnoException) => Value {
  return (error) => {
    if (error.code === 'ENOENT') return value;
    throw error;
  };
}

/** The system names the draft, or no file at all; an author knows only the file that was to be saved. */
function nameFile(error: NodeJS.ErrnoException, path: string): Error {
  const [reason] = error.message.split(', ');
  const named = new Error(`${reason}, write '${path}'`, { cause: error });
  return Object.assign(named, { code: error.code });
}

function isRefusal(error: unknown): boolean {
  return ['EACCES', 'EPERM'].includes((error as NodeJS.ErrnoException).code ?? '');
}
