/*
 * Shows the 3D viewport and keeps its stores in step with the shell. The chosen tool becomes a
 * gizmo mode and the selected layer becomes a model id, both written by effects once the scene
 * module has loaded. In the other direction, the scene publishes screen rectangles, and the
 * overlays place the face guide and the selection frame by them. Picking a model in the viewport
 * goes back to the layer selection.
 */
import { useEffect } from 'react';
import { findProjectFile } from '../../../document/manifest/projectFiles';
import { useProjectStore } from '../../../document/store/projectStore';
import { selectLayerOfFile } from '../../../layers/selectLayerRow';
import type { ScreenRect } from '../../../scene/viewport/screenRectStore';
import type { GizmoMode } from '../../../scene/viewport/viewportStore';
import { EmptyState } from '../../../ui/controls/EmptyState';
import { useIsWindowCovered } from '../../../ui/modal/coveredWindow';
import type { AppParts } from '../../../workbench/appParts';
import { PanelPlaceholder } from '../../../workbench/panel/LazyPanel';
import { PanelErrorBoundary } from '../../../workbench/panel/PanelErrorBoundary';
import noticeStyles from '../../../workbench/panel/PanelNotice.module.css';
import { useShellUi } from '../../../workbench/shellUi';
import { useSelectedName } from '../../../workbench/useSelectedName';
import type { StageTool } from '../rail/stageTools';
import { useReadableStore } from '../useReadableStore';
import styles from './Stage.module.css';

interface SceneViewProps {
  /**
   * Undefined until the module has loaded; an error takes precedence over the placeholder.
   */
  readonly scene: AppParts['SceneView'] | undefined;
  readonly error: Error | undefined;
  readonly tool: StageTool;
  /**
   * False while another stage view is in front. The component stays mounted then, so this is how
   * the viewport learns that it is hidden.
   */
  readonly isShown: boolean;
  readonly hasFaceGuide: boolean;
}

/** The 3D scene with what the shell draws over it. */
export function SceneView({ scene, error, tool, isShown, hasFaceGuide }: SceneViewProps) {
  // These hooks come before the early returns because React needs them in the same order on every
  // render, so they have to accept a missing scene.
  useGizmo(scene, tool);
  useSelectedModel(scene);
  // A covered window counts as hidden for the viewport, though the overlays stay.
  const isCovered = useIsWindowCovered();
  if (error) {
    return (
      <div className={noticeStyles.notice}>
        <EmptyState title="3D could not load" hint={error.message} />
      </div>
    );
  }
  if (!scene) return <PanelPlaceholder name="SceneView" title="3D" />;
  return (
    <PanelErrorBoundary name="3D">
      <scene.Viewport3D
        chrome={false}
        isShown={isShown && !isCovered}
        onPickModel={selectLayerOfFile}
      />
      {isShown && <SceneOverlays scene={scene} hasFaceGuide={hasFaceGuide} />}
    </PanelErrorBoundary>
  );
}

/**
 * Tools missing here have no gizmo mode; useGizmo then tells "select" from the rest.
 */
const gizmoModes: Readonly<Partial<Record<StageTool, GizmoMode>>> = {
  move: 'translate',
  rotate: 'rotate',
  resize: 'scale',
};

/** Pinning and masks have handles of their own, so these tools leave the gizmo as it is. */
function useGizmo(scene: AppParts['SceneView'] | undefined, tool: StageTool): void {
  useEffect(() => {
    // The scene is a dependency, so a tool chosen during loading is applied as soon as the module
    // arrives.
    if (!scene) return;
    const { setGizmoEnabled, setGizmoMode } = scene.useViewportStore.getState();
    const mode = gizmoModes[tool];
    // Move, Rotate and Resize switch the gizmo on and set its mode; Select switches it off.
    if (mode) {
      setGizmoEnabled(true);
      setGizmoMode(mode);
    } else if (tool === 'select') setGizmoEnabled(false);
  }, [scene, tool]);
}

/** Tells the 3D scene which model is selected, so that it shows its frame and handles. */
function useSelectedModel(scene: AppParts['SceneView'] | undefined): void {
  const selection = useShellUi((shell) => shell.selection);
  const key = selection?.kind === 'object' ? selection.technicalName : '';
  // Selects just the id, so a project change that leaves it the same doesn't render the view
  // again.
  const assetId = useProjectStore(({ project }) =>
    project ? findProjectFile(project.manifest, project.assets, key)?.id : undefined,
  );
  useEffect(() => {
    // Null clears the model in the scene, for instance when a text is selected after an object.
    scene?.useViewportStore.getState().setSelectedModelAssetId(assetId ?? null);
  }, [scene, assetId]);
}

interface SceneOverlaysProps {
  readonly scene: AppParts['SceneView'];
  readonly hasFaceGuide: boolean;
}

/**
 * A component of its own because it subscribes to stores of the scene, which exist only after
 * loading. It is unmounted while the stage shows another view.
 */
function SceneOverlays({ scene, hasFaceGuide }: SceneOverlaysProps) {
  const faceRect = useReadableStore(scene.useScreenRectStore, (store) => store.faceRect, null);
  const areLightsShown = useReadableStore(
    scene.useLightsEditorStore,
    (store) => store.visible,
    false,
  );
  return (
    <>
      {hasFaceGuide && faceRect && (
        <div className={`${styles.overlay} ${styles.faceGuide}`} style={frameStyle(faceRect)} />
      )}
      <SelectionFrame scene={scene} />
      {areLightsShown && (
        <div className={styles.lighting}>
          <scene.LightingEditor />
        </div>
      )}
    </>
  );
}

/** In px; the height with the gap to the frame. */
const tagHeight = 28;
/**
 * The least distance, in px, kept between the tag and the stage edges at the left and top.
 */
const tagMargin = 6;

function SelectionFrame({ scene }: Pick<SceneOverlaysProps, 'scene'>) {
  const rect = useReadableStore(scene.useScreenRectStore, (store) => store.rect, null);
  const selection = useShellUi((shell) => shell.selection);
  const name = useSelectedName();
  // The technical name is added to the tag only in the "everything" mode.
  const namesKeys = useShellUi((shell) => shell.mode === 'everything');
  // Needs both: a selection without a rectangle has no place on the stage, and a rectangle alone
  // has no name.
  if (!selection || !rect) return null;
  const key = namesKeys && selection.technicalName ? ` · ${selection.technicalName}` : '';
  return (
    <div className={`${styles.overlay} ${styles.selection}`} style={frameStyle(rect)}>
      <span className={styles.tag} style={{ translate: insideStage(rect) }}>
        {name}
        {key}
      </span>
    </div>
  );
}

/** Where the tag goes when the frame begins outside the stage. */
function insideStage({ x, y }: ScreenRect): string {
  // Shifts the tag only as far as needed. A frame at x -40, y 10 gives "46px 24px"; one at x 100,
  // y 50 gives "0px 0px". The sideways shift starts below x 6, the downward one below y 34.
  return `${Math.max(0, tagMargin - x)}px ${Math.max(0, tagMargin + tagHeight - y)}px`;
}

/**
 * Places an overlay by translate, with the rectangle's x and y measured from the overlay's own
 * starting position.
 */
function frameStyle({ x, y, width, height }: ScreenRect) {
  return { width, height, translate: `${x}px ${y}px` };
}
