import { useMemo } from 'react';
import type { FilterManifest } from '../document/filterManifest';
import type { ProjectAsset } from '../document/projectRecord';
import type { LayerStackRow } from '../document/stack/layerStackRow';
import { editManifest, type ManifestEdit } from '../document/store/editManifest';
import { useShownProject } from '../workbench/useShownProject';

/** What every editor reads, and the one way in which it writes. */
export interface InspectorContext {
  /** As last drawn. */
  readonly manifest: FilterManifest;
  readonly assets: readonly ProjectAsset[];
  /** Edits the manifest as it is by then, which quick changes rely on. */
  readonly edit: (change: ManifestEdit) => void;
}

export interface EditorProps {
  readonly row: LayerStackRow;
  readonly ctx: InspectorContext;
}

/** Undefined while no filter is open. */
export function useInspectorContext(): InspectorContext | undefined {
  const { manifest, assets } = useShownProject() ?? {};
  return useMemo(
    () => (manifest && assets ? { manifest, assets, edit: editManifest } : undefined),
    [manifest, assets],
  );
}
