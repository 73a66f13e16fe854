/*
 * Draws the library as a table with one row per filter, in the order given. A row turns the raw
 * record into text through the helpers in libraryTexts and holds no copy of it. Choosing Delete in
 * a row's menu hands the whole record up through onDelete; asking for confirmation and removing
 * are left to the caller.
 */
import { Ellipsis, Trash2 } from 'lucide-react';
import { useState } from 'react';
import { IconButton } from '../ui/controls/IconButton';
import { Menu } from '../ui/controls/Menu';
import { icon } from '../ui/icons/icon';
import styles from './LibraryTable.module.css';
import {
  assetStoreStatusLabel,
  formatLibrarySize,
  formatUpdated,
  libraryToneColours,
  revisionCount,
} from './libraryTexts';
import type { LibraryFilter } from './studioFilters';

interface LibraryTableProps {
  readonly filters: readonly LibraryFilter[];
  readonly onDelete: (filter: LibraryFilter) => void;
}

/**
 * Icons are built once, outside the components. Building them during a render would give React a
 * new component type each time and remount them.
 */
const MoreIcon = icon(Ellipsis);
const DeleteIcon = icon(Trash2, 14);
const revisionHint = 'Library revision — assigned and bumped by the backend on each upload.';

export function LibraryTable({ filters, onDelete }: LibraryTableProps) {
  return (
    <table className={styles.table}>
      <thead>
        <tr>
          <th scope="col">Filter</th>
          <th scope="col" title={revisionHint}>
            Revision
          </th>
          <th scope="col">Status</th>
          <th scope="col">Size</th>
          <th scope="col">Updated</th>
          <th scope="col" aria-label="Actions" />
        </tr>
      </thead>
      <tbody>
        {filters.map((filter) => (
          <LibraryRow key={filter.id} filter={filter} onDelete={onDelete} />
        ))}
      </tbody>
    </table>
  );
}

interface LibraryRowProps {
  readonly filter: LibraryFilter;
  readonly onDelete: (filter: LibraryFilter) => void;
}

/**
 * Missing values fall back rather than leave a gap: no version gives a dash, and an empty filterId
 * gives way to the filename here and to the id in the menu's footer. The revision count shows from
 * two upwards, so a version '3' with four revisions reads "rev 3 · 4 revisions". Delete is the
 * sole item with a value, so onSelect doesn't look at what was chosen.
 */
function LibraryRow({ filter, onDelete }: LibraryRowProps) {
  const { id, name, filterId, filename, version, fileSize, thumbnailUrl } = filter;
  const status = assetStoreStatusLabel(filter);
  const revisions = revisionCount(filter);
  return (
    <tr>
      <td>
        <div className={styles.filter}>
          <Thumbnail key={thumbnailUrl} address={thumbnailUrl} />
          <div className={styles.names}>
            <span title={name} className={styles.name}>
              {name}
            </span>
            <span className={styles.file}>{filterId || filename}</span>
          </div>
        </div>
      </td>
      <td>
        {version ? <span className={styles.value}>rev {version}</span> : '—'}
        {revisions > 1 && <span className={styles.muted}> · {revisions} revisions</span>}
      </td>
      <td style={{ color: libraryToneColours[status.tone] }}>{status.label}</td>
      <td className={styles.value}>{formatLibrarySize(fileSize)}</td>
      <td className={styles.muted}>{formatUpdated(filter, Date.now())}</td>
      <td className={styles.actions}>
        <Menu
          label={`Actions for ${name}`}
          items={[
            { value: 'delete', label: 'Delete', tone: 'quiet', icon: <DeleteIcon /> },
            { kind: 'footer', label: filterId || id },
          ]}
          onSelect={() => onDelete(filter)}
        >
          <IconButton label={`More for ${name}`} className={styles.more}>
            <MoreIcon />
          </IconButton>
        </Menu>
      </td>
    </tr>
  );
}

/**
 * Falls back to a placeholder when there is no address or the picture fails to load. The failure
 * sticks for the life of the component, which is why the row keys it by address: a new address
 * mounts a fresh one that tries again.
 */
function Thumbnail({ address }: { readonly address?: string }) {
  const [failed, setFailed] = useState(false);
  if (!address || failed) return <span className={styles.placeholder} />;
  return <img src={address} alt="" className={styles.picture} onError={() => setFailed(true)} />;
}
