/*
 * Shows the assets and the manifest of a project in two tabs, with an estimated package size under
 * the assets, and runs the export passed in by the parent. Whether it is open is the parent's
 * state; the chosen tab and the running export are its own, and outlast closing because the
 * component returns null instead of being unmounted. The tabs derive what they show from the
 * project record and change nothing in it.
 */
import { Box, Braces, Package, Upload } from 'lucide-react';
import { useDeferredValue, useId, useMemo, useState } from 'react';
import { stringOr } from '../../../base/json';
import { formatSizeShort } from '../../../document/packageSize/formatBytes';
import { buildPackageSizeReport } from '../../../document/packageSize/packageSizeReport';
import type { ProjectAsset, ProjectRecord } from '../../../document/projectRecord';
import { Button } from '../../../ui/controls/Button';
import { Tabs } from '../../../ui/controls/Tabs';
import { icon } from '../../../ui/icons/icon';
import { DialogCard } from '../../../ui/modal/DialogCard';
import { ModalOverlay } from '../../../ui/modal/ModalOverlay';
import styles from './ExportPackageDialog.module.css';

const PackageIcon = icon(Package, 18);
const AssetsIcon = icon(Box, 13);
const ManifestIcon = icon(Braces, 13);
const ExportIcon = icon(Upload, 14);

interface ExportPackageDialogProps {
  readonly open: boolean;
  readonly onOpenChange: (isOpen: boolean) => void;
  /** Needed only while the dialog is open. */
  readonly project: ProjectRecord | null;
  /**
   * Has to reject when the export fails: a promise that resolves closes the dialog.
   */
  readonly onExport: () => Promise<void>;
}

/** Shows what the package will hold, and starts the export. */
export function ExportPackageDialog(props: ExportPackageDialogProps) {
  const { open, onOpenChange, project, onExport } = props;
  const [tab, setTab] = useState('assets');
  const [isExporting, setExporting] = useState(false);
  const titleId = useId();
  // Stays below the hooks, which must run in the same order on every render, open or closed.
  if (!open || !project) return null;

  const close = () => onOpenChange(false);
  // Closes the dialog only after success. A failure is logged and leaves it open, and `finally`
  // enables the button again either way, so that the export can be repeated.
  const runExport = async () => {
    setExporting(true);
    try {
      await onExport();
      close();
    } catch (error) {
      console.error('Export failed:', error);
    } finally {
      setExporting(false);
    }
  };

  return (
    <ModalOverlay onClose={close} labelledBy={titleId}>
      <DialogCard
        width={620}
        scrollBody
        titleId={titleId}
        title={
          <span className={styles.title}>
            <PackageIcon /> Export Package
          </span>
        }
        closeLabel="Close"
        onClose={close}
        footer={
          <>
            <span className={styles.output}>Output: {project.name}.kelvra</span>
            <Button onClick={close}>Cancel</Button>
            <Button
              variant="primary"
              icon={<ExportIcon />}
              disabled={isExporting || !hasContent(project)}
              onClick={runExport}
            >
              {isExporting ? 'Exporting...' : 'Export'}
            </Button>
          </>
        }
      >
        <div className={styles.body}>
          <Tabs
            aria-label="Contents"
            value={tab}
            onChange={setTab}
            items={[
              {
                value: 'assets',
                label: (
                  <span className={styles.tab}>
                    <AssetsIcon /> Assets ({project.assets.length})
                  </span>
                ),
              },
              {
                value: 'manifest',
                label: (
                  <span className={styles.tab}>
                    <ManifestIcon /> Manifest
                  </span>
                ),
              },
            ]}
          />
          {tab === 'assets' ? <AssetsTab project={project} /> : <ManifestTab project={project} />}
        </div>
      </DialogCard>
    </ModalOverlay>
  );
}

