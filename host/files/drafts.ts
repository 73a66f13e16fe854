import { createHash, randomUUID } from 'node:crypto';
import { rmSync } from 'node:fs';
import { open, readdir, rename, rm, writeFile } from 'node:fs/promises';
import { hostname } from 'node:os';
import { dirname, join } from 'node:path';
import { endWithProgram } from '../endWithProgram';

/** In shared folders, another computer's process may have any number. */
const computer = createHash('sha256').update(hostname()).digest('hex').slice(0, 8);
const draftName = /^\.kelvra-([0-9a-f]{8})-(\d+)-[0-9a-f-]{36}\.tmp$/;
const ownDrafts = new Set<string>();

/** Writes the content beside the file and, once it is safely on disk, puts it in the file's place. */
export async function writeByDraft(
  target: string,
  parts: readonly Uint8Array[],
  mode?: number,
): Promise<void> {
  const name = `.kelvra-${computer}-${process.pid}-${randomUUID()}.tmp`;
  const draft = join(dirname(target), name);
  const release = endWithProgram(() => rmSync(draft, { force: true }));
  ownDrafts.add(name);
  try {
    await writeFlushed(draft, parts, mode);
    await rename(draft, target);
  } catch (error) {
    await rm(draft, { force: true }).catch(() => {});
    throw error;
  } finally {
    ownDrafts.delete(name);
    release();
  }
}

/** Removes what killed programs left half-written in a folder. */
export async function removeDeadDrafts(folder: string): Promise<void> {
  const names = await readdir(folder).catch(() => []);
  const dead = names.filter((name) => {
    const [, madeOn, process] = draftName.exec(name) ?? [];
    return madeOn === computer && !ownDrafts.has(name) && !isOtherLiving(Number(process));
  });
  await Promise.all(dead.map((name) => rm(join(folder, name), { force: true }).catch(() => {})));
}

/** Whether a program other than this one has the process number. */
export function isOtherLiving(id: number): boolean {
  if (id === process.pid) return false;
  try {
    return process.kill(id, 0);
  } catch (error) {
    // It lives, but belongs to somebody else.
    return (error as NodeJS.ErrnoException).code === 'EPERM';
  }
}

async function writeFlushed(
  path: string,
  parts: readonly Uint8Array[],
  mode?: number,
): Promise<void> {
  const file = await open(path, 'wx');
  try {
    if (mode !== undefined) await file.chmod(mode & 0o777);
    await writeFile(file, parts);
    await file.sync();
  } finally {
    await file.close();
  }
}
