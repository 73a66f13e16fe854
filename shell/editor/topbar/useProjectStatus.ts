import { useMemo } from 'react';
import type { ProjectRecord } from '../../../document/projectRecord';
import { useProjectStore } from '../../../document/store/projectStore';
import { countTopLevelRows } from '../../../document/views/countTopLevelRows';
import { buildLayerStack } from '../../../document/views/layerStack';
import type { StatusTone } from '../../../ui/controls/StatusPill';
import { formatProjectSize } from '../../store/formatProjectSize';
import { useSettled } from './useSettled';

export interface ProjectStatus {
  readonly name?: string;
  readonly layerCount: number;
  readonly size: string;
  /** Layers and size in a line; empty without a project. */
  readonly summary: string;
  readonly saveState: 'saved' | 'unsaved';
  readonly saveLabel: string;
  readonly saveTone: StatusTone;
}

const nothingOpen: ProjectStatus = {
  layerCount: 0,
  size: '0 KB',
  summary: '',
  saveState: 'saved',
  saveLabel: 'Nothing open',
  saveTone: 'neutral',
};

/** What the top bar says about the open project. */
export function useProjectStatus(): ProjectStatus {
  const project = useProjectStore((store) => store.project);
  const isDirty = useProjectStore((store) => store.isDirty);
  const settled = useSettled(project);
  const contents = useMemo(() => settled && describeContents(settled), [settled]);
  if (!project) return nothingOpen;
  return {
    ...nothingOpen,
    ...contents,
    name: project.manifest.displayName || project.name,
    saveState: isDirty ? 'unsaved' : 'saved',
    saveLabel: isDirty ? 'Unsaved' : 'Saved just now',
    saveTone: isDirty ? 'accent' : 'good',
  };
}

function describeContents({ manifest, assets }: ProjectRecord) {
  const layerCount = countTopLevelRows(buildLayerStack(manifest, assets));
  const bytes = assets.reduce(
    (sum, { metadata, data }) => sum + (metadata.fileSize ?? data?.byteLength ?? 0),
    0,
  );
  const size = formatProjectSize(bytes);
  const summary = `${layerCount} ${layerCount === 1 ? 'layer' : 'layers'} · ${size}`;
  return { layerCount, size, summary };
}
