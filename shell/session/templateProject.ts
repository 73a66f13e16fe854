import type { ProjectAsset } from '../../document/projectRecord';
import { loadTemplateFiles } from '../../import/templates/loadTemplateFiles';
import type { TemplateEntry } from '../../import/templates/templateCatalogue';
import type { NextProject } from './replaceProject';

/** The template as a project that is still to be saved, and the files that it had not declared. */
export async function templateProject(
  template: TemplateEntry,
  name?: string,
): Promise<{ readonly project: NextProject; readonly injected: readonly string[] }> {
  const { importKelvraPackage } = await import('../../document/package/packageBuildModule');
  const { manifest, assets, injected } = importKelvraPackage(await loadTemplateFiles(template));
  const project = {
    name: name?.trim() || template.name,
    manifest,
    assets: assets.map(withOwnSize),
    isDirty: true,
  };
  return { project, injected };
}

/** A template's models are made in any unit; the template knows how large they are to be. */
const withOwnSize = (asset: ProjectAsset): ProjectAsset =>
  asset.transform
    ? { ...asset, metadata: { ...asset.metadata, startScale: asset.transform.scale[0] } }
    : asset;
