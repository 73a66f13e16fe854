/** For authors who bring their own idea. */
export const emptyBody = `
void main() {
  vec4 scene = sampleScene(uv);
  // Your effect goes here.
  out_colour = scene;
}`;
