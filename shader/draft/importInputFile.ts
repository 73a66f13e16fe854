import type { ProjectAsset } from '../../document/projectRecord';
import { mediaFileFilters } from '../../import/assets/fileFilters';
import { pickAndImportAsset } from '../../import/assets/pickAndImportAsset';

const filters = mediaFileFilters.map((filter) => ({
  ...filter,
  name: 'Images and sequence/video',
}));

/** Lets the author pick a picture or clip, which joins the project; undefined when none did. */
export async function importInputFile(): Promise<ProjectAsset | undefined> {
  return (await pickAndImportAsset(filters))?.asset;
}
