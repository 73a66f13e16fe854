import { useEffect, useLayoutEffect, useState } from 'react';
import { onOtherOpening, openingOf } from '../../document/session/openProject';
import { useProjectStore } from '../../document/store/projectStore';
import { usePreviewSource } from '../../engine/previewSource';
import { useEnginePreview } from '../../engine/useEnginePreview';
import { useToastStore } from '../../ui/notices/toastStore';
import { type AppSurface, AppSurfaceStore } from '../../workbench/appSurface';

/**
 * Which surface shows. Every newly opened project brings the editor forward, whoever opened it, and
 * is reported to `onOpened`.
 */
export function useAppSurface(onOpened: () => void): [AppSurface, (surface: AppSurface) => void] {
  const opening = useProjectStore(({ project }) => openingOf(project));
  const [shown, setShown] = useState<{ surface: AppSurface; opening: string | null }>({
    surface: opening ? 'editor' : 'home',
    opening,
  });
  // While drawing, so that the old surface is not seen with the new project.
  if (shown.opening !== opening) {
    setShown({ surface: opening ? 'editor' : 'home', opening });
    onOpened();
  }

  const { surface } = shown;
  useLayoutEffect(() => AppSurfaceStore.getState().setSurface(surface), [surface]);
  useEffect(() => {
    if (surface === 'home') stopPreview();
  }, [surface]);
  // Told of one filter, they would be taken for the next one's.
  useEffect(() => {
    if (surface === 'editor') return useToastStore.getState().clear;
  }, [surface]);
  useEffect(() => onOtherOpening(() => useToastStore.getState().clear()), []);
  return [surface, (next) => setShown({ surface: next, opening })];
}

export function stopPreview(): void {
  useEnginePreview.getState().stop?.();
  usePreviewSource.getState().setPlaying(false);
}
