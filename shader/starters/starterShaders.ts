/*
 * Joins the starter lists twice: flat for lookup by id, and by placement for the choice on offer.
 */
import type { ShaderPlacement } from '../draft/shaderDraft';
import { hairStarters } from './hairStarters';
import { maskStarters } from './maskStarters';
import { postStarters } from './postStarters';
import { preStarters } from './preStarters';
import type { StarterShader } from './starterShader';

export const STARTER_SHADERS: readonly StarterShader[] = [
  ...maskStarters,
  ...postStarters,
  ...preStarters,
  ...hairStarters,
];

/**
 * Hair offers its own starters first, then the camera ones.
 */
const startersByPlacement: Readonly<Record<ShaderPlacement, readonly StarterShader[]>> = {
  bg: preStarters,
  camera: preStarters,
  hair: [...hairStarters, ...preStarters],
  post: postStarters,
  mask: maskStarters,
};

export function startersForPlacement(placement: ShaderPlacement): readonly StarterShader[] {
  return startersByPlacement[placement];
}

export function defaultStarterForPlacement(placement: ShaderPlacement): StarterShader {
  // List order decides the default, and no list here is empty.
  return startersForPlacement(placement)[0]!;
}

export function findStarterShader(id: string): StarterShader | undefined {
  // Ids must be unique across the lists, since the first match wins.
  return STARTER_SHADERS.find((starter) => starter.id === id);
}
