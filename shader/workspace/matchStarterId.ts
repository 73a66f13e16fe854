/*
 * Guesses the starter behind a shader text, first by equal text and then by the helpers it calls.
 */
import type { ShaderPlacement } from '../draft/shaderDraft';
import { blankGlslComments } from '../header/glslText';
import type { StarterShader } from '../starters/starterShader';
import { STARTER_SHADERS } from '../starters/starterShaders';

const groups: Readonly<Record<ShaderPlacement, StarterShader['group']>> = {
  mask: 'mask',
  post: 'post',
  hair: 'hair',
  bg: 'pre',
  camera: 'pre',
};

/**
 * Comments and blanks at line ends don't count in the comparison; indentation does.
 */
const bareText = (source: string) =>
  blankGlslComments(source)
    .replace(/[ \t\r]+$/gm, '')
    .trim();

const starterTexts = STARTER_SHADERS.map(({ id, code }) => ({
  id,
  text: bareText(code.join('\n')),
}));

/** The starter that a file was made from, as far as its text tells. */
export function matchStarterId(text: string, placement: ShaderPlacement): string {
  const bare = bareText(text);
  const same = starterTexts.find((starter) => starter.text === bare);
  if (same) return same.id;
  const group = STARTER_SHADERS.filter((starter) => starter.group === groups[placement]);
  const calls = (helper: string) => new RegExp(`\\b${helper}\\s*\\(`).test(bare);
  // A starter without helpers is left out, as every() on an empty list would be true for any text.
  const candidates = group.filter(
    ({ helpersUsed }) => helpersUsed.length > 0 && helpersUsed.every(calls),
  );
  // Two or more candidates decide nothing, so the group's first starter is taken, as with none.
  const match = candidates.length === 1 ? candidates[0] : group[0];
  return match?.id ?? 't10';
}
