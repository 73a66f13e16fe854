/*
 * Adds two reflections to a model's materials by splicing GLSL into their fragment shaders: a
 * painted metallic sheen and a blurred view of the camera picture. The polished materials share
 * one set of uniform entries, so a single update per frame serves them all.
 */
import { ExternalTexture, type IUniform, type Material } from 'three';
import type { Frame } from '../frame';
import { changeShader } from './ownMaterials';

/** A model's reflections beyond those of its surroundings. */
export class Shine {
  private readonly uniforms: Record<string, IUniform>;
  private readonly camera = new ExternalTexture();

  constructor(metallic: number, live: number) {
    this.uniforms = {
      shineMetallic: { value: metallic },
      shineLive: { value: live },
      shineCamera: { value: this.camera },
    };
  }

  polish(material: Material): void {
    changeShader(material, 'shine', (shader) => {
      Object.assign(shader.uniforms, this.uniforms);
      shader.fragmentShader = shader.fragmentShader
        .replace('#include <common>', `#include <common>\n${names}`)
        .replace('#include <opaque_fragment>', `${body}\n#include <opaque_fragment>`);
    });
  }

  /**
   * Swaps the WebGL handle inside the shared ExternalTexture, so shaders built earlier see the new
   * picture without being touched.
   */
  update({ camera }: Frame): void {
    this.camera.sourceTexture = camera.texture;
  }
}

const names = `
uniform float shineMetallic;
uniform float shineLive;
uniform sampler2D shineCamera;`;

/**
 * Goes in before opaque_fragment, which writes outgoingLight out. With shineLive at 1, a non-metal
 * takes 0.35 of its light from the camera picture and a full metal all of it. The taps spiral out
 * to 0.02 * sqrt(11), about 0.066 of the picture.
 */
const body = `
vec3 shineTint = mix(vec3(0.4), diffuseColor.rgb, metalnessFactor);
vec3 shineView = normalize(vViewPosition);
vec3 shineWay = reflect(-shineView, normal);
// Camera pictures have their top row first.
vec2 shineAt = vec2(0.5 + shineWay.x * 0.5, 0.5 - shineWay.y * 0.5);
vec3 shineSeen = vec3(0.0);
for (int tap = 0; tap < 12; tap++) {
  float turn = float(tap) * 2.4;
  vec2 aside = vec2(cos(turn), sin(turn)) * 0.02 * sqrt(float(tap));
  shineSeen += texture2D(shineCamera, shineAt + aside).rgb / 12.0;
}
float shineShare = shineLive * mix(0.35, 1.0, metalnessFactor);
outgoingLight = mix(outgoingLight, shineSeen * shineSeen * shineTint * 1.5, shineShare);
float shineBand = smoothstep(0.1, 0.5, normal.y) * (1.0 - smoothstep(0.6, 0.95, normal.y));
float shineSpot = pow(max(dot(normal, normalize(vec3(-0.35, 0.5, 0.8))), 0.0), 30.0);
outgoingLight += shineTint * shineMetallic * (0.5 * shineBand + 1.6 * shineSpot);`;
