import { useMemo } from 'react';
import { setBlendshapesRequired } from '../../../document/manifest/modelEntries';
import { listParameterDecls } from '../../../document/parameters/parameterDeclaration';
import { openingOf } from '../../../document/session/openProject';
import { editManifest } from '../../../document/store/editManifest';
import { useProjectStore } from '../../../document/store/projectStore';
import { CustomPassEditor } from '../shader/CustomPassEditor';
import { assetsOfType } from './pictureAssets';
import { useCustomPass } from './ShaderSequence';

export function CustomPass() {
  const opening = useProjectStore(({ project }) => openingOf(project));
  const assets = useProjectStore(({ project }) => project?.assets);
  const names = useParameterNames();
  const blendshapesRequired = useProjectStore(
    ({ project }) => project?.manifest.metadata?.blendshapesRequired === true,
  );
  const pass = useCustomPass();
  const pictures = useMemo(() => assetsOfType(assets ?? [], 'texture', 'image'), [assets]);
  return (
    <CustomPassEditor
      key={opening}
      existing={pass}
      assets={pictures}
      parameterNames={names}
      blendshapesRequired={blendshapesRequired}
      onRequireBlendshapes={() =>
        editManifest((manifest) => setBlendshapesRequired(manifest, true))
      }
      onApply={useProjectStore.getState().setCustomShaderPass}
      onRemove={() => useProjectStore.getState().setCustomShaderPass(null)}
    />
  );
}

/** Changes with the declarations only, not with every edit of the filter. */
function useParameterNames(): readonly string[] {
  const names = useProjectStore(({ project }) =>
    project
      ? listParameterDecls(project.manifest)
          .map(({ decl }) => decl.name)
          .join('\n')
      : '',
  );
  return useMemo(() => names.split('\n').filter(Boolean), [names]);
}
