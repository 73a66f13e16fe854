/*
 * Adds the pass for a replaced background to a manifest's chain. The configured name is resolved
 * to an asset key, then the passes are searched by id for one that an earlier build added. The
 * ways out that add nothing return a shallow copy, whose nested objects are still those of the
 * input.
 */
import { asList, asObject, finiteOr, type JsonObject, stringOr } from '../../base/json';
import type { ChainPass, FilterManifest } from '../filterManifest';
import { backgroundSegmentationPassId, bgSequencePassId } from '../manifest/backdrop';
import { sequenceShaderBetween } from '../manifest/backdropShaders';
import { cameraInput, orderBefore } from '../manifest/chainPasses';
import { mergeAtPointer } from '../manifest/pointer';
import { resolveSequenceKey } from '../manifest/projectFiles';

/** A copy of the manifest with the pass that plays the background sequence behind the person. */
export function addBackgroundSequencePass(
  manifest: FilterManifest,
  config: JsonObject,
): FilterManifest {
  if (config.mode !== 'replaceSequence' || !config.backgroundSequence) return { ...manifest };
  const source = resolveSequenceKey(manifest, stringOr(config.backgroundSequence));
  if (source === undefined) {
    console.warn('Background sequence asset not found in manifest:', config.backgroundSequence);
    return { ...manifest };
  }
  const passes = asList(asObject(manifest.chain).passes) as ChainPass[];
  const place = passes.findIndex((other) => asObject(other).id === bgSequencePassId);
  // Drawn twice, the clip would cost as much again and eat into the person's outline.
  if (place < 0 && passes.some((other) => isBackdropOf(other, source))) return { ...manifest };
  const pass = backgroundSequencePass(source, finiteOr(config.edgeSoftness, 0.15));
  // A new pass goes to the front. An existing one keeps its index and members that the fresh pass
  // doesn't set, such as enabled: false, while its shader and inputs are replaced.
  const withPass =
    place < 0
      ? [{ ...pass, order: orderBefore(passes) }, ...passes]
      : passes.with(place, { ...passes[place], ...pass });
  return mergeAtPointer(mergeAtPointer(manifest, '/chain', { passes: withPass }), '/metadata', {
    backgroundSegmentationRequired: true,
  });
}

function isBackdropOf(pass: unknown, clip: string): boolean {
  const { id, enabled, inputs } = asObject(pass);
  // A missing `enabled` counts as drawn; only an exact false does not.
  const isDrawn = id === backgroundSegmentationPassId && enabled !== false;
  return isDrawn && asList(inputs).some((input) => asObject(input).source === clip);
}

/**
 * A softness of 0.15 gives the edges "0.15" and "0.85". toFixed also writes 0 as "0.00", which
 * GLSL reads as a float and not as an integer.
 */
function backgroundSequencePass(source: string, edgeSoftness: number): ChainPass {
  return {
    id: bgSequencePassId,
    name: 'Background Sequence Replacement',
    inputs: [cameraInput, { type: 'sequence', textureUnit: 1, uniformName: 'seqTexture', source }],
    uniforms: [],
    shader: sequenceShaderBetween([edgeSoftness.toFixed(2), (1 - edgeSoftness).toFixed(2)]),
  };
}
