import { LivePreviewPanel } from '../../preview/panel/LivePreviewPanel';
import { ModalOverlay } from '../../ui/modal/ModalOverlay';
import { setClassicWindow, useClassicWindow } from './classicWindow';
import styles from './LiveSetup.module.css';

const close = () => setClassicWindow({ liveSetupOpen: false });

export function LiveSetup() {
  const isOpen = useClassicWindow((store) => store.liveSetupOpen);
  if (!isOpen) return null;
  return (
    <ModalOverlay onClose={close} labelledBy="classic-live-setup">
      <span id="classic-live-setup" hidden>
        Live preview devices and setup
      </span>
      <div className={styles.panel}>
        <LivePreviewPanel onClose={close} />
      </div>
    </ModalOverlay>
  );
}
