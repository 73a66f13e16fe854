/*
 * Holds the starting points for a new filter as plain data. One table gives each id its icon and
 * colour, and two lists give the words for the places where they are offered. The id type is taken
 * from the first table and ties the lists to it.
 */
import {
  HomeBrushIcon,
  HomeFaceIcon,
  HomeGamepadIcon,
  HomeImageIcon,
  HomePlusIcon,
  HomeSlidersIcon,
} from './homeIcons';

/** What a new filter can begin as, with the icon and the colour that stand for it. */
export const startingPointLooks = {
  face: { Icon: HomeFaceIcon, colour: 'var(--accent)' },
  colour: { Icon: HomeSlidersIcon, colour: 'var(--t-colour)' },
  background: { Icon: HomeImageIcon, colour: 'var(--t-bg)' },
  beauty: { Icon: HomeBrushIcon, colour: 'var(--t-beauty)' },
  game: { Icon: HomeGamepadIcon, colour: 'var(--muted)' },
  blank: { Icon: HomePlusIcon, colour: 'var(--muted)' },
} as const;

/**
 * A key added to the table widens this type, and a list entry whose id has no look fails to
 * compile. The reverse isn't checked: `beauty` and `game` are absent from `homeStartTiles` without
 * an error.
 */
export type StartingPointId = keyof typeof startingPointLooks;

export interface StartingPoint {
  readonly id: StartingPointId;
  /**
   * Worded for each list separately: `blank` is 'Decide later' in one and 'Empty project' in the
   * other, so an edit to one leaves the other as it was.
   */
  readonly title: string;
  readonly note: string;
}

/** Offered when a new filter is made. */
export const startingPoints: readonly StartingPoint[] = [
  { id: 'face', title: 'Put something on a face', note: 'Glasses, masks, hats, stickers' },
  { id: 'colour', title: 'Change the colours', note: 'Film looks, grades and LUTs' },
  { id: 'background', title: 'Swap the background', note: 'Blur, an image, or a video loop' },
  { id: 'beauty', title: 'Makeup and skin', note: 'Paint on the face, retouch' },
  { id: 'game', title: 'A little game', note: 'Score, taps, things that move' },
  { id: 'blank', title: 'Decide later', note: 'Empty project, add layers yourself' },
];

/** Offered on the home screen itself. */
export const homeStartTiles: readonly StartingPoint[] = [
  {
    id: 'face',
    title: 'Put something on a face',
    note: 'Glasses, masks, hats, stickers. Tracks the face for you.',
  },
  {
    id: 'colour',
    title: 'Change the colours',
    note: 'Film looks, grades and LUTs across the whole frame.',
  },
  {
    id: 'background',
    title: 'Swap the background',
    note: 'Blur, replace with an image, or drop in a video loop.',
  },
  {
    id: 'blank',
    title: 'Empty project',
    note: 'Start with nothing and build up your own layers.',
  },
];
