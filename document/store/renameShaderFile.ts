/*
 * Gives a shader asset a new filename and returns a new project record in which the asset and the
 * manifest agree on it. A request passes three gates in turn: the asset must be a shader, the name
 * must validate, and no other asset may ship at the resulting path. A refusal comes back without a
 * project, so callers have to check `answer.ok` before they take the record.
 */
import { normaliseFilePath } from '../../base/paths';
import { findReferencedFile } from '../manifest/projectFiles';
import { rewriteShaderFileRefs } from '../manifest/shaderFileRefs';
import { packageAssetPath } from '../package/packagePath';
import type { ProjectAsset, ProjectRecord } from '../projectRecord';

export type ShaderFileName =
  { readonly ok: true; readonly fileName: string } | { readonly ok: false; readonly error: string };

export function validateShaderFileName(requested: string): ShaderFileName {
  const name = requested.trim();
  if (name === '') return refuse('Enter a filename.');
  if (/[/\\]/.test(name)) {
    return refuse('Enter the filename only; Studio keeps it in its current folder.');
  }
  // `glow` becomes `glow.frag` and `Glow.FRAG` stays as typed, but `glow.vert` becomes
  // `glow.vert.frag`.
  const fileName = /\.frag$/i.test(name) ? name : `${name}.frag`;
  return /^[a-z0-9][a-z0-9._-]*\.frag$/i.test(fileName)
    ? { ok: true, fileName }
    : refuse('Use letters, numbers, dots, hyphens or underscores, ending in .frag.');
}

/** Renames the file in its folder, and every mention of it in the manifest. */
export function renameShader(
  project: ProjectRecord | null,
  asset: ProjectAsset | undefined,
  requested: string,
): { readonly answer: ShaderFileName; readonly project?: ProjectRecord } {
  if (!project || asset?.type !== 'shader') {
    return { answer: refuse('That shader file is no longer in the project.') };
  }
  const answer = validateShaderFileName(requested);
  if (!answer.ok) return { answer };

  const oldPath = normaliseFilePath(asset.originalPath || `shaders/${asset.name}`);
  // The match is greedy up to the last slash: `shaders/fx/old.frag` keeps `shaders/fx/`, and a
  // path without a slash falls back to `shaders/`.
  const newPath = (/^.*\//.exec(oldPath)?.[0] ?? 'shaders/') + answer.fileName;
  const others = project.assets.filter((other) => other !== asset);
  // Names that differ in case alone count as taken. The asset itself is not among the others, so
  // it may change its own case.
  const isTaken = others.some(
    (other) => normaliseFilePath(packageAssetPath(other)).toLowerCase() === newPath.toLowerCase(),
  );
  if (isTaken) return { answer: refuse(`A file already ships as ${newPath}.`) };

  const renamed = { ...asset, name: answer.fileName, originalPath: newPath };
  // References are looked up in the assets from before the rename, because the manifest still
  // names the old path at that point.
  return {
    answer,
    project: {
      ...project,
      assets: project.assets.map((other) => (other === asset ? renamed : other)),
      manifest: rewriteShaderFileRefs(
        project.manifest,
        (reference) => findReferencedFile(project.assets, reference, 'shader') === asset,
        newPath,
      ),
    },
  };
}

function refuse(error: string): ShaderFileName {
  return { ok: false, error };
}
