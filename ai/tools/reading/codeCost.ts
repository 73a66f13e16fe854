/*
 * Rough figures on the size and structure of shader and Lua code, found by pattern matching and
 * not by parsing.
 */
import { blankGlslComments } from '../../../shader/header/glslText';

const countOf = (text: string, pattern: RegExp) => text.match(pattern)?.length ?? 0;

const sizeOf = (text: string) => ({ lines: text.split('\n').length, chars: text.length });

/** What tells a heavy shader from a light one at a glance. */
export function shaderCostEstimate(source: string) {
  const code = blankGlslComments(source);
  // Finds only bounds written as a number after "<": "i < 12" gives 12, while "i < N" and "i <= 8"
  // are passed over. Without a match the maximum is 0.
  const bounds = code.matchAll(/\bfor\s*\([^;]*;[^;<]*<\s*(\d+)/g);
  return {
    ...sizeOf(source),
    textureTaps: countOf(code, /\btexture(?:Lod|Grad|Offset|Proj)?\s*\(/g),
    loops: countOf(code, /\bfor\s*\(/g),
    maxLoopBound: Math.max(0, ...Array.from(bounds, ([, bound]) => Number(bound))),
    branches: countOf(code, /\bif\s*\(/g),
  };
}

export function luaCostEstimate(source: string) {
  return {
    ...sizeOf(source),
    loops: countOf(source, /\b(?:for|while)\b/g),
    hasOnUpdate: /\bonUpdate\b/.test(source),
    spriteApiCalls: countOf(source, /\bkelvra\.(?:sprite|physics|ui|audio)\.\w+/g),
  };
}
