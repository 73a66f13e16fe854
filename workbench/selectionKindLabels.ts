/*
 * Gives each kind of selection its display name; the `Record` type makes a kind without a label a
 * type error.
 */
import type { SelectionKind } from './shellUi';

export const selectionKindLabels: Readonly<Record<SelectionKind, string>> = {
  object: '3D object',
  'text-group': 'Text layer',
  video: 'Video overlay',
  text: 'Text',
  'face-mask': 'Face mask',
  beauty: 'Beauty',
  lut: 'Look',
  backdrop: 'Backdrop',
  audio: 'Audio',
  camera: 'Camera',
  shader: 'Shader pass',
  game: 'Mini-game',
};
