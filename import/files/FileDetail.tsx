/*
 * Shows one row of the package report in full: its sizes and format, warnings about its
 * conversion, what uses it, its place in the package and the actions open to it. The data comes in
 * through props, and the one piece of state kept here is whether the rename form is open. Going
 * back and deleting are left to the parent through callbacks. Actions that aren't available stay
 * visible as disabled buttons that carry their reason.
 */
import { useState } from 'react';
import { pluralize } from '../../base/pluralize';
import type { AssetUser } from '../../document/packageSize/assetUsage';
import { formatByteDelta, formatBytes } from '../../document/packageSize/formatBytes';
import type { PackageReportRow } from '../../document/packageSize/reportRows';
import type { ProjectAsset } from '../../document/projectRecord';
import { WarningNote } from '../../scripting/triggers/views/Notes';
import { Button } from '../../ui/controls/Button';
import { StatusPill } from '../../ui/controls/StatusPill';
import { Tooltip } from '../../ui/controls/Tooltip';
import { BackButton } from '../../ui/modal/BackButton';
import { FileSwatch } from './FileRow';
import styles from './FilesPanel.module.css';
import {
  fileSummaryLine,
  filesUnavailableNotes,
  fileTitle,
  fileTypeLabels,
  placeInPackage,
  replaceNote,
} from './fileTexts';
import { openFileEditor } from './openFileEditor';
import { RenameShader } from './RenameShader';

/**
 * The parent looks up the row, its asset and its users together; they have to describe the same
 * file, since the page mixes facts from all three.
 */
interface FileDetailProps {
  readonly row: PackageReportRow;
  /** The row's first file. */
  readonly asset: ProjectAsset | undefined;
  /**
   * An empty list changes the wording in two places: the section on users and the note about
   * deleting.
   */
  readonly users: readonly AssetUser[];
  readonly onBack: () => void;
  /**
   * Called straight from the button; this component asks no question of its own before it.
   */
  readonly onDelete: () => void;
}

/**
 * Defined outside the component so that the ref stays the same function between renders. An inline
 * one would be called again on each render and pull the focus out of the rename form. React may
 * also pass null when the element goes away, hence the optional call.
 */
const takeFocus = (element: HTMLElement | null) => element?.focus();

export function FileDetail({ row, asset, users, onBack, onDelete }: FileDetailProps) {
  // Opened by the Rename button of a shader and closed by the form; a finished rename leaves the
  // page through onBack.
  const [isRenaming, setRenaming] = useState(false);
  const { conversion, sourceBytes } = row;
  // Name and value pairs for the list of facts; the names double as React keys and so must differ.
  const facts = [
    ['You gave us', sourceBytes === null ? 'not recorded' : formatBytes(sourceBytes)],
    ['It ships as', formatBytes(row.packedBytes)],
    ['Files', row.entryCount],
    ['Format', conversion?.originalFormat || asset?.metadata?.mimeType || fileTypeLabels[row.type]],
  ] as const;

  // Editing is offered for shaders and scripts, renaming for shaders, and both need the asset
  // itself. A row without one gets no Edit button and a disabled Rename. The article can be
  // focused by script but is no tab stop, so opening the page moves the keyboard and screen reader
  // here.
  return (
    <article ref={takeFocus} tabIndex={-1} aria-label={row.name} className={styles.detail}>
      <BackButton onClick={onBack}>All files</BackButton>
      <div className={styles.identity}>
        <FileSwatch type={row.type} isLarge />
        <div>
          <h3>{fileTitle(row)}</h3>
          <p className={styles.note}>{fileSummaryLine(row, asset)}</p>
        </div>
      </div>
      <dl className={styles.facts}>
        {facts.map(([name, value]) => (
          <div key={name}>
            <dt>{name}</dt>
            <dd>{value}</dd>
          </div>
        ))}
      </dl>
      {row.inflated && (
        <WarningNote>
          This ships {formatByteDelta(row.deltaBytes ?? 0)} larger than the file you supplied.
          Converting an asset should never make it heavier — re-import it at a smaller size, or use
          the original format.
        </WarningNote>
      )}
      {row.unverifiedConversion && (
        <p className={styles.note}>
          Converted from {conversion?.originalName || 'another format'} on import. The original's
          size was not kept, so there is nothing to compare this against.
        </p>
      )}
      <UsedBy users={users} />
      <section className={styles.section}>
        <div className={styles.sectionTitle}>
          <h3>Where it lives</h3>
        </div>
        <code className={styles.path}>{placeInPackage(row)}</code>
      </section>
      <div className={styles.actions}>
        {(row.type === 'shader' || row.type === 'script') && asset && (
          <Button variant="primary" onClick={() => openFileEditor(asset)}>
            Edit {row.type}
          </Button>
        )}
        <Button disabled disabledReason={replaceNote(row)}>
          Replace
        </Button>
        {row.type === 'shader' && asset ? (
          <Button aria-expanded={isRenaming} onClick={() => setRenaming(true)}>
            Rename
          </Button>
        ) : (
          <Button disabled disabledReason={filesUnavailableNotes.rename}>
            Rename
          </Button>
        )}
        <Button disabled disabledReason={filesUnavailableNotes.show}>
          Show the file
        </Button>
        <Button disabled disabledReason={filesUnavailableNotes.reconvert}>
          Re-convert
        </Button>
        <Button variant="destructive" onClick={onDelete}>
          Delete
        </Button>
      </div>
      {isRenaming && asset && (
        <RenameShader asset={asset} onClose={() => setRenaming(false)} onRenamed={onBack} />
      )}
      <p className={styles.note}>
        {users.length === 0
          ? `Deleting frees ${formatBytes(row.packedBytes)} and breaks nothing — nothing uses this file.`
          : `Deleting asks first — ${pluralize(users.length, 'thing')} ${users.length === 1 ? 'uses' : 'use'} this file.`}
      </p>
    </article>
  );
}

/**
 * Lists each place that refers to the file, with the reference as written. The key joins label and
 * reference, because either alone may occur twice. A weak user gets a "by name" mark, whose
 * tooltip explains the risk of two files with the same name.
 */
function UsedBy({ users }: Pick<FileDetailProps, 'users'>) {
  return (
    <section className={styles.section}>
      <div className={styles.sectionTitle}>
        <h3>Used by</h3>
      </div>
      {users.length === 0 && (
        <p className={styles.note}>Nothing in the manifest points at this file. It still ships.</p>
      )}
      {users.map(({ label, ref, weak }) => (
        <div key={`${label} ${ref}`} className={styles.user}>
          <span>{label}</span>
          {weak && (
            <Tooltip text="The manifest names this file by its bare name, which the SDK resolves by scanning the package. Two files with the same name would be ambiguous.">
              <StatusPill tone="warning">by name</StatusPill>
            </Tooltip>
          )}
          <code className={styles.path}>{ref}</code>
        </div>
      ))}
    </section>
  );
}
