/*
 * Lays out the open project either as floating panels or in a dock. The panels are written once,
 * and each is wrapped in a portal that leaves it in the column or sends it to its dock panel,
 * depending on the layout. The engine preview and the script editor instead depend on a container
 * being there to receive them. The 3D view is told to show only when nothing covers it.
 */
import { useState } from 'react';
import { pluralize } from '../../base/pluralize';
import { buildEncryptedProjectPackage } from '../../document/package/openProjectPackage';
import { openingOf } from '../../document/session/openProject';
import { useProjectStore } from '../../document/store/projectStore';
import FaceMaskEditorHost from '../../face/mask-editor/FaceMaskEditorHost';
import { ViewportOnDemand } from '../../scene/viewport/ViewportOnDemand';
import { Button } from '../../ui/controls/Button';
import { FloatingPanel } from '../../ui/controls/FloatingPanel';
import { useIsWindowCovered } from '../../ui/modal/coveredWindow';
import { LazyPanel } from '../../workbench/panel/LazyPanel';
import { PlayButton } from '../editor/topbar/PlayButton';
import { PreviewSourceSelect } from '../editor/topbar/PreviewSourceSelect';
import { AssetDropZone } from './assets/AssetDropZone';
import { AssetsPanel } from './assets/AssetsPanel';
import {
  importAsset,
  importPngSequence,
  keepFolderPicker,
  requestModelImport,
  usePendingModels,
} from './assets/importAsset';
import { BottomDock } from './bottom/BottomDock';
import { useClassicWindow } from './classicWindow';
import { DockPortal, useDockTarget, useIsInFront } from './dock/DockPortal';
import { DockWorkspace } from './dock/DockWorkspace';
import { useDockUsed } from './layoutChoice';
import { SelectedAssetPanel } from './properties/model/SelectedAssetPanel';
import { PropertiesPanel } from './properties/PropertiesPanel';
import { ScriptWindow } from './ScriptWindow';
import styles from './WorkArea.module.css';

/** The open project, in floating panels over the 3D view or in a dock. */
export function WorkArea() {
  // The column is hidden in the dock layout but must stay mounted, because the portals inside it
  // still feed the dock panels. The script editor is rendered in both layouts: its container comes
  // from the dock in one and from the script window in the other, which is why that window is left
  // out when the dock is used.
  const usesDock = useDockUsed();
  return (
    <main className={styles.area}>
      <AssetDropZone onFolderInputRefReady={keepFolderPicker} onModelImport={requestModelImport}>
        {usesDock && <DockWorkspace />}
        <FaceMaskEditorHost />
        {usesDock ? <EnginePreview /> : <ScriptWindow />}
        <ScriptEditor />
        <div className={styles.column} hidden={usesDock}>
          <Toolbar />
          <div className={styles.content}>
            <SceneView usesDock={usesDock} />
            <DockPortal panelId="assets" active={usesDock}>
              <Assets isDocked={usesDock} />
            </DockPortal>
            <DockPortal panelId="properties" active={usesDock}>
              <div className={usesDock ? undefined : styles.properties}>
                <PropertiesPanel />
              </div>
            </DockPortal>
            <SelectedAssetPanel />
          </div>
          <DockPortal panelId="bottomDock" active={usesDock}>
            <BottomDock isDocked={usesDock} />
          </DockPortal>
        </div>
      </AssetDropZone>
    </main>
  );
}

function Toolbar() {
  const displayName = useProjectStore(({ project }) => project?.manifest.displayName);
  // Selecting the number and not the list means the toolbar redraws when the count changes, not at
  // each edit of an asset. Without a project it is 0.
  const count = useProjectStore(({ project }) => project?.assets.length ?? 0);
  return (
    <div role="toolbar" aria-label="Project" className={styles.toolbar}>
      <strong className={styles.name}>{displayName}</strong>
      <span className={styles.count}>• {pluralize(count, 'asset')}</span>
      <Button onClick={importAsset}>Import Asset</Button>
      <Button title="Import a folder containing PNG sequence frames" onClick={importPngSequence}>
        Import PNG Sequence
      </Button>
    </div>
  );
}

function SceneView({ usesDock }: { readonly usesDock: boolean }) {
  const isInFront = useIsInFront('viewport');
  // Being in front matters only in the dock, where another tab can hide the view. An uncovered
  // view behind a tab is not shown; the same values in the floating layout show it.
  const isCovered = useIsCovered();
  return (
    <DockPortal panelId="viewport" active={usesDock}>
      <div className={styles.scene} data-covered={!usesDock}>
        <ViewportOnDemand isShown={!isCovered && (!usesDock || isInFront)} />
      </div>
    </DockPortal>
  );
}

/** Under a dialog the view stands still: drawing it costs more than all the rest of the window. */
function useIsCovered(): boolean {
  // Each hook gets its own line before the results are joined. Calling them inside the ||
  // expression would skip the later ones as soon as one is true, and React needs the same hooks in
  // the same order on every render.
  const isAsking = usePendingModels(({ models }) => models.length > 0);
  const isUnderEditor = useIsWindowCovered();
  const hasDialog = useClassicWindow((store) => store.exportDialogOpen || store.liveSetupOpen);
  return isAsking || isUnderEditor || hasDialog;
}

function Assets({ isDocked }: { readonly isDocked: boolean }) {
  // Read before the branch, since a hook may not follow a conditional return, although only the
  // floating panel uses it.
  const searchQuery = useClassicWindow((store) => store.searchQuery);
  // A dock panel has its title on its tab.
  if (isDocked) {
    return (
      <div className={styles.docked}>
        <AssetsPanel />
      </div>
    );
  }
  return (
    <div className={styles.assets}>
      <FloatingPanel title="Assets" searchQuery={searchQuery}>
        <AssetsPanel />
      </FloatingPanel>
    </div>
  );
}

/**
 * Kept outside the component, so the panel receives the same props object on each render.
 */
const enginePreview = { buildPackage: buildEncryptedProjectPackage };

/** Ends with its panel: a closed one must not keep the camera. */
function EnginePreview() {
  const target = useDockTarget('enginePreview');
  if (!target) return null;
  // Always active, because this component is rendered only in the dock layout.
  return (
    <DockPortal panelId="enginePreview" active>
      <div className={styles.preview}>
        <div role="toolbar" aria-label="Engine preview" className={styles.controls}>
          <PlayButton />
          <PreviewSourceSelect />
        </div>
        <LazyPanel name="EnginePreviewPanel" title="Engine preview" panelProps={enginePreview} />
      </div>
    </DockPortal>
  );
}

/** Keeps its text while its panel is closed, but loads only once it is first opened. */
function ScriptEditor() {
  // Serves as the key of the panel below: another opening gives a new key, so React mounts a fresh
  // editor and no state of the previous project's script stays in it.
  const opening = useProjectStore(({ project }) => openingOf(project));
  const isOpen = useDockTarget('scriptEditor') !== null;
  const [wasOpen, setWasOpen] = useState(isOpen);
  // Set while rendering, so React draws again at once with the new value. The check on wasOpen
  // prevents an endless loop, and nothing sets it back to false: open, close, open leaves it true
  // from the first opening on.
  if (isOpen && !wasOpen) setWasOpen(true);
  if (!wasOpen) return null;
  return (
    <DockPortal panelId="scriptEditor" active>
      <div className={styles.script}>
        <LazyPanel key={opening} name="ScriptEditorPanel" title="Script editor" />
      </div>
    </DockPortal>
  );
}
