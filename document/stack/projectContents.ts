import type { LayerKind, LayerStackRow } from './layerStackRow';

/** What authors look for in a filter, in the order it is listed. */
export const contentKindWords = {
  face: 'Face',
  model: '3D',
  beauty: 'Beauty',
  background: 'Background',
  colour: 'Colour',
  overlay: 'On top',
  text: 'Text',
  audio: 'Sound',
  game: 'Game',
} as const satisfies Partial<Record<LayerKind, string>>;

export type ContentKind = keyof typeof contentKindWords;

export interface ProjectContents {
  readonly kinds: readonly ContentKind[];
  readonly words: readonly string[];
  readonly label: string;
}

const contentKinds = Object.keys(contentKindWords) as ContentKind[];

/** What a layer stack holds, as far as its top level shows it. */
export function projectContents(rows: readonly LayerStackRow[]): ProjectContents {
  const present = new Set<LayerKind>(rows.filter(({ depth }) => depth === 0).map((r) => r.kind));
  const kinds = contentKinds.filter((kind) => present.has(kind));
  const words = kinds.map((kind) => contentKindWords[kind]);
  return { kinds, words, label: contentsLabel(words) };
}

/** "Face · text". */
export function contentsLabel(words: readonly string[]): string {
  const [first, ...others] = words;
  return first ? [first, ...others.map((word) => word.toLowerCase())].join(' · ') : 'Empty';
}