/** Without files, only a face mask drawn by its own shader is worth a package. */
function hasContent({ assets, manifest }: ProjectRecord): boolean {
  // Both `metadata` and `faceMask` may be absent; the three values are then undefined and the mask
  // does not count.
  const { enabled, shaderMode, fragmentShader } = manifest.metadata?.faceMask ?? {};
  // A shader of nothing but spaces or line breaks is trimmed to '' and counts as none.
  const hasShader = shaderMode === 'shader' && stringOr(fragmentShader).trim() !== '';
  // One asset is enough, whatever the mask. With no assets, the mask must be enabled, in 'shader'
  // mode and have shader text; if one of these is missing, Export stays disabled.
  return assets.length > 0 || (enabled === true && hasShader);
}

interface TabProps {
  readonly project: ProjectRecord;
}

function AssetsTab({ project: { assets, manifest } }: TabProps) {
  // Goes through the list once per type. The total is taken from the list's length and not from
  // these counts, so an asset of a type without a tile is still part of it.
  const count = (type: ProjectAsset['type']) => assets.filter((one) => one.type === type).length;
  const tiles = [
    ['Total Assets', assets.length],
    ['Models', count('model')],
    ['Textures', count('texture')],
    ['Sequences', count('sequence')],
  ] as const;
  return (
    <>
      <dl className={styles.tiles}>
        {tiles.map(([caption, number]) => (
          <div key={caption} className={styles.tile}>
            <dt>{caption}</dt>
            <dd>{number}</dd>
          </div>
        ))}
      </dl>
      <h3 className={styles.heading}>Included Assets</h3>
      {assets.length === 0 ? (
        <p className={styles.none}>No assets in project</p>
      ) : (
        <div className={styles.scroll}>
          <table className={styles.table}>
            <thead>
              <tr>
                <th>Name</th>
                <th>Type</th>
                <th>Size</th>
              </tr>
            </thead>
            <tbody>
              {assets.map(({ id, name, originalPath, type, metadata }) => (
                <tr key={id}>
                  <td className={styles.path} title={originalPath || name}>
                    {originalPath || name}
                  </td>
                  <td>
                    <span className={styles.badge} data-type={type}>
                      {type}
                    </span>
                  </td>
                  <td>{formatSizeShort(metadata.fileSize ?? 0)}</td>
                </tr>
              ))}
            </tbody>
          </table>
        </div>
      )}
      <PackageSize manifest={manifest} assets={assets} />
    </>
  );
}

/** Comes after the rest of the dialog: it takes a whole build. */
function PackageSize(contents: Pick<ProjectRecord, 'manifest' | 'assets'>) {
  // `contents` is a new object on each render, while the manifest and the assets in it may be the
  // same. Keeping one object for the same pair stops the deferred value from changing, and the
  // size from being built again, on unrelated renders.
  const wanted = useMemo(
    () => ({ manifest: contents.manifest, assets: contents.assets }),
    [contents.manifest, contents.assets],
  );
  // Null on the first render, so the dialog appears with '…' in place of the size; React then
  // renders again in the background with the real contents. After a later change the previous size
  // stays visible until the new one is ready.
  const measured = useDeferredValue(wanted, null);
  // Null means not measured yet. A total of 0 bytes is a result and is shown as a size, which is
  // why the text below compares with null.
  const bytes = useMemo(
    () => measured && buildPackageSizeReport(measured.manifest, measured.assets).totalBytes,
    [measured],
  );
  return (
    <p className={styles.size}>
      Estimated package size: <strong>{bytes === null ? '…' : formatSizeShort(bytes)}</strong>
    </p>
  );
}

function ManifestTab({ project: { manifest } }: TabProps) {
  // Indented by two spaces for reading, and built again only when the manifest object is replaced.
  const text = useMemo(() => JSON.stringify(manifest, null, 2), [manifest]);
  return (
    <>
      <p className={styles.none}>
        This is the manifest.json that will be included in the exported package:
      </p>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must be able to scroll it */}
      <pre tabIndex={0} className={styles.manifest}>
        {text}
      </pre>
    </>
  );
}
