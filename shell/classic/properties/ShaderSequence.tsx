import type { BackgroundSegmentationConfig } from '../../../document/manifest/backdrop';
import { customShaderPassId } from '../../../document/manifest/chainPasses';
import { useProjectStore } from '../../../document/store/projectStore';
import { useShownProject } from '../../../workbench/useShownProject';
import { PipelineStageView } from '../shader/PipelineStageView';

export const useCustomPass = () =>
  useProjectStore(({ project }) =>
    project?.manifest.chain?.passes?.find(({ id }) => id === customShaderPassId),
  );

export function ShaderSequence() {
  const project = useShownProject();
  const metadata = project?.manifest.metadata;
  const customPass = useCustomPass();
  return (
    <PipelineStageView
      config={metadata?.backgroundSegmentation as BackgroundSegmentationConfig | undefined}
      hasModels={project?.assets.some(({ type }) => type === 'model') ?? false}
      hasFaceMask={metadata?.faceMask?.enabled === true}
      customPass={customPass?.enabled === false ? undefined : customPass}
    />
  );
}
