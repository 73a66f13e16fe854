import { mkdtemp, rm } from 'node:fs/promises';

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
  try {
    return await job(folder);
  } finally {
    await rm(folder, { recursive: true, force: true }).catch(onLeftBehind);
  }
}
