/*
 * Draws one file as a row of the list, with a swatch, title, subtitle, packed size and marks for
 * files that grew or have no data. The swatch is shared with the detail page, which shows it
 * larger. Focus and selection are reported upwards, as the list section decides which row is the
 * tab stop.
 */
import type { ReactNode } from 'react';
import { formatByteDelta, formatBytes } from '../../document/packageSize/formatBytes';
import type { PackageReportRow } from '../../document/packageSize/reportRows';
import { classNames } from '../../ui/controls/classNames';
import { ListRow } from '../../ui/controls/ListRow';
import { StatusPill } from '../../ui/controls/StatusPill';
import { Tooltip } from '../../ui/controls/Tooltip';
import styles from './FilesPanel.module.css';
import { fileTitle } from './fileTexts';

interface FileRowProps {
  readonly row: PackageReportRow;
  readonly subtitle: ReactNode;
  /**
   * One row per section should have this set, so that Tab enters the section once.
   */
  readonly isTabStop: boolean;
  readonly onFocus: () => void;
  readonly onOpen: () => void;
}

/**
 * data-file carries the row's key; FilesList finds the row by that attribute when it has to give
 * it the focus.
 */
export function FileRow({ row, subtitle, isTabStop, onFocus, onOpen }: FileRowProps) {
  return (
    <ListRow
      data-file={row.key}
      tabbable={isTabStop}
      icon={<FileSwatch type={row.type} />}
      label={fileTitle(row)}
      secondary={subtitle}
      trailing={
        <>
          {row.inflated && (
            <Tooltip
              text={`Ships ${formatByteDelta(row.deltaBytes ?? 0)} larger than the file you gave us`}
            >
              <StatusPill tone="warning">Larger</StatusPill>
            </Tooltip>
          )}
          {row.dropped && (
            <Tooltip text="This asset has no bytes, so it is left out of the package entirely">
              <StatusPill tone="error">No data</StatusPill>
            </Tooltip>
          )}
          <span className={styles.size}>{formatBytes(row.packedBytes)}</span>
        </>
      }
      onFocus={onFocus}
      onSelect={onOpen}
    />
  );
}

/**
 * Types whose swatch stays plain; the others are hatched.
 */
const textTypes = ['audio', 'script', 'shader'];

/**
 * Pure decoration, hidden from screen readers, because the title beside it names the file.
 */
export function FileSwatch({
  type,
  isLarge,
}: {
  readonly type: string;
  readonly isLarge?: boolean;
}) {
  return (
    <span
      aria-hidden
      className={classNames(
        styles.swatch,
        isLarge && styles.largeSwatch,
        !textTypes.includes(type) && styles.hatched,
      )}
    />
  );
}
