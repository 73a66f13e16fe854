import { create } from 'zustand';
import { loadRecentProjects, type RecentProjectEntry } from '../recents/recentProjects';

export type BottomTab = 'animation' | 'blendshapes' | 'springbones';

interface ClassicWindow {
  /** Opens and saves under way. */
  readonly running: number;
  readonly recentProjects: readonly RecentProjectEntry[];
  readonly exportDialogOpen: boolean;
  readonly liveSetupOpen: boolean;
  readonly searchQuery: string;
  readonly bottomTab: BottomTab;
  /** Only the floating layout can hide the bottom dock's content. */
  readonly bottomShown: boolean;
  /** In px, in the floating layout. */
  readonly bottomHeight: number;
}

/** What the window itself remembers, for as long as it is open. */
export const useClassicWindow = create<ClassicWindow>()(() => ({
  running: 0,
  recentProjects: [],
  exportDialogOpen: false,
  liveSetupOpen: false,
  searchQuery: '',
  bottomTab: 'animation',
  bottomShown: true,
  bottomHeight: 200,
}));

export const setClassicWindow = useClassicWindow.setState;

export const reloadRecentProjects = () =>
  setClassicWindow({ recentProjects: loadRecentProjects() });

export const showBottomTab = (bottomTab: BottomTab) =>
  setClassicWindow({ bottomTab, bottomShown: true });

/** Holds back the buttons that would open or save something else meanwhile. */
export async function whileBusy<Result>(work: () => Promise<Result>): Promise<Result> {
  const add = (count: number) => setClassicWindow(({ running }) => ({ running: running + count }));
  add(1);
  try {
    return await work();
  } finally {
    add(-1);
  }
}
