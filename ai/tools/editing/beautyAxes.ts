/** The skin values that the model can set. */
export const BEAUTY_AXES = [
  'smoothing',
  'brightening',
  'teeth',
  'sharpening',
  'contour',
  'darkCircle',
  'freckles',
  'foundation',
] as const;
