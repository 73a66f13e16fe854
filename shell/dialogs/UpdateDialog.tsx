/*
 * Shows the state kept by `useUpdate` as a dialog: checking, an error, or a result that may offer
 * an update. The header, body and footer are each chosen from the same phase and info, and an
 * available update adds its details and one button for the next step. That button first downloads,
 * then installs, depending on whether an installer is there yet. A required update takes away
 * every way of closing that the dialog offers.
 */
import type { UpdateRecord } from '../../bridge/hostRecords';
import { Button } from '../../ui/controls/Button';
import { IconButton } from '../../ui/controls/IconButton';
import { ProgressBar } from '../../ui/controls/ProgressBar';
import { Spinner } from '../../ui/controls/Spinner';
import {
  DownloadIcon,
  UpdateCloseIcon,
  UpToDateIcon,
  VersionArrowIcon,
} from '../../ui/modal/dialogIcons';
import { ErrorCallout } from '../../ui/modal/ErrorCallout';
import { ModalOverlay } from '../../ui/modal/ModalOverlay';
import { SectionLabel } from '../../ui/modal/SectionLabel';
import { useFieldId } from '../../ui/modal/useFieldId';
import { formatDownloadSize } from '../updates/formatDownloadSize';
import styles from './UpdateDialog.module.css';
import { useUpdate } from './useUpdate';

interface UpdateDialogProps {
  readonly onClose: () => void;
  /** What an earlier check found; without it the dialog checks by itself. */
  readonly seed?: UpdateRecord;
}

/**
 * Taken from the hook, so the helpers below follow its shape without a second definition.
 */
type Update = ReturnType<typeof useUpdate>;

/** Brings the program up to date. A required update can't be put off. */
export function UpdateDialog({ onClose, seed }: UpdateDialogProps) {
  const titleId = useFieldId();
  const update = useUpdate(seed);
  const { phase, info } = update;
  // Needs the phase as well as the record, so details and the download button stay hidden during a
  // check or after a failed one, even if info is already filled.
  const isAvailable = phase === 'result' && info?.updateAvailable === true;
  // Both flags must be set: forceUpdate with updateAvailable false leaves the dialog closable. The
  // phase plays no part, so the lock holds in any phase as long as info says so.
  const isForced = Boolean(info?.forceUpdate && info.updateAvailable);
  // The "up to date" icon is kept for a finished check that found nothing; checking and errors
  // show the download icon.
  const HeadIcon = phase === 'result' && !isAvailable ? UpToDateIcon : DownloadIcon;

  // The overlay still reports attempts to dismiss it, such as Escape, and they are dropped here
  // when the update is required. The Close and Later buttons are left out for the same reason, so
  // a new way of closing needs the same condition.
  return (
    <ModalOverlay onClose={() => !isForced && onClose()} labelledBy={titleId}>
      <div className={styles.card}>
        <header className={styles.header}>
          <span className={styles.icon}>
            <HeadIcon />
          </span>
          <div className={styles.heading}>
            <h2 id={titleId} className={styles.title}>
              {titleOf(update, isForced)}
            </h2>
            <p className={styles.product}>
              Kelvra Studio{info?.currentVersion && ` · version ${info.currentVersion}`}
            </p>
          </div>
          {!isForced && (
            <IconButton label="Close" onClick={onClose}>
              <UpdateCloseIcon />
            </IconButton>
          )}
        </header>
        <div className={styles.body}>
          {phase === 'checking' && (
            <p className={styles.waiting}>
              <Spinner />
              Contacting the update server…
            </p>
          )}
          {phase === 'error' && <ErrorCallout text={update.error} />}
          {phase === 'result' && !isAvailable && (
            <p>You have the latest version of Kelvra Studio.</p>
          )}
          {isAvailable && info && (
            <AvailableUpdate info={info} update={update} isForced={isForced} />
          )}
        </div>
        <footer className={styles.footer}>
          {phase === 'error' && <Button onClick={update.check}>Try again</Button>}
          {!isForced && (
            <Button variant="quiet" onClick={onClose}>
              {isAvailable ? 'Later' : 'Close'}
            </Button>
          )}
          {isAvailable && <NextStep update={update} />}
        </footer>
      </div>
    </ModalOverlay>
  );
}

function titleOf({ phase, info }: Update, isForced: boolean): string {
  // Goes first, so a required update keeps this title whatever the phase.
  if (isForced) return 'Update required';
  if (phase === 'checking') return 'Checking for updates';
  if (phase === 'error') return 'Software update';
  // What remains is the result phase, where the record decides between the two titles.
  return info?.updateAvailable ? 'Update available' : 'You’re up to date';
}

function NextStep({ update }: { readonly update: Update }) {
  const { transfer, installer, download, install } = update;
  // An installer means that the download is done. After a failed download there is none, so the
  // button offers Download again and serves as the retry.
  if (installer) {
    const isOpening = transfer === 'installing';
    return (
      <Button variant="primary" working={isOpening} onClick={install}>
        {isOpening ? 'Opening…' : 'Install and quit'}
      </Button>
    );
  }
  const isDownloading = transfer === 'downloading';
  return (
    <Button variant="primary" working={isDownloading} onClick={download}>
      {isDownloading ? 'Downloading…' : 'Download'}
    </Button>
  );
}

interface AvailableUpdateProps {
  readonly info: UpdateRecord;
  readonly update: Update;
  readonly isForced: boolean;
}

function AvailableUpdate({ info, update, isForced }: AvailableUpdateProps) {
  // This error comes from a download or an install, as the component is rendered in the result
  // phase alone. A failed check has the error phase and its callout in the dialog's body, so the
  // two never show together.
  const { transfer, fraction, installer, error } = update;
  // A fraction of 0.426 becomes 43; the bar and the text below share the rounded number.
  const percent = Math.round(fraction * 100);
  // The record may come without a download, and then bytes is undefined. An empty result leaves
  // the size out of the version row.
  const size = formatDownloadSize(info.download?.bytes);
  return (
    <>
      <p>
        Version <strong>{info.latestVersion}</strong>{' '}
        {isForced ? 'is required to keep using Studio.' : 'is ready to install.'}
      </p>
      <div className={styles.versions}>
        <span className={styles.oldVersion}>{info.currentVersion}</span>
        <VersionArrowIcon />
        <span>{info.latestVersion}</span>
        {size && <span className={styles.size}>{size}</span>}
      </div>
      {info.releaseNotes && (
        <section className={styles.notes}>
          <SectionLabel>What’s new</SectionLabel>
          {/* biome-ignore lint/a11y/noNoninteractiveTabindex: keyboards scroll what has the focus */}
          <p tabIndex={0} className={styles.notesText}>
            {info.releaseNotes}
          </p>
        </section>
      )}
      {error && <ErrorCallout text={error} />}
      {transfer === 'downloading' && (
        <div className={styles.download}>
          <ProgressBar label="Download" percent={percent} smallest={3} />
          <p>Downloading… {percent}%</p>
        </div>
      )}
      {installer && transfer === 'idle' && (
        <p className={styles.verified}>
          Verified. Installing opens the installer and quits Studio.
        </p>
      )}
    </>
  );
}
