import { hostBridge } from '../../../base/hostBridge';
import { readProjectFile } from '../../../document/projectFile/projectFile';
import { type ProjectFacts, projectFacts } from './projectFacts';

/** Opens a project file just to see what is in it. */
export async function measureProjectFile(path: string): Promise<ProjectFacts> {
  const host = hostBridge();
  if (!host?.readFile) {
    throw new Error('Studio is running outside the desktop app, so files on disk cannot be read.');
  }
  const { manifest, assets } = await readProjectFile(await host.readFile(path));
  return projectFacts(manifest, assets);
}
