/** What the "Add a layer" dialog offers. */
export type CatalogueKindId =
  | 'bg-blur'
  | 'bg-image'
  | 'bg-video'
  | 'bg-shader'
  | 'lut'
  | 'full-frame'
  | 'shader-pre'
  | 'image-overlay'
  | 'video-overlay'
  | 'text'
  | 'text-group'
  | 'shader-post'
  | 'model-layer'
  | 'face-mask'
  | 'hand-surface'
  | 'face-mask-shader'
  | 'beauty'
  | '2d-reshape'
  | 'hair'
  | 'audio'
  | 'parameter'
  | 'script';

/** Everything that `runAddLayer` adds; models come from a step of their own. */
export type LayerKindId = CatalogueKindId | 'model-face' | 'model-hand';

/**
 * One row of the list. The search hands these objects on without copying them, and the list relies
 * on that when it looks up a row's index by identity.
 */
export interface LayerKindEntry {
  /**
   * Must be unique in the whole catalogue: it is the key of the row, the value reported on
   * choosing and the value stored for recent kinds. Renaming one quietly drops it from the stored
   * recent kinds, because reading keeps only ids found here.
   */
  readonly id: CatalogueKindId;
  /**
   * Shown on the row and also, without the blurb, on the button among the recent kinds, so it has
   * to make sense alone.
   */
  readonly label: string;
  /**
   * Part of the search as well as of the row, so rewording it changes what is found: "makeup"
   * leads to Beauty through its blurb alone.
   */
  readonly blurb: string;
  /** What else authors call it, or make with it: the search finds it by these too. */
  readonly words?: string;
  /** Theme colour of its dot. */
  readonly dot: string;
  /**
   * Adds a tag beside the label and does nothing else; it neither locks nor hides the kind. It is
   * separate from the group titled "Advanced", whose entries do not set it.
   */
  readonly advanced?: boolean;
}

/**
 * A heading with its rows. The search builds new groups holding fewer kinds, but leaves out those
 * with none.
 */
export interface LayerKindGroup {
  /**
   * Serves as the key of the group when drawn, so two groups must not share a title.
   */
  readonly title: string;
  /**
   * The order matters beyond looks: Enter in the search takes the first match. "sticker" fits the
   * image overlay, the video overlay and the face mask, in that order, so Enter adds an image
   * overlay.
   */
  readonly kinds: readonly LayerKindEntry[];
}

/**
 * The single source for the list, the search and the recent kinds. Extra search words need a space
 * after each comma, because the first pass looks for a space before the query: in "hat, crown" it
 * finds "crown", but in "hat,crown" it would not. Matching is literal, so both spellings are
 * listed where authors may type either, as with "eye colour, eye color". A new id in
 * CatalogueKindId is not offered until it has an entry here, and the compiler does not point out
 * its absence.
 */
