/*
 * Gathers what the top bar says about the open project. The name, the unsaved flag and the undo
 * state follow their stores at once, while the layer count and size come from useSettledProject,
 * which waits for a pause in the store's changes. Both are merged over nothingOpen, whose values
 * also stand alone when no project is open. For a moment after an edit the counts can therefore
 * lag behind the rest.
 */
import { useEffect, useMemo, useState } from 'react';
import { nonEmptyStringOr } from '../../../base/json';
import { pluralize } from '../../../base/pluralize';
import { formatBytes } from '../../../document/packageSize/formatBytes';
import { measureTotalBytes } from '../../../document/packageSize/measurePackage';
import type { ProjectRecord } from '../../../document/projectRecord';
import { countTopLevelRows } from '../../../document/stack/countTopLevelRows';
import { currentLayerStack } from '../../../document/stack/currentLayerStack';
import { useProjectStore } from '../../../document/store/projectStore';
import type { StatusTone } from '../../../ui/controls/StatusPill';
import { useUnsavedWork } from '../../../workbench/unsavedWork';

export interface ProjectStatus {
  readonly name?: string;
  readonly layerCount: number;
  /** Of the package before compression, as the list of files gives it. */
  readonly size: string;
  /** Layers and size in a line; empty without a project. */
  readonly summary: string;
  readonly saveState: 'saved' | 'unsaved';
  readonly saveLabel: string;
  readonly saveTone: StatusTone;
  readonly canUndo: boolean;
  readonly canRedo: boolean;
}

/**
 * Its zero count and empty summary also show while a project has just opened but hasn't settled
 * yet.
 */
const nothingOpen: ProjectStatus = {
  layerCount: 0,
  size: '0 KB',
  summary: '',
  saveState: 'saved',
  saveLabel: 'Nothing open',
  saveTone: 'neutral',
  canUndo: false,
  canRedo: false,
};

const quietMs = 150;

/** What the top bar says about the open project. */
export function useProjectStatus(): ProjectStatus {
  const hasProject = useProjectStore(({ project }) => project !== null);
  const name = useProjectStore(({ project }) =>
    nonEmptyStringOr(project?.manifest.displayName, project?.name),
  );
  const isUnsaved = useUnsavedWork();
  const canUndo = useProjectStore((store) => store.canUndo());
  const canRedo = useProjectStore((store) => store.canRedo());
  const settled = useSettledProject();
  // Recounted only when the settled project is a different object; null passes through, and
  // spreading it below adds nothing.
  const contents = useMemo(() => settled && describeContents(settled), [settled]);
  if (!hasProject) return nothingOpen;
  return {
    ...nothingOpen,
    ...contents,
    name,
    saveState: isUnsaved ? 'unsaved' : 'saved',
    saveLabel: isUnsaved ? 'Unsaved' : 'Saved just now',
    saveTone: isUnsaved ? 'accent' : 'good',
    canUndo,
    canRedo,
  };
}

/** The project as it was when it last stood still: a drag should not pay for counting it through. */
function useSettledProject(): ProjectRecord | null {
  const [settled, setSettled] = useState(() => useProjectStore.getState().project);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const settle = () => {
      timer = undefined;
      setSettled(useProjectStore.getState().project);
    };
    // Catches a change made between the first render and this subscription.
    settle();
    const stopWatching = useProjectStore.subscribe(() => {
      // Each change restarts the wait: changes at 0, 100 and 200 ms lead to one update at about
      // 350 ms.
      clearTimeout(timer);
      timer = setTimeout(settle, quietMs);
    });
    return () => {
      // Without clearing the timer as well, a pending settle would still run after unmounting.
      stopWatching();
      clearTimeout(timer);
    };
  }, []);
  return settled;
}

function describeContents({ manifest, assets }: ProjectRecord) {
  const layerCount = countTopLevelRows(currentLayerStack(manifest, assets));
  const size = formatBytes(measureTotalBytes(manifest, assets));
  const summary = `${pluralize(layerCount, 'layer')} · ${size}`;
  return { layerCount, size, summary };
}
