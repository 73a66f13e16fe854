/*
 * Arranges the stage: a header with the view switch and scene controls, and below it the views
 * themselves. The current view lives in the shell store, so the tools can change it as well as the
 * switch here. The 3D module is loaded once in this component and handed to both the header
 * controls and SceneView. The Layout view is offered only while the manifest has a media or text
 * layer.
 */
import { useEffect, useState } from 'react';
import { asList, isObject } from '../../../base/json';
import type { FilterManifest } from '../../../document/filterManifest';
import { useProjectStore } from '../../../document/store/projectStore';
import { SegmentedControl } from '../../../ui/controls/SegmentedControl';
import { loadAppPart } from '../../../workbench/appParts';
import { LazyPanel } from '../../../workbench/panel/LazyPanel';
import { useOnDemand } from '../../../workbench/panel/useOnDemand';
import { type StageView, useShellUi } from '../../../workbench/shellUi';
import { LayoutCanvas } from '../layout/LayoutCanvas';
import type { StageTool } from '../rail/stageTools';
import { BackdropSelect, SceneButtons } from './SceneControls';
import { SceneView } from './SceneView';
import styles from './Stage.module.css';
import { StageReadout } from './StageReadout';
import { StageStatus } from './StageStatus';

interface StageProps {
  readonly tool: StageTool;
  /**
   * Passed on to the preview panel, which receives it as buildPackage.
   */
  readonly buildPreviewPackage: () => Promise<Blob>;
}

/**
 * The order here is the order of the segments in the header.
 */
const views: readonly { readonly value: StageView; readonly label: string }[] = [
  { value: 'scene', label: '3D' },
  { value: 'layout', label: 'Layout' },
  { value: 'preview', label: 'Preview' },
  { value: 'perf', label: 'Performance' },
];
/**
 * Built once, so the switch gets the same list on every render.
 */
const viewsWithoutLayout = views.filter(({ value }) => value !== 'layout');

/** The filter in one of four views; all but the performance report stay alive while hidden. */
export function Stage({ tool, buildPreviewPackage }: StageProps) {
  const view = useShellUi((shell) => shell.stageView);
  // The selector returns a boolean, so edits to the project render the stage again only when the
  // answer flips.
  const hasLayout = useProjectStore(({ project }) => hasPlacedLayers(project?.manifest));
  // Kept here because the button in the header sets it and the scene below draws it; it survives a
  // change of view.
  const [hasFaceGuide, setFaceGuide] = useState(false);
  // A failed load leaves the header without scene controls, and SceneView shows the message.
  const { part: scene, error: sceneError } = useOnDemand('SceneView', () =>
    loadAppPart('SceneView'),
  );
  const { setStageView } = useShellUi.getState();

  // When the last placed layer goes while Layout is open, its segment disappears from the switch.
  // Moving to the preview keeps the current view among those on offer.
  useEffect(() => {
    if (view === 'layout' && !hasLayout) setStageView('preview');
  }, [view, hasLayout, setStageView]);

  // Scene and preview are only marked with data-hidden, whereas the performance report is mounted
  // on opening and starts afresh each time.
  return (
    <section aria-label="Stage" className={styles.stage}>
      <header className={styles.header}>
        <div className={styles.corner}>
          {view === 'scene' && scene && <BackdropSelect scene={scene} />}
        </div>
        <SegmentedControl
          aria-label="Viewport content"
          value={view}
          items={hasLayout ? views : viewsWithoutLayout}
          onChange={(value) => setStageView(value as StageView)}
        />
        <div className={styles.corner}>
          <StageStatus />
          <StageReadout />
          {view === 'scene' && scene && (
            <SceneButtons scene={scene} hasFaceGuide={hasFaceGuide} setFaceGuide={setFaceGuide} />
          )}
        </div>
      </header>
      <div className={styles.views}>
        <div className={styles.view} data-hidden={view !== 'scene'}>
          <SceneView
            scene={scene}
            error={sceneError}
            tool={tool}
            isShown={view === 'scene'}
            hasFaceGuide={hasFaceGuide}
          />
        </div>
        <LayoutCanvas tool={tool} />
        <div className={styles.view} data-hidden={view !== 'preview'}>
          <LazyPanel
            name="EnginePreviewPanel"
            title="Preview"
            panelProps={{ buildPackage: buildPreviewPackage }}
          />
        </div>
        {view === 'perf' && (
          <div className={styles.view}>
            <LazyPanel name="PerformanceView" title="Performance" />
          </div>
        )}
      </div>
    </section>
  );
}

/**
 * Takes the manifest as unchecked data: entries that aren't objects are skipped, and without a
 * manifest the answer is meant to be no. One media or text layer is enough, even a hidden one.
 */
function hasPlacedLayers(manifest: FilterManifest | undefined): boolean {
  return asList(manifest?.layers).some(
    (layer) => isObject(layer) && (layer.type === 'media' || layer.type === 'text'),
  );
}
