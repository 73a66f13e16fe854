import { hostBridge } from '../../../bridge/hostBridge';
import { readProjectFile } from '../../../document/projectFile/projectFile';
import { currentPath } from '../../../document/session/openProject';
import { useProjectStore } from '../../../document/store/projectStore';
import { type ProjectFacts, projectFacts } from './projectFacts';

/** Opens a project file just to see what is in it. */
export async function measureProjectFile(path: string): Promise<ProjectFacts> {
  const host = hostBridge();
  if (!host?.readFile) {
    throw new Error('Studio is running outside the desktop app, so files on disk cannot be read.');
  }
  const { project, isDirty } = useProjectStore.getState();
  // A large filter is not read a second time while the home screen still holds it.
  if (project && !isDirty && path === currentPath()) {
    return projectFacts(project.manifest, project.assets);
  }
  const { manifest, assets } = await readProjectFile(await host.readFile(path));
  return projectFacts(manifest, assets);
}
