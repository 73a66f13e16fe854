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

export const dockPanelIds = Object.keys(dockPanelTitles) as DockPanelId[];
