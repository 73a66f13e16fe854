/** How artwork joins the skin below it, in the order of the shader's numbers. */
const modes = ['normal', 'multiply', 'screen', 'overlay', 'softlight', 'hardlight'];

/** "soft_light" and "softLight" are the same; phones take "soft-light" and all others as the plain one. */
export const skinBlendMode = (name: string): number =>
  Math.max(0, modes.indexOf(name.toLowerCase().replaceAll('_', '')));

export const skinBlendShader = `
uniform int skinBlend;

vec3 hardLight(vec3 below, vec3 paint) {
  vec3 dark = 2.0 * below * paint;
  vec3 bright = 1.0 - 2.0 * (1.0 - below) * (1.0 - paint);
  return mix(dark, bright, step(0.5, paint));
}

vec3 blendOnSkin(vec3 below, vec3 paint) {
  if (skinBlend == 1) return below * paint;
  if (skinBlend == 2) return 1.0 - (1.0 - below) * (1.0 - paint);
  if (skinBlend == 3) return hardLight(paint, below);
  if (skinBlend == 4) return mix(below * below, 2.0 * below - below * below, paint);
  if (skinBlend == 5) return hardLight(below, paint);
  return paint;
}
`;
