import { asObject, finiteOr, isObject, stringOr } from '../../base/json';
import type { HostApi } from '../../bridge/channels';
import { hostBridge } from '../../bridge/hostBridge';
import { writeLargeFile } from '../../bridge/writeLargeFile';
import { crc32 } from '../package/zip/crc32';
import { type ProjectFileContents, readProjectFile, writeProjectFile } from './projectFile';
import { getUserDataFolder, joinUserDataPath } from './userDataFolder';

export interface RecoveryMeta {
  /** When the work stood like this, in milliseconds since the epoch. */
  readonly savedAt: number;
  readonly name: string;
  /** The project file that the work belongs to; null when it was never saved. */
  readonly sourcePath: string | null;
}

export type RecoveredProject = ProjectFileContents & { readonly meta: RecoveryMeta };

interface RecoveryFiles {
  readonly host: HostApi;
  readonly project: string;
  readonly meta: string;
  readonly lastSave: string;
}

/** What a project file holds once its save is through; noted before, since a program can end between. */
interface SaveNote {
  readonly path: string;
  /** When the saved work stood like this. */
  readonly at: number;
  readonly length: number;
  readonly sum: number;
}

/** Keeps a copy of unsaved work. False means that it failed; nothing is thrown. */
export function writeRecoverySnapshot(
  project: ProjectFileContents,
  sourcePath: string | null | undefined,
  savedAt = Date.now(),
): Promise<boolean> {
  return inTurn(async () => {
    const files = await recoveryFiles('writeFile');
    if (!files) return false;
    const meta: RecoveryMeta = {
      savedAt,
      name: project.name,
      sourcePath: sourcePath ?? null,
    };
    const parts = await writeProjectFile(project);
    // With another project's path beside it, the next save of this work would overwrite that file.
    if (!belongTogether(await readMeta(files), meta)) await clear(files);
    await writeLargeFile(files.host, files.project, parts);
    await files.host.writeFile(files.meta, new TextEncoder().encode(JSON.stringify(meta)));
    return true;
  }, false);
}

/** The work that was left unsaved, or nothing. */
export function readRecoverySnapshot(): Promise<RecoveredProject | undefined> {
  return inTurn(async () => {
    const files = await recoveryFiles('readFile');
    const meta = files && (await readMeta(files));
    if (!meta) return undefined;
    if (await isInItsFile(files, meta)) {
      await clear(files);
      return undefined;
    }
    const project = await readProjectFile(await files.host.readFile(files.project));
    return { ...project, meta };
  }, undefined);
}

/** To be called before a save writes its file. A note that can't be made is no reason not to save. */
export async function noteSave(
  path: string,
  parts: readonly Uint8Array[],
  at: number,
): Promise<void> {
  const files = await recoveryFiles('writeFile');
  const note: SaveNote = { path, at, ...fingerprint(parts) };
  const text = new TextEncoder().encode(JSON.stringify(note));
  await files?.host.writeFile(files.lastSave, text).catch(() => {});
}

/** Forgets the snapshot; its project copy stays on disk until the next one replaces it. */
export function clearRecoverySnapshot(): Promise<void> {
  return inTurn(async () => {
    const files = await recoveryFiles('writeFile');
    if (files) await clear(files);
  }, undefined);
}

let lastJob: Promise<unknown> = Promise.resolve();

/** Settles once all that was asked for so far is on disk. */
export const recoverySettled = (): Promise<unknown> => lastJob;

/**
 * One job at a time: a snapshot still being written when its project is saved must not appear after
 * the save has cleared it. A failed job gives the fallback.
 */
function inTurn<T>(job: () => Promise<T>, fallback: T): Promise<T> {
  const result = lastJob.then(job).catch(() => fallback);
  lastJob = result;
  return result;
}

async function recoveryFiles(needed: 'readFile' | 'writeFile'): Promise<RecoveryFiles | undefined> {
  const host = hostBridge();
  const folder = host?.[needed] && (await getUserDataFolder());
  if (!host || !folder) return undefined;
  return {
    host,
    project: joinUserDataPath(folder, 'recovery.kelvraproj'),
    meta: joinUserDataPath(folder, 'recovery.json'),
    lastSave: joinUserDataPath(folder, 'last-save.json'),
  };
}

async function readMeta({ host, meta }: RecoveryFiles): Promise<RecoveryMeta | undefined> {
  try {
    const stored: unknown = JSON.parse(new TextDecoder().decode(await host.readFile(meta)));
    if (!isObject(stored)) return undefined;
    return {
      savedAt: finiteOr(stored.savedAt, 0),
      name: stringOr(stored.name),
      sourcePath: stringOr(stored.sourcePath, null),
    };
  } catch {
    return undefined;
  }
}

/** Whether a save that went through had already taken the work that the copy holds. */
async function isInItsFile({ host, lastSave }: RecoveryFiles, meta: RecoveryMeta) {
  try {
    const note = asObject(JSON.parse(new TextDecoder().decode(await host.readFile(lastSave))));
    if (meta.savedAt > finiteOr(note.at, 0)) return false;
    const { length, sum } = fingerprint([await host.readFile(stringOr(note.path))]);
    return length === note.length && sum === note.sum;
  } catch {
    return false;
  }
}

/** A project file ends with the sums of all that it holds, so its end tells it from any other. */
function fingerprint(parts: readonly Uint8Array[]): Pick<SaveNote, 'length' | 'sum'> {
  const length = parts.reduce((sum, part) => sum + part.length, 0);
  let sum = 0;
  let start = 0;
  for (const part of parts) {
    sum = crc32(part.subarray(Math.max(0, length - 2 ** 20 - start)), sum);
    start += part.length;
  }
  return { length, sum };
}

function belongTogether(stored: RecoveryMeta | undefined, meta: RecoveryMeta): boolean {
  return stored?.name === meta.name && stored.sourcePath === meta.sourcePath;
}

async function clear({ host, meta }: RecoveryFiles): Promise<void> {
  await host.writeFile(meta, new Uint8Array());
}
