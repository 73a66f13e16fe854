/** The dock panels of the classic editor by id, in menu order. */
export const dockPanelTitles = {
  viewport: 'Viewport',
  scriptEditor: 'Script',
  bottomDock: 'Animation / Blendshapes',
  assets: 'Assets',
  properties: 'Properties',
  enginePreview: 'Engine Preview',
} as const;

export type DockPanelId = keyof typeof dockPanelTitles;

/** Panels that only hold a place for content that the editor sends there. */
export type DockTargetId = Exclude<DockPanelId, 'viewport' | 'scriptEditor'>;

export const dockLayoutStorageKey = 'kelvra-studio-dock-layout-v8';

/** A panel that older saved layouts still name. */
export const retiredMaskPanelId = 'faceMaskEditor';
