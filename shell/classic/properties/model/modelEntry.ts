import type { JsonObject } from '../../../../base/json';
import { findModelEntry } from '../../../../document/manifest/modelEntries';
import type { ProjectAsset } from '../../../../document/projectRecord';
import { useProjectStore } from '../../../../document/store/projectStore';

/** What the filter says of a model. */
export const useModelEntry = (asset: ProjectAsset): JsonObject | undefined =>
  useProjectStore(({ project }) =>
    project ? findModelEntry(project.manifest, asset)?.entry : undefined,
  );
