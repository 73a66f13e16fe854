const maxCharacters = 12_000;
const maxBound = 64;
const maxBoundTotal = 256;

const boundedLoop = /\bfor\s*\([^;]*;[^;<]*<=?\s*(\d+)/g;
const unboundedLoop = /\bwhile\s*\(\s*true\s*\)|\bfor\s*\(\s*;\s*;\s*\)/;

/** Why the model's shader is too heavy to try: one that hangs the GPU takes the editor with it. */
export function checkShaderBudget(shader: string): string | undefined {
  if (shader.length > maxCharacters) {
    return 'That shader is too large — keep it under ~12k characters. Build the look from a few cheap steps rather than a giant shader.';
  }
  if (unboundedLoop.test(shader)) {
    return 'The shader has an unbounded loop (while(true) / for(;;)) — that hangs the GPU. Use a small fixed loop count or an analytic formula instead.';
  }
  // Loops in comments count, too: the model is better off without them.
  const bounds = Array.from(shader.matchAll(boundedLoop), ([, bound]) => Number(bound));
  const largest = Math.max(0, ...bounds);
  const total = bounds.reduce((sum, bound) => sum + bound, 0);
  return largest > maxBound || total > maxBoundTotal
    ? `The shader loops too many times per pixel (max ${largest}, total ${total}) and will hang/crash the preview. Keep any loop at 64 or fewer iterations, and prefer analytic math (noise(), sin/cos, smoothstep) over big loops — e.g. draw halftone dots and burst rays with formulas, not a loop over hundreds of points.`
    : undefined;
}
