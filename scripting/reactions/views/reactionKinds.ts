/*
 * Gives each reaction kind its tag text and its CSS colour; the Record type makes a kind without
 * an entry a compile error.
 */
import type { ReactionKind } from '../reactionEntry';

export const reactionKindTags: Readonly<Record<ReactionKind, string>> = {
  material: 'Material',
  shader: 'Shader',
  animation: 'Animation',
  script: 'Script',
  tracking: 'Built in',
};

export const reactionKindColours: Readonly<Record<ReactionKind, string>> = {
  material: 'var(--accent)',
  shader: 'var(--t-colour)',
  animation: 'var(--accent)',
  script: 'var(--t-beauty)',
  tracking: 'var(--t-bg)',
};
