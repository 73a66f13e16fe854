import { measure } from '../../scripts/benchHarness';
import { useProjectStore } from '../store/projectStore';
import { buildEncryptedProjectPackage, forgetProjectPackage } from './openProjectPackage';
import { pictureLikeAssets } from './testing/largeFilter';

const { createNewProject, addAsset, updateManifest } = useProjectStore.getState();
createNewProject('Bench');
for (const asset of pictureLikeAssets(100)) addAsset(asset);

/** From scratch, so that only this edit's own work is shared. */
function edit() {
  forgetProjectPackage();
  const { project } = useProjectStore.getState();
  if (project) updateManifest({ ...project.manifest });
}

await measure('Edit: packing for preview, window and phones, against packing once', {
  ours: async () => {
    edit();
    const underWay = [buildEncryptedProjectPackage(), buildEncryptedProjectPackage()];
    await Promise.all(underWay);
    // The engine preview waits for a pause in the edits.
    await buildEncryptedProjectPackage();
  },
  bare: () => {
    edit();
    return buildEncryptedProjectPackage();
  },
  limit: 1.5,
});
