import { useBelowNarrowBreakpoint } from '../../ui/controls/breakpoints';
import { ToastStack } from '../../ui/notices/ToastStack';
import type { AppSurface } from '../../workbench/appSurface';
import { useShellUi } from '../../workbench/shellUi';

/** The app's notices: in the editor over the picture, where they cover neither tabs nor tools. */
export function Notices({ surface }: { readonly surface: AppSurface }) {
  const panelW = useShellUi((shell) => shell.panelW);
  const isPanelOpen = useShellUi((shell) => shell.panelOverlayOpen);
  const isNarrow = useBelowNarrowBreakpoint();
  if (surface === 'home') return <ToastStack />;
  const right = isNarrow && !isPanelOpen ? 0 : panelW;
  // At most so far in that a notice of 340 px still fits into the window.
  return <ToastStack place={{ top: '104px', right: `min(${right + 18}px, 100vw - 352px)` }} />;
}
