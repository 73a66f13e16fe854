import { asList, asObject, finiteOr } from '../../base/json';
import {
  defaultSpringFeel,
  readChainTuning,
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

const initialSpringFeel: SpringFeel = {
  stiffness: defaultSpringFeel.stiffness,
  damping: defaultSpringFeel.drag,
  gravity: 0.15,
  motion: 1,
};

/** The sliders as the block remembers them, or as its chains tell where it doesn't. */
export function readSpringFeel(config: SpringBonesConfig | null | undefined): SpringFeel {
  const { s, d, g, m } = asObject(config?.uiFeel);
  const chain = readChainTuning(asObject(asList(config?.chains)[0]));
  const { stiffness, damping, gravity, motion } = initialSpringFeel;
  return {
    stiffness: finiteOr(s, finiteOr(chain.stiffness, stiffness)),
    damping: finiteOr(d, finiteOr(chain.damping, damping)),
    gravity: finiteOr(g, finiteOr(chain.gravity, gravity)),
    motion: finiteOr(m, finiteOr(config?.driverScale, motion)),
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
