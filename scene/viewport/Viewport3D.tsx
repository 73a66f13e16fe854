/*
 * Draws the reference head, its face mask and the project's models in one canvas, with the camera
 * buttons and help laid over it as plain HTML. What to draw comes from the project and viewport
 * stores, read inside the canvas by the components that need it, while the props carry just the
 * frame, the visibility and the pick callback. The head and the models share one motion rig, so
 * they move together. Weights gathered while a frame is worked out go to the blendshape store in
 * that same frame.
 */
import { Canvas, useFrame } from '@react-three/fiber';
import { memo, Suspense, useEffect, useMemo } from 'react';
import { useProjectStore } from '../../document/store/projectStore';
import { customMaskShader, findFaceMaskAsset, maskSurfaceMode } from '../maskSurface';
import { useBlendshapeClipStore } from '../panels/blendshapes/blendshapeClipStore';
import { BackgroundSwatches } from './BackgroundSwatches';
import { viewportBackgroundStyle } from './backgrounds';
import { AxisViewButtons } from './camera/AxisViewButtons';
import { CameraControls } from './camera/CameraControls';
import { freeOrbitFov } from './camera/faceFraming';
import { frameOrder } from './frameOrder';
import { HeadMotionRig } from './HeadMotionRig';
import { LightHandles } from './lights/LightHandles';
import { FaceMaskOverlay } from './mask/FaceMaskOverlay';
import { takeMorphWeights } from './models/jointWeights';
import { ModelPreviewLoader } from './models/ModelPreviewLoader';
import { listShownModels } from './models/shownModels';
import { useRedraw } from './redraw';
import { ScreenRectTracker } from './ScreenRectTracker';
import { FaceTransformAxes, LandmarkMarkers } from './stage/LandmarkMarkers';
import { FaceMeshSurface, HeadOccluder } from './stage/ReferenceHead';
import { SceneEnvironment } from './stage/SceneEnvironment';
import { SceneLightsAndGuides } from './stage/SceneLightsAndGuides';
import styles from './Viewport3D.module.css';
import { useViewportStore } from './viewportStore';

interface Viewport3DProps {
  /** The help box and the background swatches. */
  readonly chrome?: boolean;
  /** A hidden view keeps its state and draws nothing. */
  readonly isShown?: boolean;
  /** Called with the project's file of a model that was clicked; without it, the view selects it. */
  readonly onPickModel?: (assetId: string) => void;
}

/**
 * Viewport3D has already filled in the default, so the components below can call the callback
 * without a check.
 */
type PickProps = Required<Pick<Viewport3DProps, 'onPickModel'>>;

const camera = { fov: freeOrbitFov, near: 0.1, far: 1000, position: [0, 0, 40] } as const;
/**
 * With alpha, the CSS background of the surrounding element shows through wherever nothing is
 * drawn. The kept drawing buffer lets the canvas be read as a picture after the frame has been
 * presented.
 */
const renderer = { antialias: true, alpha: true, preserveDrawingBuffer: true } as const;

/** The reference head with all that the filter puts on it. */
export function Viewport3D({
  chrome = true,
  isShown = true,
  onPickModel = useViewportStore.getState().setSelectedModelAssetId,
}: Viewport3DProps) {
  const background = useViewportStore((view) => view.viewportBackground);
  // With 'demand' a frame is drawn only when something asks for it, so a change made outside
  // React's props must call for a redraw. With 'never' the canvas stays mounted and keeps its
  // camera and loaded objects. The camera position is copied because the constant is a readonly
  // tuple.
  return (
    <div className={styles.viewport} style={viewportBackgroundStyle(background)}>
      <Canvas
        flat
        frameloop={isShown ? 'demand' : 'never'}
        gl={renderer}
        camera={{ ...camera, position: [...camera.position] }}
      >
        <CameraControls />
        <SceneContent onPickModel={onPickModel} />
        <PublishedWeights />
        <ScreenRectTracker />
      </Canvas>
      <div className={styles.controls}>
        <AxisViewButtons />
        {chrome && <BackgroundSwatches />}
      </div>
      {chrome && (
        <div className={styles.help}>
          <span>Left Click: Rotate</span>
          <span>Right Click: Pan</span>
          <span>Scroll: Zoom</span>
        </div>
      )}
    </div>
  );
}

/**
 * The memo spares the scene a render when just the background or the chrome changes. It holds as
 * long as onPickModel stays the same function, so a caller that passes a new closure on each
 * render loses it.
 */
