import type { BackgroundSegmentationConfig } from '../../../document/manifest/backdrop';
import { customShaderPassId } from '../../../document/manifest/chainPasses';
import { useProjectStore } from '../../../document/store/projectStore';
import { PipelineStageView } from '../../../shader/classic/PipelineStageView';

export const useCustomPass = () =>
  useProjectStore(({ project }) =>
    project?.manifest.chain?.passes?.find(({ id }) => id === customShaderPassId),
  );

export function ShaderSequence() {
  const metadata = useProjectStore(({ project }) => project?.manifest.metadata);
  const hasModels = useProjectStore(
    ({ project }) => project?.assets.some(({ type }) => type === 'model') ?? false,
  );
  return (
    <PipelineStageView
      config={metadata?.backgroundSegmentation as BackgroundSegmentationConfig | undefined}
      hasModels={hasModels}
      hasFaceMask={metadata?.faceMask?.enabled === true}
      customPass={useCustomPass()}
    />
  );
}
