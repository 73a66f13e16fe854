import type { LayerKind } from './layerStackRow';

/** The theme colour of each kind's swatch. */
export const layerKindColors: Readonly<Record<LayerKind, string>> = {
  camera: 'var(--faint)',
  background: 'var(--t-bg)',
  colour: 'var(--t-colour)',
  overlay: 'var(--accent)',
  text: 'var(--accent)',
  model: 'var(--accent)',
  face: 'var(--t-beauty)',
  beauty: 'var(--t-beauty)',
  reshape2d: 'var(--t-beauty)',
  audio: 'var(--muted)',
  game: 'var(--muted)',
};
