import { rmSync } from 'node:fs';
import { mkdtemp, rm } from 'node:fs/promises';
import { endWithProgram } from './endWithProgram';

const everything = { recursive: true, force: true, maxRetries: 3 } as const;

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
