/** Tells a generated grading shader from an author's own. */
export const generatedLutMarker = "Sample the SDK's 512x512 LUT atlas";

/**
 * `applyLut` for a table of `lutSize` points in a square atlas of 8 by 8 blue slices. Its comments
 * are where the pass keeps its sizes: `readLutAtlasSizes` reads them back.
 */
export function lutAtlasFunction(lutSize: number, atlasSize: number): string {
  const slice = atlasSize / 8;
  return [
    `// ${generatedLutMarker} (Studio LUT shader marker).`,
    `// Actual atlas is ${atlasSize}x${atlasSize}, arranged as 8x8 slices of ${slice}x${slice}.`,
    `// Only ${lutSize} slices are populated for this LUT, so blue maps to 0..${lutSize - 1}.`,
    applyLut(lutSize, atlasSize),
  ].join('\n');
}

/** The same function for the fixed 512-texel atlas, without the marker of a grading pass. */
export function lutAtlasFunctionShort(lutSize: number): string {
  return [
    `// 512x512 atlas, 8x8 slices of 64x64. Only ${lutSize} slices are populated.`,
    applyLut(lutSize, 512),
  ].join('\n');
}

export function readLutAtlasSizes(shader: string): { lutSize: number; atlasSize: number } {
  const slices = /Only (\d+) slices are populated/.exec(shader);
  const side = /Actual atlas is (\d+)x/.exec(shader);
  return { lutSize: Number(slices?.[1] ?? 33), atlasSize: Number(side?.[1] ?? 512) };
}

function applyLut(lutSize: number, atlasSize: number): string {
  const lastSlice = (lutSize - 1).toFixed(1);
  const lastTexel = (atlasSize / 8 - 1).toFixed(1);
  return `vec3 applyLut(sampler2D lut, vec3 color, float intensity) {
  vec3 c = clamp(color, 0.0, 1.0);
  float blue = c.b * ${lastSlice};
  float slice0 = floor(blue);
  float slice1 = min(slice0 + 1.0, ${lastSlice});
  float sliceMix = blue - slice0;
  // Texel centres, so that filtering never reaches into the next slice.
  vec2 uv = (c.rg * ${lastTexel} + 0.5) / ${atlasSize.toFixed(1)};
  vec2 off0 = vec2(mod(slice0, 8.0), floor(slice0 / 8.0)) / 8.0;
  vec2 off1 = vec2(mod(slice1, 8.0), floor(slice1 / 8.0)) / 8.0;
  vec3 g0 = texture(lut, uv + off0).rgb;
  vec3 g1 = texture(lut, uv + off1).rgb;
  return mix(color, mix(g0, g1, sliceMix), clamp(intensity, 0.0, 1.0));
}`;
}
