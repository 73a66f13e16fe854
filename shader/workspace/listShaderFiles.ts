/*
 * Lists the shader assets in their stored order and tells for each which pass runs it and where it
 * draws. The files named by the face mask, the hair and the passes are resolved to assets first,
 * and each shader asset is then compared with them by identity. A file that none of them names is
 * still listed, as an orphan placed on the camera.
 */
import { asList, asObject, stringOr } from '../../base/json';
import type { ChainPass } from '../../document/filterManifest';
import { isMadeForBackground } from '../../document/manifest/chainPasses';
import { ensureChain } from '../../document/manifest/defaultManifest';
import { findReferencedFile } from '../../document/manifest/projectFiles';
import type { ProjectAsset, ProjectRecord } from '../../document/projectRecord';
import { backgroundRow } from '../../document/stack/rows/backgroundRow';
import { readStackParts } from '../../document/stack/rows/stackParts';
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
  const { faceMask, hair } = asObject(manifest.metadata);
  const fileOf = (user: unknown, member: string) =>
    findReferencedFile(assets, stringOr(asObject(user)[member]), 'shader');
  const maskFile = fileOf(faceMask, 'fragmentShaderFile');
  const hairFile = fileOf(hair, 'fragmentShaderFile');
  // Any shader may read the cut-out; only the backdrop's own, and those made for it, draw behind.
  const [backdrop] = backgroundRow(readStackParts(manifest, assets));
  const backdropPaths = new Set(backdrop?.source.also);
  // The index becomes part of the pointer that is compared with the backdrop's paths, so no pass
  // may be dropped or moved before this step.
  const passes = asList(ensureChain(manifest).passes).map((pass, index) => ({
    pass: pass as ChainPass,
    file: fileOf(pass, 'shaderFile'),
    isBehind: backdropPaths.has(`/chain/passes/${index}`) || isMadeForBackground(asObject(pass)),
  }));

  // The order decides: mask and hair win even if a pass runs the file too, and a pass after the 3D
  // scene is post even if it is also made for the background.
  const placeOf = (asset: ProjectAsset, run?: (typeof passes)[number]): ShaderPlacement => {
    if (asset === maskFile) return 'mask';
    if (asset === hairFile) return 'hair';
    if (run?.pass.after3D === true) return 'post';
    return run?.isBehind ? 'bg' : 'camera';
  };
  return assets
    .filter(({ type }) => type === 'shader')
    .map((asset) => {
      // Where several passes run one file, the first in the chain stands for it.
      const run = passes.find(({ file }) => file === asset);
      const pass = run?.pass ?? null;
      return {
        asset,
        pass,
        attach: placeOf(asset, run),
        path: asset.originalPath || `assets/${asset.name}`,
        orphan: !pass && asset !== maskFile && asset !== hairFile,
      };
    });
}
