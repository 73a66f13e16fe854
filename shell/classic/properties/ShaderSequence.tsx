/*
 * Sums up the project for the pipeline view: the segmentation settings, whether a model is shown,
 * whether the face mask is on, and the custom pass. The pass comes from the project store, the
 * rest from the shown project.
 */
import { isAssetShown } from '../../../document/manifest/assetVisibility';
import type { BackgroundSegmentationConfig } from '../../../document/manifest/backdrop';
import { customShaderPassId } from '../../../document/manifest/chainPasses';
import { useProjectStore } from '../../../document/store/projectStore';
import { useShownProject } from '../../../workbench/useShownProject';
import { PipelineStageView } from '../shader/PipelineStageView';

/**
 * Looks the pass up by its id, so its place in the chain doesn't matter. Gives undefined without a
 * project, a chain or such a pass.
 */
export const useCustomPass = () =>
  useProjectStore(({ project }) =>
    project?.manifest.chain?.passes?.find(({ id }) => id === customShaderPassId),
  );

export function ShaderSequence() {
  const project = useShownProject();
  const metadata = project?.manifest.metadata;
  return (
    <PipelineStageView
      config={metadata?.backgroundSegmentation as BackgroundSegmentationConfig | undefined}
      hasModels={
        project?.assets.some((asset) => asset.type === 'model' && isAssetShown(project, asset)) ??
        false
      }
      hasFaceMask={metadata?.faceMask?.enabled === true}
      customPass={useCustomPass()}
    />
  );
}
