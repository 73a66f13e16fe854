/*
 * Shows the files of the open project as a list or, once a row is opened, as the detail of one
 * file. The manifest and assets come from the project store, are measured, and reach the drawing
 * part as one measurement. Filter, open row and next focus are local state there, and deleting or
 * going back always leads through the list with a focus target.
 */
import { memo, useState } from 'react';
import type { PackageReportRow } from '../../document/packageSize/reportRows';
import { openingOf } from '../../document/session/openProject';
import { useProjectStore } from '../../document/store/projectStore';
import { type Measurement, usePackageSize } from '../../document/store/usePackageSize';
import { EmptyState } from '../../ui/controls/EmptyState';
import { deleteFiles } from './deleteFiles';
import { FileDetail } from './FileDetail';
import { FilesHeader } from './FilesHeader';
import { FilesList } from './FilesList';
import styles from './FilesPanel.module.css';
import { type FileFilter, filterRows, useFilesView } from './filesView';

/** Every file that the open filter ships, with its size and its users. */
export function FilesPanel() {
  const manifest = useProjectStore(({ project }) => project?.manifest);
  const assets = useProjectStore(({ project }) => project?.assets);
  const opening = useProjectStore(({ project }) => openingOf(project));
  if (!manifest || !assets) {
    return (
      <EmptyState
        className={styles.empty}
        title="No filter open"
        hint="Open or create a filter and its files appear here with what each one costs."
      />
    );
  }
  // A changed key mounts everything below anew, so another opening starts without the filter, open
  // row or focus of the last one.
  return <MeasuredFiles key={opening} manifest={manifest} assets={assets} />;
}

/**
 * A component of its own because the hook needs both values, and hooks may not follow the early
 * return above.
 */
function MeasuredFiles({ manifest, assets }: Pick<Measurement, 'manifest' | 'assets'>) {
  return <Files measurement={usePackageSize(manifest, assets)} />;
}

/** Drawn anew only once the edits have paused and the package is measured. */
const Files = memo(function Files({ measurement }: { readonly measurement: Measurement }) {
  const view = useFilesView(measurement);
  const [filter, setFilter] = useState<FileFilter>({ query: '', kind: 'all' });
  const [openKey, setOpenKey] = useState<string | null>(null);
  /** The row that gets the focus when the list is drawn next. */
  const [focus, setFocus] = useState<{ readonly key: string | undefined }>();
  // Looked up by key in each measurement. When the row is gone, this is undefined and the list
  // shows again.
  const openRow = view.rows.find(({ key }) => key === openKey);
  const shown = filterRows(view.rows, filter);

  const showList = (key: string | undefined) => {
    // A new object each time, so asking for the same row twice is still a change of state.
    setFocus({ key });
    setOpenKey(null);
  };
  const remove = (row: PackageReportRow) => {
    if (!deleteFiles(row, view.usersOf(row))) return;
    // Used rows first, then unused ones, each in their shown order; the copy keeps the sort off
    // the shown rows. With hat used and old and lost unused, deleting old leads to lost, and
    // deleting lost leads to old.
    const order = [...shown].sort(
      (a, b) => Number(view.unused.has(a)) - Number(view.unused.has(b)),
    );
    // A row that the filter hides gives -1, so the focus goes to the first shown row.
    const place = order.indexOf(row);
    showList((order[place + 1] ?? order[place - 1])?.key);
  };

  return (
    <div className={styles.panel}>
      <FilesHeader view={view} filter={filter} onFilter={setFilter} />
      <div className={styles.content}>
        {openRow ? (
          <FileDetail
            key={openRow.key}
            row={openRow}
            asset={view.assets.find(({ id }) => id === openRow.files[0]?.assetId)}
            users={view.usersOf(openRow)}
            onBack={() => showList(openRow.key)}
            onDelete={() => remove(openRow)}
          />
        ) : (
          <FilesList
            view={view}
            shown={shown}
            isFiltered={filter.query !== '' || filter.kind !== 'all'}
            focus={focus}
            onOpen={(row) => {
              useProjectStore.getState().selectAsset(row.files[0]?.assetId ?? null);
              setOpenKey(row.key);
            }}
            onRemove={remove}
          />
        )}
      </div>
    </div>
  );
});
