/*
 * Keeps the view choices of the home screen in one zustand store: which section shows, how lists
 * are laid out, searched, filtered and sorted, and how wide the rail is. Being module state, it
 * survives components that unmount and is gone after a reload. Components read it through the
 * hook, and the setters replace one field at a time, leaving the rest alone.
 */
import { create } from 'zustand';
import type { ContentKind } from '../../document/stack/projectContents';
import type { RegionBounds } from '../../ui/controls/Splitter';
import { clampToBounds } from '../../workbench/regionBounds';
import type { HomeSectionId } from './homeSections';
import type { ProjectSort } from './projects/projectRows';

export const homeRailBounds: RegionBounds = { min: 208, max: 360, initial: 276 };

export type RecentsLayout = 'list' | 'grid';

interface HomeScreenState {
  readonly section: HomeSectionId;
  readonly recentsLayout: RecentsLayout;
  /** In whole px. */
  readonly railW: number;
  /**
   * The three queries are kept apart, so a search typed for projects does not narrow the
   * templates.
   */
  readonly query: string;
  readonly projectQuery: string;
  readonly templateQuery: string;
  /**
   * Null means no filter; ProjectsSection shows it as the choice "all" and turns that choice back
   * into null.
   */
  readonly projectFilter: ContentKind | null;
  readonly templateFilter: ContentKind | null;
  readonly projectSort: ProjectSort;
}

interface HomeScreenActions {
  setSection(section: HomeSectionId): void;
  setRecentsLayout(layout: RecentsLayout): void;
  setRailW(width: number): void;
  setQuery(query: string): void;
  setProjectQuery(query: string): void;
  setTemplateQuery(query: string): void;
  setProjectFilter(kind: ContentKind | null): void;
  setTemplateFilter(kind: ContentKind | null): void;
  setProjectSort(sort: ProjectSort): void;
}

/** What the author left the home screen at. It outlives a visit to the editor, not the page. */
export const useHomeScreen = create<HomeScreenState & HomeScreenActions>()((set) => ({
  section: 'home',
  recentsLayout: 'list',
  railW: homeRailBounds.initial,
  query: '',
  projectQuery: '',
  templateQuery: '',
  projectFilter: null,
  templateFilter: null,
  projectSort: 'edited',

  setSection: (section) => set({ section }),
  setRecentsLayout: (recentsLayout) => set({ recentsLayout }),
  // The one setter that does not store its argument as given: the width first goes through the
  // rail's bounds, 208 to 360.
  setRailW: (width) => set({ railW: clampToBounds(width, homeRailBounds) }),
  setQuery: (query) => set({ query }),
  setProjectQuery: (projectQuery) => set({ projectQuery }),
  setTemplateQuery: (templateQuery) => set({ templateQuery }),
  setProjectFilter: (projectFilter) => set({ projectFilter }),
  setTemplateFilter: (templateFilter) => set({ templateFilter }),
  setProjectSort: (projectSort) => set({ projectSort }),
}));