const SceneContent = memo(({ onPickModel }: PickProps) => {
  const lighting = useProjectStore(({ project }) => project?.manifest.lighting);
  const showGrid = useViewportStore((view) => view.showGrid);
  const showAxes = useViewportStore((view) => view.showAxes);
  return (
    <>
      <SceneEnvironment toneMapping={lighting?.toneMapping} />
      <SceneLightsAndGuides showGrid={showGrid} showAxes={showAxes} lighting={lighting} />
      <LightHandles />
      <HeadMotionRig>
        <Head />
        <Models onPickModel={onPickModel} />
      </HeadMotionRig>
    </>
  );
});

function Head() {
  useRedraw();
  // Each selector returns one stored value, so a change elsewhere in the project doesn't render
  // the head again. A selector that built an object here would give a new reference every time.
  const faceMask = useProjectStore(({ project }) => project?.manifest.metadata?.faceMask);
  const entries = useProjectStore(({ project }) => project?.manifest.assets);
  const assets = useProjectStore(({ project }) => project?.assets);
  const isMeshShown = useViewportStore((view) => view.showFaceMesh);
  const isWireframe = useViewportStore((view) => view.faceMeshWireframe);
  const opacity = useViewportStore((view) => view.faceMeshOpacity);
  const isHeadShown = useViewportStore((view) => view.showHeadOccluder);
  const areLandmarksShown = useViewportStore((view) => view.showLandmarks);
  const hasLandmarkLabels = useViewportStore((view) => view.showLandmarkLabels);

  // A mask that is switched off counts as none for the lookup, the log and the overlay below.
  const mask = faceMask?.enabled === true ? faceMask : undefined;
  // Toggles such as the wireframe or the opacity render this component again; the memo keeps the
  // asset from being looked up anew. The fallback array is made inside, so it can't upset the
  // dependencies.
  const asset = useMemo(
    () => findFaceMaskAsset(mask, { assets: entries }, assets ?? []),
    [mask, entries, assets],
  );
  // Either an asset or a shader of its own is enough for the overlay, so a mask without an asset
  // can still be drawn.
  const hasShader = mask !== undefined && customMaskShader(mask) !== undefined;
  const hasAsset = asset !== undefined;
  // Depends on two booleans and not on the asset itself, so replacing one found asset by another
  // doesn't log again.
  useEffect(() => {
    if (!mask) return;
    const found = ['hasAsset', hasAsset, 'hasShader', hasShader];
    console.log('[Viewport3D] face mask mode', mask.shaderMode, ...found);
  }, [mask, hasAsset, hasShader]);

  // In the 'ovalCurved' mode the face mesh gives way, even with showFaceMesh on.
  const hasFlatSurface = faceMask !== undefined && maskSurfaceMode(faceMask) === 'ovalCurved';
  return (
    <>
      <FaceMeshSurface
        visible={isMeshShown && !hasFlatSurface}
        wireframe={isWireframe}
        opacity={opacity}
      />
      <HeadOccluder visible={isHeadShown} />
      {mask && (hasAsset || hasShader) && <FaceMaskOverlay config={mask} asset={asset} />}
      <LandmarkMarkers visible={areLandmarksShown} showLabels={hasLandmarkLabels} />
      <FaceTransformAxes />
    </>
  );
}

function Models({ onPickModel }: PickProps) {
  useRedraw();
  const entries = useProjectStore(({ project }) => project?.manifest.assets);
  const assets = useProjectStore(({ project }) => project?.assets);
  const selectedId = useViewportStore((view) => view.selectedModelAssetId);
  const showPhysicsDebug = useViewportStore((view) => view.showPhysicsDebug);
  // Without an open project the list is empty and nothing is mounted. Selecting a model changes
  // neither dependency, so the list stays as it is.
  const models = useMemo(
    () => (assets ? listShownModels({ manifest: { assets: entries }, assets }) : []),
    [entries, assets],
  );
  return models.map((model) => (
    // Each by itself, so that one that takes long leaves the others on stage.
    <Suspense key={model.asset.id} fallback={null}>
      <ModelPreviewLoader
        {...model}
        isSelected={model.asset.id === selectedId}
        showPhysicsDebug={showPhysicsDebug}
        onPick={() => onPickModel(model.asset.id)}
      />
    </Suspense>
  ));
}

/** Once in a frame, after all models have moved. */
function PublishedWeights() {
  // A component of its own because useFrame works only inside the canvas. The order passed as
  // second argument places it after the movers; run earlier, it would miss weights set later in
  // the frame.
  useFrame(() => {
    // When nothing was taken, the store isn't touched and its subscribers aren't woken.
    const weights = takeMorphWeights();
    if (weights) useBlendshapeClipStore.getState().publishResolvedWeights(weights);
  }, frameOrder.weights);
  return null;
}
