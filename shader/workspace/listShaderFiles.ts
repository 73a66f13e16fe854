import { asList, asObject, stringOr } from '../../base/json';
import type { ChainPass } from '../../document/filterManifest';
import { ensureChain } from '../../document/manifest/defaultManifest';
import { findReferencedFile } from '../../document/manifest/projectFiles';
import type { ProjectAsset, ProjectRecord } from '../../document/projectRecord';
import type { ShaderPlacement } from '../draft/shaderDraft';

export interface ShaderFileEntry {
  readonly asset: ProjectAsset;
  /** The pass that runs the file. */
  readonly pass: ChainPass | null;
  readonly attach: ShaderPlacement;
  /** Its place in the package. */
  readonly path: string;
  /** Nothing in the filter uses it. */
  readonly orphan: boolean;
}

/** Every shader file of the project, and where it runs. */
export function listShaderFiles(
  project: Pick<ProjectRecord, 'manifest' | 'assets'> | null,
): ShaderFileEntry[] {
  if (!project) return [];
  const { manifest, assets } = project;
  const { faceMask, hair, backgroundSegmentationRequired } = asObject(manifest.metadata);
  const fileOf = (user: unknown, member: string) =>
    findReferencedFile(assets, stringOr(asObject(user)[member]), 'shader');
  const maskFile = fileOf(faceMask, 'fragmentShaderFile');
  const hairFile = fileOf(hair, 'fragmentShaderFile');
  const passes = asList(ensureChain(manifest).passes).map((pass) => ({
    pass: pass as ChainPass,
    file: fileOf(pass, 'shaderFile'),
  }));

  const placeOf = (asset: ProjectAsset, pass: ChainPass | null): ShaderPlacement => {
    if (asset === maskFile) return 'mask';
    if (asset === hairFile) return 'hair';
    if (pass?.after3D === true) return 'post';
    return pass && backgroundSegmentationRequired === true ? 'bg' : 'camera';
  };
  return assets
    .filter(({ type }) => type === 'shader')
    .map((asset) => {
      const pass = passes.find(({ file }) => file === asset)?.pass ?? null;
      return {
        asset,
        pass,
        attach: placeOf(asset, pass),
        path: asset.originalPath || `assets/${asset.name}`,
        orphan: !pass && asset !== maskFile && asset !== hairFile,
      };
    });
}
