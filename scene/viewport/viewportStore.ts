import { create } from 'zustand';
import { onOtherOpening } from '../../document/session/openProject';
import { LANDMARK_GROUPS, type LandmarkGroup } from '../geometry/faceLandmarks';

export type AxisView = 'front' | 'back' | 'left' | 'right' | 'top' | 'bottom';
export type GizmoMode = 'translate' | 'rotate' | 'scale';
/** Gives the scene as it stands as a PNG data URL. */
export type ViewportCapture = () => Promise<string>;

export interface ViewportState {
  readonly showFaceMesh: boolean;
  readonly showLandmarks: boolean;
  /** All landmarks with their numbers, instead of the six that have names. */
  readonly showLandmarkLabels: boolean;
  readonly landmarkGroupVisibility: Readonly<Record<LandmarkGroup, boolean>>;
  readonly showGrid: boolean;
  readonly showAxes: boolean;
  readonly showFaceTransform: boolean;
  readonly showHeadOccluder: boolean;
  readonly showPhysicsDebug: boolean;
  /** A CSS colour, or "checker". */
  readonly viewportBackground: string;
  readonly faceMeshWireframe: boolean;
  readonly faceMeshOpacity: number;
  readonly selectedModelAssetId: string | null;
  /** Every increase asks the camera to frame the face. */
  readonly fitRequest: number;
  /** None is free orbit. */
  readonly axisView: AxisView | null;
  /** Increases with every choice of a view, so that the same one can be taken again. */
  readonly axisViewNonce: number;
  readonly viewportCapture: ViewportCapture | null;
  readonly gizmoEnabled: boolean;
  readonly gizmoMode: GizmoMode;
}

interface ViewportActions {
  setShowFaceMesh(isShown: boolean): void;
  setShowLandmarks(isShown: boolean): void;
  setShowLandmarkLabels(isShown: boolean): void;
  setLandmarkGroupVisibility(group: LandmarkGroup, isVisible: boolean): void;
  setShowGrid(isShown: boolean): void;
  setShowAxes(isShown: boolean): void;
  setShowFaceTransform(isShown: boolean): void;
  setShowHeadOccluder(isShown: boolean): void;
  setShowPhysicsDebug(isShown: boolean): void;
  setViewportBackground(background: string): void;
  setFaceMeshWireframe(isWireframe: boolean): void;
  setFaceMeshOpacity(opacity: number): void;
  setSelectedModelAssetId(assetId: string | null): void;
  requestFit(): void;
  setAxisView(view: AxisView | null): void;
  /** The function that comes back takes the capture away again. */
  registerViewportCapture(capture: ViewportCapture): () => void;
  setGizmoEnabled(isEnabled: boolean): void;
  setGizmoMode(mode: GizmoMode): void;
}

const everyGroupShown = Object.fromEntries(
  Object.keys(LANDMARK_GROUPS).map((group) => [group, true]),
) as Record<LandmarkGroup, boolean>;

/** How the 3D scene is shown. It lives as long as the page and is saved nowhere. */
export const useViewportStore = create<ViewportState & ViewportActions>()((set, get) => ({
  showFaceMesh: true,
  showLandmarks: false,
  showLandmarkLabels: false,
  landmarkGroupVisibility: everyGroupShown,
  showGrid: false,
  showAxes: false,
  showFaceTransform: false,
  showHeadOccluder: true,
  showPhysicsDebug: false,
  viewportBackground: '#141414',
  faceMeshWireframe: false,
  faceMeshOpacity: 0.6,
  selectedModelAssetId: null,
  fitRequest: 0,
  axisView: null,
  axisViewNonce: 0,
  viewportCapture: null,
  gizmoEnabled: true,
  gizmoMode: 'translate',

  setShowFaceMesh: (showFaceMesh) => set({ showFaceMesh }),
  setShowLandmarks: (showLandmarks) => set({ showLandmarks }),
  setShowLandmarkLabels: (showLandmarkLabels) => set({ showLandmarkLabels }),
  setLandmarkGroupVisibility: (group, isVisible) =>
    set(({ landmarkGroupVisibility }) => ({
      landmarkGroupVisibility: { ...landmarkGroupVisibility, [group]: isVisible },
    })),
  setShowGrid: (showGrid) => set({ showGrid }),
  setShowAxes: (showAxes) => set({ showAxes }),
  setShowFaceTransform: (showFaceTransform) => set({ showFaceTransform }),
  setShowHeadOccluder: (showHeadOccluder) => set({ showHeadOccluder }),
  setShowPhysicsDebug: (showPhysicsDebug) => set({ showPhysicsDebug }),
  setViewportBackground: (viewportBackground) => set({ viewportBackground }),
  setFaceMeshWireframe: (faceMeshWireframe) => set({ faceMeshWireframe }),
  setFaceMeshOpacity: (faceMeshOpacity) => set({ faceMeshOpacity }),
  setSelectedModelAssetId: (selectedModelAssetId) => set({ selectedModelAssetId }),
  requestFit: () => set(({ fitRequest }) => ({ fitRequest: fitRequest + 1 })),
  setAxisView: (axisView) =>
    set(({ axisViewNonce }) => ({ axisView, axisViewNonce: axisViewNonce + 1 })),
  registerViewportCapture: (viewportCapture) => {
    set({ viewportCapture });
    return () => {
      if (get().viewportCapture === viewportCapture) set({ viewportCapture: null });
    };
  },
  setGizmoEnabled: (gizmoEnabled) => set({ gizmoEnabled }),
  setGizmoMode: (gizmoMode) => set({ gizmoMode }),
}));

// A filter opens with its face and models in view, wherever the camera was in the one before.
onOtherOpening(() => useViewportStore.getState().setAxisView(null));
