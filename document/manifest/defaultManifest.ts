import { asList, asObject } from '../../base/json';
import type { ChainPass, FilterChain, FilterManifest, GameBlock } from '../filterManifest';

/** Copies the incoming frame unchanged. */
export const passthroughShaderText = `#version 300 es
precision highp float;

uniform sampler2D inputImageTexture;
in vec2 textureCoordinate;
out vec4 fragColor;

void main() {
  fragColor = texture(inputImageTexture, textureCoordinate);
}
`;

/** What a chain falls back to when its last pass goes: the engine needs at least one. */
export const passthroughPass: ChainPass = {
  id: 'passthrough',
  shader: passthroughShaderText,
  inputs: [{ type: 'video', uniformName: 'inputImageTexture' }],
  uniforms: [],
};

/** Where every new project starts. */
export const defaultManifest: FilterManifest = {
  schemaVersion: '2.1',
  type: 'effect',
  name: 'new_filter',
  displayName: 'New Filter',
  author: 'Kelvra Studio',
  description: 'Created with Kelvra Studio',
  metadata: { faceTrackingRequired: true, requires3DRenderer: false, studioTypeAuto: true },
  assets: {},
  layers: [],
  chain: { passes: [passthroughPass] },
  reflection: {
    environment: 'studiohdr',
    iblIntensity: 1,
    iblEnabled: true,
    matcapStrength: 0,
    matcapEnabled: false,
    envReflect: 0,
    liveReflectEnabled: false,
  },
};

export const gameDefaults: GameBlock = {
  script: 'scripts/main.lua',
  fixedHz: 60,
  physicsSubsteps: 4,
  maxBodies: 256,
  maxSprites: 128,
  maxParticles: 256,
  instructionLimit: 100_000,
  memoryLimitBytes: 2 * 1024 * 1024,
  audioEnabled: true,
  gravity: [0, -9.8],
};

/** "my_cool_fx" is shown as "My Cool Fx". */
export function toDisplayName(name: string): string {
  return name
    .replaceAll('_', ' ')
    .replace(/[A-Za-z0-9]+/g, (run) => run.charAt(0).toUpperCase() + run.slice(1));
}

/** The manifest under the project's name, in both of its spellings. */
export function withProjectName(manifest: FilterManifest, name: string): FilterManifest {
  return { ...manifest, name, displayName: toDisplayName(name) };
}

/** The manifest's chain with a usable list of passes. */
export function ensureChain(
  manifest: FilterManifest,
): FilterChain & { readonly passes: readonly ChainPass[] } {
  const chain = asObject(manifest.chain);
  return { ...chain, passes: asList(chain.passes) as readonly ChainPass[] };
}
