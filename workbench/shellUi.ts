import { create } from 'zustand';
import type { ManifestPointer } from '../document/filterManifest';
import {
  clampToBounds,
  layersBounds,
  panelBounds,
  railBounds,
  reactionsBounds,
} from './regionBounds';

/** How much of the editor shows; "guided" leaves out code and technical names. */
export type ShellMode = 'guided' | 'everything';
export type ShellTheme = 'dark' | 'light';
export type RightPanelTab = 'layers' | 'files' | 'code' | 'ai';
export type StageView = 'scene' | 'layout' | 'preview' | 'perf';
export type AddLayerStep = 'layer' | 'object';

export type SelectionKind =
  | 'text-group'
  | 'object'
  | 'video'
  | 'text'
  | 'face-mask'
  | 'beauty'
  | 'lut'
  | 'backdrop'
  | 'audio'
  | 'camera'
  | 'shader'
  | 'game';

/** What the stage, the tools and the Inspector act on. */
export interface ShellSelection {
  /** Id of the layer stack's row, such as "layer:photo". */
  readonly id: string;
  readonly name: string;
  /** Absent for layers that are none of these. */
  readonly kind?: SelectionKind;
  /** What a 3D object is pinned to. */
  readonly anchor: 'none' | 'face' | 'hand';
  /** The manifest's own key or id. */
  readonly technicalName: string;
  /** The material whose dissolve a reaction points at. */
  readonly material?: string;
  /** The part of the layer that is wanted in view, such as one of its reactions. */
  readonly detail?: ManifestPointer;
}

export interface ShellUiState {
  readonly mode: ShellMode;
  readonly theme: ShellTheme;
  readonly tab: RightPanelTab;
  readonly stageView: StageView;
  /** Region sizes are whole pixels. */
  readonly railW: number;
  readonly panelW: number;
  readonly reactionsH: number;
  readonly layersH: number;
  /** The tool rail shows its labels. */
  readonly railOpen: boolean;
  readonly reactionsShown: boolean;
  readonly reactionsCollapsed: boolean;
  /** In a narrow window: the right panel floats over the stage. */
  readonly panelOverlayOpen: boolean;
  readonly livePreviewSetupOpen: boolean;
  readonly browserPreviewHelpOpen: boolean;
  readonly selection: ShellSelection | null;
  readonly addLayerOpen: boolean;
  readonly addLayerStep: AddLayerStep;
}

export interface ShellUiActions {
  setMode(mode: ShellMode): void;
  setTheme(theme: ShellTheme): void;
  toggleTheme(): void;
  setTab(tab: RightPanelTab): void;
  setStageView(view: StageView): void;
  /** Also shows or hides the labels, as the width allows. */
  setRailW(width: number): void;
  setPanelW(width: number): void;
  setReactionsH(height: number): void;
  setLayersH(height: number): void;
  toggleRail(): void;
  setReactionsShown(shown: boolean): void;
  setReactionsCollapsed(collapsed: boolean): void;
  setPanelOverlayOpen(open: boolean): void;
  setLivePreviewSetupOpen(open: boolean): void;
  setBrowserPreviewHelpOpen(open: boolean): void;
  select(selection: ShellSelection | null): void;
  setAddLayerOpen(open: boolean, step?: AddLayerStep): void;
}

/** From this width on the tool rail has room for its labels. */
const labelledRailWidth = 132;
const openRailWidth = 196;

/** The editor's view state. It starts afresh with every page. */
export const useShellUi = create<ShellUiState & ShellUiActions>()((set) => ({
  mode: 'everything',
  theme: 'dark',
  tab: 'layers',
  stageView: 'preview',
  railW: railBounds.initial,
  panelW: panelBounds.initial,
  reactionsH: reactionsBounds.initial,
  layersH: layersBounds.initial,
  railOpen: false,
  reactionsShown: true,
  reactionsCollapsed: false,
  panelOverlayOpen: false,
  livePreviewSetupOpen: false,
  browserPreviewHelpOpen: false,
  selection: null,
  addLayerOpen: false,
  addLayerStep: 'layer',

  setMode: (mode) =>
    set(({ tab }) => ({ mode, tab: mode === 'guided' && tab === 'code' ? 'layers' : tab })),
  setTheme: (theme) => set({ theme }),
  toggleTheme: () => set(({ theme }) => ({ theme: theme === 'dark' ? 'light' : 'dark' })),
  setTab: (tab) => set({ tab }),
  setStageView: (stageView) => set({ stageView }),

  setRailW: (width) => {
    const railW = clampToBounds(width, railBounds);
    set({ railW, railOpen: railW >= labelledRailWidth });
  },
  setPanelW: (width) => set({ panelW: clampToBounds(width, panelBounds) }),
  setReactionsH: (height) => set({ reactionsH: clampToBounds(height, reactionsBounds) }),
  setLayersH: (height) => set({ layersH: clampToBounds(height, layersBounds) }),
  toggleRail: () =>
    set(({ railOpen }) => ({
      railOpen: !railOpen,
      railW: railOpen ? railBounds.min : openRailWidth,
    })),

  setReactionsShown: (reactionsShown) => set({ reactionsShown }),
  setReactionsCollapsed: (reactionsCollapsed) => set({ reactionsCollapsed }),
  setPanelOverlayOpen: (panelOverlayOpen) => set({ panelOverlayOpen }),
  setLivePreviewSetupOpen: (livePreviewSetupOpen) => set({ livePreviewSetupOpen }),
  setBrowserPreviewHelpOpen: (browserPreviewHelpOpen) => set({ browserPreviewHelpOpen }),
  select: (selection) => set({ selection }),
  setAddLayerOpen: (addLayerOpen, addLayerStep = 'layer') => set({ addLayerOpen, addLayerStep }),
}));
