import { asObject, finiteOr } from '../../base/json';
import {
  defaultSpringFeel,
  type SpringBoneChain,
  type SpringBonesConfig,
  tuneSpringChain,
} from './springTuning';

/** The positions of the spring panel's sliders. */
export interface SpringFeel {
  readonly stiffness: number;
  readonly damping: number;
  readonly gravity: number;
  /** How much head movement drives the chains. */
  readonly motion: number;
}

export const initialSpringFeel: SpringFeel = {
  stiffness: defaultSpringFeel.stiffness,
  damping: defaultSpringFeel.drag,
  gravity: 0.15,
  motion: 1,
};

/** The sliders as the block remembers them; what it lacks stays. */
export function readSpringFeel(
  config: SpringBonesConfig | null | undefined,
  current: SpringFeel,
): SpringFeel {
  const { s, d, g, m } = asObject(config?.uiFeel);
  return {
    stiffness: finiteOr(s, current.stiffness),
    damping: finiteOr(d, current.damping),
    gravity: finiteOr(g, current.gravity),
    motion: finiteOr(m, current.motion),
  };
}

export const applySpringFeel = (chain: SpringBoneChain, feel: SpringFeel): SpringBoneChain =>
  tuneSpringChain(chain, feel.stiffness, feel.damping, feel.gravity);

/** The model's block with these chains, or none when there are no chains. */
export function withSpringChains(
  config: SpringBonesConfig | null | undefined,
  chains: readonly SpringBoneChain[],
  { stiffness, damping, gravity, motion }: SpringFeel,
): SpringBonesConfig | null {
  if (chains.length === 0) return null;
  return {
    ...config,
    enabled: true,
    chains,
    teleportDegrees: config?.teleportDegrees ?? 12,
    driverScale: motion,
    uiFeel: { s: stiffness, d: damping, g: gravity, m: motion },
  };
}
