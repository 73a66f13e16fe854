import { existsSync, mkdtempSync, rmSync } from 'node:fs';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { endWithProgram } from './endWithProgram';

const everything = { recursive: true, force: true, maxRetries: 3 } as const;

let sharedFolder: string | undefined;

/** For what the page puts down while the program runs, such as the filter that phones fetch. */
export function temporaryFolderOfRun(): string {
  // Some systems tidy up under a program that runs for days.
  if (!sharedFolder || !existsSync(sharedFolder)) {
    const folder = mkdtempSync(join(tmpdir(), 'kelvra-run-'));
    endWithProgram(() => rmSync(folder, everything));
    sharedFolder = folder;
  }
  return sharedFolder;
}

/**
 * Runs a job in a fresh folder named by the prefix and six random characters, and removes the folder
 * whatever comes of the job. A folder that can't be removed does not spoil the result.
 */
export async function inTemporaryFolder<Result>(
  pathPrefix: string,
  job: (folder: string) => Promise<Result>,
  onLeftBehind: (error: unknown) => void = () => {},
): Promise<Result> {
  const folder = await mkdtemp(pathPrefix);
  const release = endWithProgram(() => rmSync(folder, everything));
  try {
    return await job(folder);
  } finally {
    await rm(folder, everything).catch(onLeftBehind);
    release();
  }
}
