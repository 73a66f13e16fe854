import { useEffect } from 'react';
import { hostBridge } from '../../bridge/hostBridge';
import type { PreviewWindowState } from '../../bridge/hostRecords';
import { useEnginePreview } from '../../engine/useEnginePreview';
import { useShellUi } from '../../workbench/shellUi';
import { mirrorPreviewWindow } from './mirrorPreviewWindow';

const takeState = ({ open }: PreviewWindowState) => useEnginePreview.getState().setWindowOpen(open);

/** The floating window, kept on the open filter while the editor shows its controls. */
export function usePreviewWindow() {
  const isOpen = useEnginePreview((preview) => preview.windowOpen);

  useEffect(() => {
    const host = hostBridge();
    host?.previewGetState().then(takeState, () => {});
    const endings = [host?.onPreviewWindowState(takeState), mirrorPreviewWindow()];
    return () => {
      for (const end of endings) end?.();
    };
  }, []);

  const toggle = async () => {
    const host = hostBridge();
    if (!host) return;
    // The filter shows in the window now, which leaves the stage to the scene.
    if (!isOpen) useShellUi.getState().setStageView('scene');
    takeState(await (isOpen ? host.previewClose() : host.previewOpen()));
  };
  return { isOpen, toggle };
}
