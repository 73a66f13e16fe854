import type { ProjectAsset } from '../../document/projectRecord';
import { listSkinJoints } from '../../gltf/skinJoints';
import { toast } from '../../ui/notices/toast';

/** The model's joints as the project notes them, and the notice for a rig that can't be read. */
export function readRig(
  model: Uint8Array,
  failureTitle: string,
): { readonly found: Pick<ProjectAsset, 'rigBones'>; readonly report?: () => void } {
  const { bones, error } = listSkinJoints(model, 'glb');
  const found = bones.length > 0 ? { rigBones: bones } : {};
  if (!error) return { found };
  const detail = `${error}\n\nPhysics and spring bones will be empty for this model.`;
  return { found, report: () => toast.error(failureTitle, detail) };
}
