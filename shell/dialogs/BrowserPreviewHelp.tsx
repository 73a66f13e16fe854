/*
 * Renders a help dialog with the steps for seeing the open filter in a browser. A flag in the
 * shell's store decides whether it shows, and closing it clears that flag, so the component takes
 * no props. The button asks the host bridge to open the store page, and does nothing where there
 * is no bridge.
 */
import { ExternalLink, Globe } from 'lucide-react';
import { hostBridge } from '../../bridge/hostBridge';
import { previewExtensionStoreUrl } from '../../bridge/previewExtension';
import { Button } from '../../ui/controls/Button';
import { icon } from '../../ui/icons/icon';
import { DialogCard } from '../../ui/modal/DialogCard';
import { ModalOverlay } from '../../ui/modal/ModalOverlay';
import { useFieldId } from '../../ui/modal/useFieldId';
import { useShellUi } from '../../workbench/shellUi';
import styles from './BrowserPreviewHelp.module.css';

/**
 * Made once at module level: a component created during a render would be a new type each time,
 * and React would mount it afresh.
 */
const BrowserIcon = icon(Globe, 17, { color: 'var(--accent)' });
const LinkIcon = icon(ExternalLink, 13);

/**
 * Each text is also its React key, so no two may be the same.
 */
const steps = [
  'Install the extension from the Chrome Web Store.',
  'Open its tab from the Chrome toolbar — it connects to this Studio on its own, with no pairing step.',
  'Open an effect here and it appears in the browser.',
];

/** Explains how the open filter gets into a web browser. Shows itself when the shell asks for it. */
export function BrowserPreviewHelp() {
  const isOpen = useShellUi((shell) => shell.browserPreviewHelpOpen);
  const titleId = useFieldId();
  // Stands after the hooks, which React needs called in the same order whether the dialog is open
  // or not.
  if (!isOpen) return null;
  const close = () => useShellUi.getState().setBrowserPreviewHelpOpen(false);
  return (
    <ModalOverlay onClose={close} labelledBy={titleId}>
      <DialogCard
        width={420}
        title={
          <span className={styles.title}>
            <BrowserIcon />
            Preview in a browser
          </span>
        }
        titleId={titleId}
        closeLabel="Close"
        onClose={close}
      >
        <p className={styles.text}>
          Test how your filter looks on the web. The Kelvra Studio Preview extension shows whatever
          you have open here, live in Chrome.
        </p>
        <ol className={styles.steps}>
          {steps.map((step) => (
            <li key={step}>{step}</li>
          ))}
        </ol>
        <Button
          variant="primary"
          icon={<LinkIcon />}
          onClick={() => hostBridge()?.openExternal(previewExtensionStoreUrl)}
        >
          Open the Chrome Web Store
        </Button>
      </DialogCard>
    </ModalOverlay>
  );
}
