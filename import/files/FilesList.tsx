/*
 * Lists the files that pass the current filter in two sections, those in use and those that
 * nothing refers to, with a running import between them. The parent does the filtering and keeps
 * the selection; this component splits the rows by the view's record of unused files and offers
 * removal when a single unused one is shown. It also moves the focus to a row on request, which
 * relies on the data-file attribute that each row carries.
 */
import { type ReactNode, useId, useLayoutEffect, useRef } from 'react';
import { formatBytes } from '../../document/packageSize/formatBytes';
import { type PackageReportRow, packedBytesOf } from '../../document/packageSize/reportRows';
import { Button } from '../../ui/controls/Button';
import { EmptyState } from '../../ui/controls/EmptyState';
import { useRovingRows } from '../../ui/controls/rovingRows';
import { ComingIn } from './ComingIn';
import { FileRow } from './FileRow';
import { ImportIcon } from './FilesHeader';
import styles from './FilesPanel.module.css';
import type { FilesView } from './filesView';
import { usedBySummary } from './fileTexts';

interface FilesListProps {
  readonly view: FilesView;
  /** The rows that pass the search and the filter. */
  readonly shown: readonly PackageReportRow[];
  /**
   * Hides the import hint at the end, which would be out of place below search results.
   */
  readonly isFiltered: boolean;
  /** The row that is to have the focus; without a key, the list itself. */
  readonly focus: { readonly key: string | undefined } | undefined;
  readonly onOpen: (row: PackageReportRow) => void;
  /**
   * Reached from the single-file button; with several unused files, each has to be opened to be
   * removed.
   */
  readonly onRemove: (row: PackageReportRow) => void;
}

export function FilesList(props: FilesListProps) {
  const { view, shown, isFiltered, focus, onOpen, onRemove } = props;
  const list = useRef<HTMLDivElement>(null);
  // Runs after the rows are in the document and before the browser paints, so the row can be found
  // and the focus doesn't visibly jump. It depends on the focus object, not its key: a new object
  // with the same key moves the focus again, while an unchanged one leaves it alone on later
  // renders.
  useLayoutEffect(() => {
    if (!focus) return;
    // Keys may hold quotes or other characters that would break the selector, hence the escaping.
    const row = `[data-file="${CSS.escape(focus.key ?? '')}"]`;
    // A row that is gone, say after a deletion or hidden by the filter, leaves the list itself to
    // take the focus, so the keyboard doesn't lose its place.
    (list.current?.querySelector<HTMLElement>(row) ?? list.current)?.focus();
  }, [focus]);
  // Membership goes by object identity, so shown has to hold the very row objects of the view, not
  // copies.
  const used = shown.filter((row) => !view.unused.has(row));
  const unused = shown.filter((row) => view.unused.has(row));
  // With one unused row, only is set and others is empty, which brings up the remove button. With
  // three, others holds two, and a note gives the joint saving instead. Both count the rows shown,
  // not those that the filter hides.
  const [only, ...others] = unused;

  return (
    <div ref={list} tabIndex={-1} className={styles.list}>
      {view.rows.length === 0 && (
        <EmptyState
          className={styles.empty}
          title="Nothing in this filter yet"
          hint="Import a model, texture or sound and it appears here with what it costs."
        />
      )}
      {view.rows.length > 0 && shown.length === 0 && (
        <EmptyState
          className={styles.empty}
          title="No file matches"
          hint="Clear the search, or pick a different kind."
        />
      )}
      {used.length > 0 && (
        <FileSection title="In use" rows={used} onOpen={onOpen}>
          {(row) => usedBySummary(view.usersOf(row))}
        </FileSection>
      )}
      <ComingIn />
      {only && (
        <FileSection
          title="Not used"
          aside="these ship too, until you remove them"
          rows={unused}
          onOpen={onOpen}
        >
          {() => <span className={styles.warning}>Nothing in the manifest points at this</span>}
        </FileSection>
      )}
      {only && others.length === 0 && (
        <Button className={styles.removeOnly} onClick={() => onRemove(only)}>
          Remove it — saves {formatBytes(only.packedBytes)}
        </Button>
      )}
      {others.length > 0 && (
        <p className={styles.note}>
          Removing all {unused.length} saves {formatBytes(packedBytesOf(unused))}. Open one to
          remove it.
        </p>
      )}
      {!isFiltered && view.rows.length > 0 && (
        <p className={styles.importHint}>
          <ImportIcon />
          Import a file to add one
        </p>
      )}
    </div>
  );
}

interface FileSectionProps {
  readonly title: string;
  readonly aside?: string;
  readonly rows: readonly PackageReportRow[];
  readonly onOpen: (row: PackageReportRow) => void;
  /** What stands under a file's name. */
  readonly children: (row: PackageReportRow) => ReactNode;
}

/**
 * A titled listbox whose rows share one tab stop. Each section has its own, so Tab goes from
 * section to section while handleKey deals with keys pressed inside.
 */
function FileSection({ title, aside, rows, onOpen, children }: FileSectionProps) {
  // Two sections can be on the page at once, so each needs its own id to be named by its heading.
  const titleId = useId();
  const { tabStop, setTabStop, handleKey } = useRovingRows({ count: rows.length });
  return (
    <section aria-labelledby={titleId} className={styles.section}>
      <div className={styles.sectionTitle}>
        <h3 id={titleId}>{title}</h3>
        <span>{aside}</span>
      </div>
      <div role="listbox" aria-labelledby={titleId} className={styles.rows} onKeyDown={handleKey}>
        {rows.map((row, index) => (
          <FileRow
            key={row.key}
            row={row}
            subtitle={children(row)}
            isTabStop={index === tabStop}
            onFocus={() => setTabStop(index)}
            onOpen={() => onOpen(row)}
          />
        ))}
      </div>
    </section>
  );
}
