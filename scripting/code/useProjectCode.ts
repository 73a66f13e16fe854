/*
 * Gathers what the code views need from the shown project: its manifest, its assets, the script
 * and shader texts, the declared parameters and where they are used. Everything is derived in one
 * memo from the manifest and the assets, so the parts of one result belong to the same state of
 * the project.
 */
import { useMemo } from 'react';
import type { FilterManifest } from '../../document/filterManifest';
import { indexParameterUses } from '../../document/parameters/indexParameterUses';
import {
  type DeclaredParameter,
  listParameterDecls,
} from '../../document/parameters/parameterDeclaration';
import type { ParameterUseIndex, ScriptFile } from '../../document/parameters/parameterUse';
import { textFilesOf } from '../../document/parameters/textFiles';
import type { ProjectAsset } from '../../document/projectRecord';
import { useShownProject } from '../../workbench/useShownProject';

/** Everything in the open filter that a developer or a script touches. */
export interface ProjectCode {
  readonly manifest: FilterManifest;
  readonly assets: readonly ProjectAsset[];
  /** Scripts and shaders. */
  readonly files: readonly ScriptFile[];
  readonly declarations: readonly DeclaredParameter[];
  readonly uses: ParameterUseIndex;
}

export function useProjectCode(): ProjectCode | null {
  // The empty object lets the destructuring work while no project is shown; the memo then returns
  // null.
  const { manifest, assets } = useShownProject() ?? {};
  return useMemo(() => {
    if (!manifest || !assets) return null;
    const files = textFilesOf(assets, 'script', 'shader');
    // The index needs both the manifest and the extracted texts, so the files have to be read
    // first.
    const uses = indexParameterUses(manifest, files);
    return { manifest, assets, files, declarations: listParameterDecls(manifest), uses };
  }, [manifest, assets]);
}
