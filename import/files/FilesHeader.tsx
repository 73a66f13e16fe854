/*
 * Heads the files panel with the total packed size, a bar that splits it by group, the search
 * field, the import button and the choice of kind. It holds no state: the filter comes in from the
 * parent, and each change goes back as a whole new filter object. The import button opens the file
 * picker directly.
 */
import { FolderOpen } from 'lucide-react';
import { formatBytes } from '../../document/packageSize/formatBytes';
import { type PackageGroup, packageGroups } from '../../document/packageSize/reportRows';
import { Button } from '../../ui/controls/Button';
import { SearchField } from '../../ui/controls/SearchField';
import { SegmentedControl } from '../../ui/controls/SegmentedControl';
import { icon } from '../../ui/icons/icon';
import { filesImportFilters } from '../assets/fileFilters';
import { pickAndImportAsset } from '../assets/pickAndImportAsset';
import styles from './FilesPanel.module.css';
import type { FileFilter, FileKind, FilesView } from './filesView';

/** Here an author brings the new version of a file. */
const importFile = () =>
  pickAndImportAsset(filesImportFilters, undefined, false, undefined, 'replace');

/**
 * Exported because the hint at the end of the files list shows the same icon.
 */
export const ImportIcon = icon(FolderOpen, 14);

/**
 * Typed by PackageGroup, so a new group without a colour fails to compile. Videos and environments
 * share one colour.
 */
const groupColours: Readonly<Record<PackageGroup, string>> = {
  models: 'var(--accent)',
  images: 'var(--t-beauty)',
  videos: 'var(--t-colour)',
  audio: 'var(--t-bg)',
  fonts: 'var(--ring)',
  luts: 'var(--good)',
  shaders: 'var(--muted)',
  scripts: 'var(--dim)',
  environments: 'var(--t-colour)',
};

interface FilesHeaderProps {
  readonly view: FilesView;
  readonly filter: FileFilter;
  /**
   * Receives the complete filter, not just the changed part; the handlers spread the old one so
   * that a new query keeps the kind and the other way round.
   */
  readonly onFilter: (filter: FileFilter) => void;
}

/** What the filter weighs, and which of its files to show. */
export function FilesHeader({ view, filter, onFilter }: FilesHeaderProps) {
  const { rows, size, totals } = view;
  // Every group keeps its place in the control, and one without files is disabled instead of
  // hidden, so the choices don't move about.
  const items = packageGroups.map(({ id, title }) => ({
    value: id,
    label: title,
    disabled: !totals.some(({ group }) => group === id),
  }));
  return (
    <header className={styles.header}>
      <div className={styles.headline}>
        <h2>Files in this filter</h2>
        <span>{formatBytes(size.totalBytes)} packed</span>
      </div>
      <SizeBar totals={totals} />
      <p className={styles.note}>
        Measured after conversion — this is what ships, not what you uploaded.
      </p>
      <div className={styles.search}>
        <SearchField
          label="Search these files"
          value={filter.query}
          onChange={(query) => onFilter({ ...filter, query })}
        />
        <Button icon={<ImportIcon />} onClick={importFile}>
          Import
        </Button>
      </div>
      <SegmentedControl
        aria-label="Filter files by kind"
        value={filter.kind}
        items={[{ value: 'all', label: `All ${rows.length}` }, ...items]}
        onChange={(kind) => onFilter({ ...filter, kind: kind as FileKind })}
        className={styles.kinds}
      />
    </header>
  );
}

/**
 * Each group takes its share of the width: 300 and 100 bytes give 75% and 25%. As colour alone
 * says nothing to a screen reader, the bar counts as one image whose label lists titles and sizes.
 */
function SizeBar({ totals }: Pick<FilesView, 'totals'>) {
  // Can be 0, with no files or with empty ones; the widths then fall back to 0%, since dividing
  // would give NaN.
  const all = totals.reduce((sum, { bytes }) => sum + bytes, 0);
  const titleOf = (group: PackageGroup) => packageGroups.find(({ id }) => id === group)?.title;
  const label = totals.map(({ group, bytes }) => `${titleOf(group)} ${formatBytes(bytes)}`);
  return (
    <div
      role="img"
      aria-label={all > 0 ? label.join(', ') : 'No files yet'}
      className={styles.sizeBar}
    >
      {totals.map(({ group, bytes }) => (
        <span
          key={group}
          style={{
            width: `${all > 0 ? (bytes / all) * 100 : 0}%`,
            background: groupColours[group],
          }}
        />
      ))}
    </div>
  );
}
