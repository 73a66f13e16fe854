import type { ComponentType } from 'react';
import type { ScreenRect } from '../../scene/viewport/screenRectStore';
import type { GizmoMode } from '../../scene/viewport/viewportStore';
import { loadPanelModule } from '../store/lazyPanels';

/** A page-wide store, as far as the shell reads it. */
export interface ReadableStore<State> {
  getState(): State;
  subscribe(listener: () => void): () => void;
}

/**
 * What the shell needs of parts that are more than a panel. Each is a module of "src/panels" under
 * the name given here, which merely re-exports these from where the part lives.
 */
export interface Places {
  SceneView: ScenePlace;
  LivePreview: LivePreviewPlace;
  FaceMask: FaceMaskPlace;
}

/** The 3D scene around the reference head. */
export interface ScenePlace {
  /** Hidden, it draws nothing. */
  readonly Viewport3D: ComponentType<{ chrome?: boolean; isShown?: boolean }>;
  readonly LightingEditor: ComponentType;
  readonly VIEWPORT_BACKGROUNDS: readonly { readonly value: string; readonly label: string }[];
  readonly useViewportStore: ReadableStore<{
    readonly viewportBackground: string;
    setViewportBackground(value: string): void;
    requestFit(): void;
    setGizmoEnabled(isEnabled: boolean): void;
    setGizmoMode(mode: GizmoMode): void;
  }>;
  readonly useLightsEditorStore: ReadableStore<{
    readonly visible: boolean;
    setVisible(isVisible: boolean): void;
  }>;
  /** Rectangles in px of the viewport, published with every frame. */
  readonly useScreenRectStore: ReadableStore<{
    readonly rect: ScreenRect | null;
    readonly faceRect: ScreenRect | null;
  }>;
}

/** The preview on phones, in browsers and in the floating window. */
export interface LivePreviewPlace {
  readonly PreviewWindowControl: ComponentType<{ variant: 'shell' }>;
  readonly useLivePreview: ReadableStore<LivePreviewState>;
}

export interface LivePreviewState {
  readonly followBrowsers: boolean;
  readonly devices: readonly { readonly deviceName: string; readonly kind: string }[];
  /** Null until the preview server has answered once. */
  readonly status: { readonly isRunning: boolean } | null;
  readonly error: string | null;
}

/** The full-window editor of the face mask. */
export interface FaceMaskPlace {
  readonly useFaceMaskStore: ReadableStore<{ openEditor(): void }>;
}

/** Loads one of these parts; undefined while nobody has written it. */
export function loadPlace<Name extends keyof Places>(
  name: Name,
): Promise<Places[Name] | undefined> {
  return loadPanelModule<Places[Name]>(name);
}