export const layerKindCatalogue: readonly LayerKindGroup[] = [
  {
    title: 'Behind you',
    kinds: [
      {
        id: 'bg-blur',
        label: 'Background blur',
        blurb: 'Softens whatever is behind the person.',
        words: 'bokeh, portrait',
        dot: '--t-bg',
      },
      {
        id: 'bg-image',
        label: 'Background image',
        blurb: 'A still picture behind the person.',
        words: 'photo, backdrop, green screen',
        dot: '--t-bg',
      },
      {
        id: 'bg-video',
        label: 'Background video',
        blurb: 'A looping clip behind the person.',
        words: 'backdrop, green screen',
        dot: '--t-bg',
      },
      {
        id: 'bg-shader',
        label: 'Background shader',
        blurb: 'Write the background yourself in GLSL.',
        dot: '--t-bg',
        advanced: true,
      },
    ],
  },
  {
    title: 'The whole picture',
    kinds: [
      {
        id: 'lut',
        label: 'Colour LUT',
        blurb: 'A .cube LUT or a hand grade over the frame.',
        words: 'color grade, tone',
        dot: '--t-colour',
      },
      {
        id: 'full-frame',
        label: 'Full-frame effect',
        blurb: 'Grain, glow, vignette and the like.',
        dot: '--t-colour',
      },
      {
        id: 'shader-pre',
        label: 'Shader before 3D',
        blurb: 'Runs on the camera picture, under everything.',
        dot: '--t-colour',
        advanced: true,
      },
    ],
  },
  {
    title: 'On top',
    kinds: [
      {
        id: 'image-overlay',
        label: 'Image overlay',
        blurb: 'A still image over the whole frame.',
        words: 'sticker, photo, picture, logo, border',
        dot: '--accent',
      },
      {
        id: 'video-overlay',
        label: 'Video overlay',
        blurb: 'A looping clip over the whole frame.',
        words: 'sticker, gif, animation',
        dot: '--accent',
      },
      {
        id: 'text',
        label: 'Text',
        blurb: 'Words over the frame. A script can drive them.',
        words: 'title, caption',
        dot: '--accent',
      },
      {
        id: 'text-group',
        label: 'Text layer',
        blurb: 'Holds several pieces of text you place together — a score, a timer, a counter.',
        dot: '--accent',
      },
      {
        id: 'shader-post',
        label: 'Shader after 3D',
        blurb: 'Runs last, over everything you have built.',
        dot: '--accent',
        advanced: true,
      },
    ],
  },
  {
    title: 'On a face or hand',
    kinds: [
      {
        id: 'model-layer',
        label: '3D model layer',
        blurb: 'A GLB pinned to a face or a hand.',
        words: 'glasses, hat, crown, ears, earrings, ring, object',
        dot: '--accent',
      },
      {
        id: 'face-mask',
        label: 'Face mask',
        blurb: 'Artwork painted straight onto the skin.',
        words: 'face paint, tattoo, freckles, sticker',
        dot: '--t-beauty',
      },
      {
        id: 'hand-surface',
        label: 'Hand surface',
        blurb: 'A texture or clip laid over the hand itself.',
        words: 'tattoo, glove',
        dot: '--t-beauty',
      },
      {
        id: 'face-mask-shader',
        label: 'Face mask shader',
        blurb: 'Paint or choose a mask, then shade selected regions on the tracked face.',
        dot: '--t-beauty',
        advanced: true,
      },
      {
        id: 'beauty',
        label: 'Beauty',
        blurb: 'Skin, makeup, lenses and reshape in one layer.',
        words: 'lipstick, blush, eyeshadow, eyelashes, eyebrows, eye colour, eye color, smooth',
        dot: '--t-beauty',
      },
      {
        id: '2d-reshape',
        label: '2D Reshape',
        blurb: 'Brush-warp the face in a full-window editor.',
        words: 'slim, liquify, big eyes',
        dot: '--t-beauty',
      },
      {
        id: 'hair',
        label: 'Hair',
        blurb: 'Recolour, hide or shade the tracked hair.',
        words: 'dye, colour, color',
        dot: '--t-beauty',
      },
    ],
  },
  {
    title: 'Sound',
    kinds: [
      {
        id: 'audio',
        label: 'Audio',
        blurb: 'A sound: plays with the filter, or triggered from a game script.',
        words: 'music, song',
        dot: '--muted',
      },
    ],
  },
  {
    title: 'Advanced',
    kinds: [
      {
        id: 'parameter',
        label: 'Runtime parameter',
        blurb: 'A value your app can set while the filter runs.',
        dot: '--muted',
      },
      {
        id: 'script',
        label: 'Script',
        blurb: 'Needs Everything mode — switch it on in the top bar.',
        words: 'code, game',
        dot: '--ring',
      },
    ],
  },
];

/**
 * The same entries without their groups, in the same order, for looking up labels and checking
 * stored ids. It is built once when the module loads, so it follows the catalogue without upkeep.
 */
export const layerKinds: readonly LayerKindEntry[] = layerKindCatalogue.flatMap(
  ({ kinds }) => kinds,
);
