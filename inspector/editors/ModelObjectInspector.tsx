/*
 * Shows one 3D object under a header with its file name and packed size, and splits its settings
 * over five tabs. The asset key and manifest pointer from the selected row are resolved into one
 * bundle of props that four of the tabs receive whole, while the details tab gets only what it
 * displays. Which tab is open is local state tied to the shell's selection, so a new selection can
 * switch the tab and a click on the segments can override it.
 */
import { useState } from 'react';
import { asObject } from '../../base/json';
import { assetFileName } from '../../document/manifest/assetKeys';
import { getAtPointer } from '../../document/manifest/pointer';
import { findProjectFile } from '../../document/manifest/projectFiles';
import { formatBytes } from '../../document/packageSize/formatBytes';
import { sizeRowForAsset } from '../../document/packageSize/measurePackage';
import { usePackageSize } from '../../document/store/usePackageSize';
import { type ShellSelection, useShellUi } from '../../workbench/shellUi';
import { InspectorSegments } from '../fields/InspectorSegments';
import type { EditorProps } from '../inspectorContext';
import { ObjectReflectionOverride } from '../lighting/ObjectReflectionOverride';
import { BlendshapeBindings } from '../model/BlendshapeBindings';
import { DetailsTab } from '../model/DetailsTab';
import { MaterialsSection } from '../model/MaterialsSection';
import { MotionTab } from '../model/MotionTab';
import styles from '../model/model.module.css';
import type { ModelProps } from '../model/modelProps';
import { TransformTab } from '../model/TransformTab';
import { InspectorBody } from '../pieces/InspectorBody';
import { InspectorHeader } from '../pieces/InspectorHeader';

/**
 * These values must match the list below and the branches in the render, since the segment
 * control's choice is cast to this type without a check.
 */
type Tab = 'transform' | 'materials' | 'motion' | 'shapes' | 'details';

const tabs: readonly { readonly value: Tab; readonly label: string }[] = [
  { value: 'transform', label: 'Transform' },
  { value: 'materials', label: 'Materials' },
  { value: 'motion', label: 'Motion' },
  { value: 'shapes', label: 'Shapes' },
  { value: 'details', label: 'Details' },
];

/** One 3D object of the filter. */
export function ModelObjectInspector({ row, ctx }: EditorProps) {
  const { manifest, assets } = ctx;
  const { path, ref: assetKey = '' } = row.source;
  const entry = asObject(getAtPointer(manifest, path));
  // The size row may be missing, in which case packed stays undefined and the header shows the
  // file name by itself.
  const sizeRow = sizeRowForAsset(usePackageSize(manifest, assets), manifest, assetKey);
  const packed = sizeRow && formatBytes(sizeRow.packedBytes);
  const fileName = assetFileName(manifest, assetKey);
  const asset = findProjectFile(manifest, assets, assetKey);
  // The entry is for reading; pointer and assetKey travel with it so that a tab can address the
  // same object in the manifest.
  const model: ModelProps = { ctx, assetKey, pointer: path, entry, asset };
  const [tab, setTab] = useTab();
  return (
    <InspectorBody>
      <InspectorHeader title={row.title} detail={packed ? `${fileName} · ${packed}` : fileName} />
      <InspectorSegments
        aria-label="Object properties section"
        className={styles.tabs}
        value={tab}
        items={tabs}
        onChange={(chosen) => setTab(chosen as Tab)}
      />
      {tab === 'transform' && <TransformTab {...model} />}
      {tab === 'materials' && (
        <>
          <MaterialsSection {...model} />
          <ObjectReflectionOverride {...model} />
        </>
      )}
      {tab === 'motion' && <MotionTab {...model} />}
      {tab === 'shapes' && <BlendshapeBindings {...model} />}
      {tab === 'details' && <DetailsTab entry={entry} fileName={fileName} packed={packed} />}
    </InspectorBody>
  );
}

/** Follows what was chosen elsewhere, such as a material or an animation. */
function useTab() {
  const selection = useShellUi((shell) => shell.selection);
  // The tab is stored with the selection it was chosen for, which is how a later render can tell
  // that the selection has moved on. The first render opens the tab the selection asks for, or the
  // transform tab.
  const [shown, setShown] = useState<{ selection: typeof selection; tab: Tab }>({
    selection,
    tab: wantedTab(selection) ?? 'transform',
  });
  // Setting state during render makes React render again before it goes on to the children, so the
  // old tab is not painted first. The new selection must be stored too, or this condition would
  // stay true and loop. A selection that asks for no tab keeps the current one.
  if (shown.selection !== selection) {
    setShown({ selection, tab: wantedTab(selection) ?? shown.tab });
  }
  return [shown.tab, (tab: Tab) => setShown({ selection, tab })] as const;
}

/**
 * A material wins over any detail. Otherwise the end of the detail path decides: one ending in
 * /animation opens the motion tab, and one with another ending gives undefined, which leaves the
 * choice to the caller.
 */
function wantedTab(selection: ShellSelection | null): Tab | undefined {
  if (selection?.material) return 'materials';
  if (selection?.detail?.endsWith('/faceAnchor')) return 'transform';
  return selection?.detail?.endsWith('/animation') ? 'motion' : undefined;
}
