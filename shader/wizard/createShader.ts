/*
 * Turns a finished draft into an asset and an updated manifest, stores both in the open project
 * and reports what was created. Without an open project it changes nothing and returns undefined.
 */
import { withoutExtension } from '../../base/paths';
import { setHair } from '../../document/manifest/hair';
import type { ProjectAsset } from '../../document/projectRecord';
import { useProjectStore } from '../../document/store/projectStore';
import type { ShaderDraft } from '../draft/shaderDraft';
import { writeShaderDraft } from '../draft/writeShaderDraft';

export interface CreatedShader {
  readonly draft: ShaderDraft;
  readonly assetId: string;
  readonly path: string;
  readonly passId: string | null;
}

/** Adds the shader to the open filter in one step, which one undo takes back. */
export function createShader(
  draft: ShaderDraft,
  maskArtwork: ProjectAsset | undefined,
): CreatedShader | undefined {
  const { project, updateContents } = useProjectStore.getState();
  if (!project) return undefined;
  const written = writeShaderDraft(draft, project.manifest, project.assets, maskArtwork);
  const { asset, path, passId, manifest } = written;
  const hair = draft.attach === 'hair' ? manifest.metadata?.hair : undefined;
  // Manifest and assets go in with a single call, which is what keeps this one undo step.
  // Splitting it would also leave a moment with one but not the other.
  updateContents({
    manifest: hair ? setHair(manifest, hair) : manifest,
    assets: [...project.assets, asset],
  });
  // Taken from the stored asset rather than the draft, so the returned draft carries the name that
  // was really used.
  const file = withoutExtension(asset.name);
  return { draft: { ...draft, file, created: true }, assetId: asset.id, path, passId };
}
