/*
 * Lists the sections of the home screen and derives their id types from the lists themselves. A
 * section added to homeSections widens HomeSectionId, and the icon table then fails to compile
 * until it has an entry. The notices work the same way for the ids in noticeSections.
 */
import { BookIcon, BoxIcon, FolderIcon, HouseIcon, TilesIcon } from './homeIcons';

/** The places of the home screen, in the rail's order. */
export const homeSections = [
  { id: 'home', label: 'Home' },
  { id: 'projects', label: 'Projects' },
  { id: 'library', label: 'My Library' },
  { id: 'templates', label: 'Templates' },
  { id: 'assets', label: 'Assets' },
  { id: 'learn', label: 'Learn' },
] as const;

/**
 * The as const on the list keeps the ids literal; without it this would be plain string and the
 * checks would be lost.
 */
export type HomeSectionId = (typeof homeSections)[number]['id'];

export const homeSectionIcons = {
  home: HouseIcon,
  projects: FolderIcon,
  library: BoxIcon,
  templates: TilesIcon,
  assets: BoxIcon,
  learn: BookIcon,
} as const satisfies Record<HomeSectionId, unknown>;

/** The sections that have nothing to show yet. */
export const noticeSections = ['assets', 'learn'] as const satisfies HomeSectionId[];

/**
 * Comes to "assets" or "learn", so SectionNotice cannot be given a section without a text.
 */
export type NoticeSectionId = (typeof noticeSections)[number];

export const homeSectionNotices: Readonly<
  Record<NoticeSectionId, { readonly title: string; readonly body: string }>
> = {
  assets: {
    title: 'There is no asset library yet',
    body: 'The design shows a shared library of models, images, LUTs and sounds with a running total beside it. Nothing in Studio stores files outside the project that imported them, so there is no library to list and no total to add up. Files live in the project’s own Files panel.',
  },
  learn: {
    title: 'There are no lessons yet',
    body: 'The design shows a four-step course and six longer lessons, each with a duration and a progress state. None of that content exists, and neither does anywhere to record which steps someone has finished.',
  },
};
