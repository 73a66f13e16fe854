import type { RightPanelTab, ShellMode } from './shellUi';

interface TabItem {
  readonly value: RightPanelTab;
  readonly label: string;
}

const everyTab: readonly TabItem[] = [
  { value: 'layers', label: 'Layers' },
  { value: 'files', label: 'Files' },
  { value: 'code', label: 'Code' },
  { value: 'ai', label: 'AI' },
];
const guidedTabs = everyTab.filter(({ value }) => value !== 'code');

export function rightPanelTabs(mode: ShellMode): readonly TabItem[] {
  return mode === 'guided' ? guidedTabs : everyTab;
}

/** The tab to show: the wanted one, or the layers where the mode doesn't offer it. */
export function shownTab(mode: ShellMode, wanted: RightPanelTab): RightPanelTab {
  return rightPanelTabs(mode).some(({ value }) => value === wanted) ? wanted : 'layers';
}
