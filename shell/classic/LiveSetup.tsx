/*
 * Shows the live preview panel in a dialog while a flag in the classic window store is set; dialog
 * and panel share one function that clears it.
 */
import { LivePreviewPanel } from '../../preview/panel/LivePreviewPanel';
import { LivePreviewDialog } from '../dialogs/LivePreviewDialog';
import { setClassicWindow, useClassicWindow } from './classicWindow';

const close = () => setClassicWindow({ liveSetupOpen: false });

export function LiveSetup() {
  const isOpen = useClassicWindow((store) => store.liveSetupOpen);
  if (!isOpen) return null;
  return (
    <LivePreviewDialog width={380} onClose={close}>
      <LivePreviewPanel onClose={close} />
    </LivePreviewDialog>
  );
}
