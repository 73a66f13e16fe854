import { createHash } from 'node:crypto';
import { access, type FileHandle, mkdir, open, readdir, readFile, rm } from 'node:fs/promises';
import { join } from 'node:path';
import { asObject, stringOr } from '../../base/json';
import { writeByDraft } from './drafts';

/** One folder for each file that is being written: its old content, and what is to become of it. */
const keptFolder = 'unfinished-saves';

/**
 * Writes over a file where no other may take its place. Its old content is kept whole in the given
 * folder until the new one is on disk, and comes back when the write fails.
 */
export async function writeInPlace(
  target: string,
  parts: readonly Uint8Array[],
  keepIn: string,
): Promise<void> {
  const file = await open(target, 'r+');
  try {
    const kept = join(keepIn, keptFolder, digest(target).slice(0, 16));
    const old = await keepOld(kept, file);
    const note = { target, newContent: digest(...parts) };
    await writeByDraft(join(kept, 'note.json'), [Buffer.from(JSON.stringify(note))]);
    try {
      await overwrite(file, parts);
    } catch (error) {
      await overwrite(file, [old]);
      await forget(kept);
      throw error;
    }
    await forget(kept);
  } finally {
    await file.close();
  }
}

/** Puts back the files that an earlier run was killed in the middle of. */
export async function restoreUnfinished(keepIn: string): Promise<void> {
  const folder = join(keepIn, keptFolder);
  for (const name of await readdir(folder).catch(() => [])) {
    await restore(join(folder, name)).catch((error: unknown) => {
      console.error('A file could not be put back after a broken save:', error);
    });
  }
}

async function restore(kept: string): Promise<void> {
  const text = await readFile(join(kept, 'note.json'), 'utf8').catch(() => undefined);
  // Without its note the copy was still being made, and the file itself is whole.
  if (text === undefined) return forget(kept);
  const { target, newContent } = asObject(JSON.parse(text));
  const file = await open(stringOr(target), 'r+');
  try {
    const isDone = digest(await file.readFile()) === newContent;
    if (!isDone) await overwrite(file, [await readFile(join(kept, 'old'))]);
  } finally {
    await file.close();
  }
  await forget(kept);
}

/** A copy that is there already is from a save that broke off: what the file holds now is worth less. */
async function keepOld(kept: string, file: FileHandle): Promise<Uint8Array> {
  const copy = join(kept, 'old');
  const isKept = await access(join(kept, 'note.json')).then(
    () => true,
    () => false,
  );
  if (isKept) return readFile(copy);
  const old = await file.readFile();
  await mkdir(kept, { recursive: true });
  await writeByDraft(copy, [old]);
  return old;
}

/** The length follows last, so that old content can still be put back on a full disk. */
async function overwrite(file: FileHandle, parts: readonly Uint8Array[]): Promise<void> {
  let end = 0;
  for (const bytes of parts) {
    for (let done = 0; done < bytes.length; ) {
      const length = Math.min(bytes.length - done, 2 ** 26);
      const { bytesWritten } = await file.write(bytes, done, length, end);
      done += bytesWritten;
      end += bytesWritten;
    }
  }
  await file.truncate(end);
  await file.sync();
}

async function forget(kept: string): Promise<void> {
  // First the note: without it, the rest means nothing.
  await rm(join(kept, 'note.json'), { force: true });
  await rm(kept, { recursive: true, force: true });
}

function digest(...parts: readonly (string | Uint8Array)[]): string {
  const hash = createHash('sha256');
  for (const part of parts) hash.update(part);
  return hash.digest('hex');
}
