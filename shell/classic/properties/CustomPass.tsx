/*
 * Connects the editor for the custom shader pass with the open project. It gathers what the editor
 * needs from the store, the current pass, the pictures, the parameter names and the blendshape
 * flag, and gives it callbacks that write back to the store. The selected values are kept as
 * stable as possible, so that an unrelated edit does not hand the editor new ones.
 */
import { useMemo } from 'react';
import type { ChainPass } from '../../../document/filterManifest';
import { setBlendshapesRequired } from '../../../document/manifest/modelEntries';
import { listParameterDecls } from '../../../document/parameters/parameterDeclaration';
import { openingOf } from '../../../document/session/openProject';
import { editManifest } from '../../../document/store/editManifest';
import { useProjectStore } from '../../../document/store/projectStore';
import { CustomPassEditor } from '../shader/CustomPassEditor';
import { findPassError } from '../shader/passError';
import { assetsOfType } from './pictureAssets';
import { useCustomPass } from './ShaderSequence';

export function CustomPass() {
  // Serves as the key of the editor, so opening another project mounts a new one and drops text
  // that was typed for the last.
  const opening = useProjectStore(({ project }) => openingOf(project));
  const assets = useProjectStore(({ project }) => project?.assets);
  const names = useParameterNames();
  // Only a literal `true` counts; without a project or metadata the flag is false.
  const blendshapesRequired = useProjectStore(
    ({ project }) => project?.manifest.metadata?.blendshapesRequired === true,
  );
  const pass = useCustomPass();
  // Filtered again only when the assets change, so other edits pass on the same list.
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
      findError={findError}
      onApply={useProjectStore.getState().setCustomShaderPass}
      onRemove={() => useProjectStore.getState().setCustomShaderPass(null)}
    />
  );
}

/**
 * Reads the manifest when it is called, so a pass is checked against the latest edits while the
 * function itself stays the same. Without a project it checks against an empty manifest.
 */
const findError = (pass: ChainPass) =>
  findPassError(useProjectStore.getState().project?.manifest ?? {}, pass);

/** Changes with the declarations only, not with every edit of the filter. */
function useParameterNames(): readonly string[] {
  // Joined into one string because strings compare by value: `smile` and `blink` give the same
  // text after every edit that leaves the names alone, where a new array would count as a change
  // each time. A name must not contain a line break, or it would come apart in two.
  const names = useProjectStore(({ project }) =>
    project
      ? listParameterDecls(project.manifest)
          .map(({ decl }) => decl.name)
          .join('\n')
      : '',
  );
  // Splits again only when the joined text differs, and drops blank pieces.
  return useMemo(() => names.split('\n').filter(Boolean), [names]);
}
