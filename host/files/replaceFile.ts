import { constants } from 'node:fs';
import { access, realpath, stat, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { removeDeadDrafts, writeByDraft } from './drafts';
import { writeInPlace } from './writeInPlace';

/**
 * Gives a file new content, creating it when it is missing. The old content stays whole until the
 * new one is safely on disk, so a full disk or a crash never costs the author both; where the file's
 * own folder has no room for two, the old one is kept in `keepIn`.
 */
export async function replaceFile(
  path: string,
  parts: readonly Uint8Array[],
  keepIn: string,
): Promise<void> {
  try {
    await replace(path, parts, keepIn);
  } catch (error) {
    throw nameFile(error as NodeJS.ErrnoException, path);
  }
}

async function replace(path: string, parts: readonly Uint8Array[], keepIn: string): Promise<void> {
  const target = await realpath(path).catch(ifMissing(path));
  const old = await stat(target).catch(ifMissing(undefined));
  if (old) await access(target, constants.W_OK);
  if (old && !old.isFile()) return writeFile(target, parts);

  await removeDeadDrafts(dirname(target));
  try {
    await writeByDraft(target, parts, old?.mode);
  } catch (error) {
    // A folder may refuse new files and still hold one that is ours to write.
    if (old && isRefusal(error)) return writeInPlace(target, parts, keepIn);
    throw error;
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

/** Windows says "busy" of a file that another program holds open. */
function isRefusal(error: unknown): boolean {
  return ['EACCES', 'EPERM', 'EBUSY'].includes((error as NodeJS.ErrnoException).code ?? '');
}
