import type { ShaderResource, ShaderValueKind } from '../draft/shaderDraft';

export interface StarterValue {
  readonly name: string;
  readonly kind: ShaderValueKind;
  /** What it starts at, as text. */
  readonly display: string;
}

/** A working shader that a new one begins as. */
export interface StarterShader {
  readonly id: string;
  readonly name: string;
  /** Base name of the file that is made of it. */
  readonly file: string;
  readonly blurb: string;
  readonly group: 'mask' | 'post' | 'pre' | 'hair';
  readonly requires: readonly ShaderResource[];
  readonly values: readonly StarterValue[];
  /** Helpers that the generated header must bring. */
  readonly helpersUsed: readonly string[];
  /** Source lines. */
  readonly code: readonly string[];
}

type StarterParts = Pick<StarterShader, 'id' | 'name' | 'file' | 'blurb'> & {
  readonly requires?: readonly ShaderResource[];
  readonly values?: readonly StarterValue[];
  readonly helpersUsed?: readonly string[];
  /** What the first line says, where it isn't the usual. */
  readonly opening?: string;
  readonly body: string;
};

const openings = {
  chain: {
    comment: 'Studio writes the header for this attach point',
    include: '#include "kelvra_generated.glsl"',
  },
  mask: {
    comment: 'Studio writes the mask header for you',
    include: '#include "kelvra_mask.glsl"',
  },
};

export function starter(group: StarterShader['group'], parts: StarterParts): StarterShader {
  const { opening, body, requires = [], values = [], helpersUsed = [], ...names } = parts;
  const { comment, include } = openings[group === 'mask' ? 'mask' : 'chain'];
  const code = [`// ${opening ?? comment}`, include, '', ...body.trim().split('\n')];
  return { ...names, group, requires, values, helpersUsed, code };
}

export const number = (name: string, display: string): StarterValue => ({
  name,
  kind: 'float',
  display,
});
export const colour = (name: string, display: string): StarterValue => ({
  name,
  kind: 'colour',
  display,
});
export const position = (name: string, display: string): StarterValue => ({
  name,
  kind: 'vec2',
  display,
});
