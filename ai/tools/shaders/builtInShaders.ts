/** A soft glow with a warm tint and a vignette, for a model that sends no shader. */
export const defaultFaceShader = `#version 300 es
precision highp float;

uniform sampler2D inputImageTexture;
in vec2 textureCoordinate;
out vec4 fragColor;

void main() {
  vec2 uv = textureCoordinate;
  vec4 original = texture(inputImageTexture, uv);
  vec3 colour = original.rgb;

  // Glow: let the brighter surroundings spill over.
  vec3 around = texture(inputImageTexture, uv + vec2(0.004, 0.0)).rgb
              + texture(inputImageTexture, uv - vec2(0.004, 0.0)).rgb
              + texture(inputImageTexture, uv + vec2(0.0, 0.004)).rgb
              + texture(inputImageTexture, uv - vec2(0.0, 0.004)).rgb;
  colour = mix(colour, max(colour, around * 0.25), 0.35);

  colour *= vec3(1.06, 1.0, 0.94);

  // Vignette: full light in the middle, about two thirds of it in the corners.
  float t = clamp((0.85 - distance(uv, vec2(0.5))) / 0.5, 0.0, 1.0);
  colour *= 0.6 + 0.4 * t * t * (3.0 - 2.0 * t);

  fragColor = vec4(colour, original.a);
}
`;

/** Shows where the mask lies, for a model that sends no mask. */
export const placeholderFacePaint = `#include "kelvra_mask.glsl"

// A placeholder: one translucent tint over the whole face.
// Paint in maskUv, where every face has its features at the same places,
// and leave alpha at 0 wherever the real face should show.
void main() {
  out_colour = vec4(0.85, 0.15, 0.55, 0.35);
}
`;
