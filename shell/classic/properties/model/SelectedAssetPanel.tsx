/*
 * Shows position, rotation and scale of the selected asset in a floating panel, with buttons that
 * apply its transform or animation to the manifest. The numbers come from transformOf, so they
 * include edits that haven't been applied yet.
 */
import { useProjectStore } from '../../../../document/store/projectStore';
import { Button } from '../../../../ui/controls/Button';
import { FloatingPanel } from '../../../../ui/controls/FloatingPanel';
import { useClassicWindow } from '../../classicWindow';
import { useSelectedAsset } from '../../selectedAsset';
import { applyAnimation, applyTransform, transformOf } from './modelSettings';
import styles from './SelectedAssetPanel.module.css';

/**
 * Rounds for display only: [0, 10, 0] with one decimal gives "[0.0, 10.0, 0.0]".
 */
const list = (values: readonly number[], decimals: number) =>
  `[${values.map((value) => value.toFixed(decimals)).join(', ')}]`;

/** The selected file's place at a glance, over the 3D view. */
export function SelectedAssetPanel() {
  const asset = useSelectedAsset();
  const searchQuery = useClassicWindow((store) => store.searchQuery);
  const manifest = useProjectStore(({ project }) => project?.manifest);
  // Must stay below the hooks, which React needs to run in the same order at each render.
  if (!asset) return null;
  // The manifest from the subscription is passed in so that the panel follows changes to it.
  const { position, rotation, scale } = transformOf(asset, manifest);
  return (
    <div className={styles.place}>
      <FloatingPanel key={asset.id} title={asset.name} searchQuery={searchQuery}>
        <p className={styles.values}>pos: {list(position, 1)}</p>
        <p className={styles.values}>rot: {list(rotation, 0)}</p>
        <p className={styles.values}>scale: {list(scale, 2)}</p>
        <div className={styles.actions}>
          <Button onClick={() => applyTransform(asset)}>Save</Button>
          <Button onClick={() => applyAnimation(asset)}>Animation</Button>
        </div>
      </FloatingPanel>
    </div>
  );
}
