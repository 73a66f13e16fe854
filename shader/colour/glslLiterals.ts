/** The number limited to 0..1; what is no number counts as 0. */
export function clamp01(value: number): number {
  return value > 0 ? Math.min(value, 1) : 0;
}

/** "#rrggbb" as a GLSL colour; any other text is black. */
export function hexToGlslVec3(colour: string): string {
  const digits = /^\s*#?([0-9a-f]{6})\s*$/i.exec(colour)?.[1] ?? '000000';
  const channels = [0, 2, 4].map((start) =>
    (Number.parseInt(digits.slice(start, start + 2), 16) / 255).toFixed(4),
  );
  return `vec3(${channels.join(', ')})`;
}
