/*
 * Holds GLSL bodies that read the frame and the hair matte, either to restyle the hair or to show
 * the matte itself. Labels in `values` reach the GLSL in camel case: 'Glow amount' is read as
 * glowAmount, so renaming one means renaming the other.
 */
import { colour, number, starter } from './starterShader';

/**
 * The first entry is what the hair placement starts with. Doubling luma lets mid-grey hair (0.5)
 * take exactly the chosen colour.
 */
export const hairStarters = [
  starter('hair', {
    id: 'h0',
    name: 'Hair tint',
    file: 'hair_tint',
    blurb: 'recolours just the hair',
    requires: ['hair'],
    values: [colour('Hair colour', '#8A4FFF'), number('Amount', '0.60')],
    body: `
void main() {
  vec4 scene = sampleScene(uv);
  // Light and shade of the hair stay.
  float luma = dot(scene.rgb, vec3(0.299, 0.587, 0.114));
  vec3 dyed = hairColour * luma * 2.0;
  out_colour = vec4(mix(scene.rgb, dyed, hairMask(uv) * amount), scene.a);
}`,
  }),
  starter('hair', {
    id: 'h1',
    name: 'Hair glow',
    file: 'hair_glow',
    blurb: 'adds light along the hair',
    requires: ['hair'],
    values: [colour('Glow', '#4CC2FF'), number('Glow amount', '0.70')],
    body: `
void main() {
  vec4 scene = sampleScene(uv);
  vec3 light = glow * hairMask(uv) * glowAmount;
  // Added up, light on fair hair would burn out.
  out_colour = vec4(1.0 - (1.0 - scene.rgb) * (1.0 - light), scene.a);
}`,
  }),
  starter('hair', {
    id: 'h2',
    name: 'Hair cut-out only',
    file: 'hair_cutout',
    blurb: 'shows the matte, for checking it',
    requires: ['hair'],
    body: `
void main() {
  // Until the first cut-out arrives, the frame stays as it is.
  out_colour = hasHairMask() ? vec4(vec3(hairMask(uv)), 1.0) : sampleScene(uv);
}`,
  }),
];
