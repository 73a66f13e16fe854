import { asList, asObject, finiteOr, type JsonObject } from '../../base/json';
import type { ChainPass, FilterManifest } from '../filterManifest';
import { listAssetEntries } from '../manifest/assetKeys';
import { sequenceShaderBetween } from '../manifest/backdropShaders';
import { cameraInput } from '../manifest/chainPasses';
import { mergeAtPointer } from '../manifest/pointer';

export const bgSequencePassId = 'bg_sequence_pass';

/** A copy of the manifest with the pass that plays the background sequence behind the person. */
export function addBackgroundSequencePass(
  manifest: FilterManifest,
  config: JsonObject,
): FilterManifest {
  if (config.mode !== 'replaceSequence' || !config.backgroundSequence) return { ...manifest };
  const source = listAssetEntries(manifest).find(
    ([, { type, folder }]) => type === 'sequence' && folder === config.backgroundSequence,
  )?.[0];
  if (source === undefined) {
    console.warn('Background sequence asset not found in manifest:', config.backgroundSequence);
    return { ...manifest };
  }
  const pass = backgroundSequencePass(source, finiteOr(config.edgeSoftness, 0.15));
  const passes = asList(asObject(manifest.chain).passes);
  const place = passes.findIndex((other) => asObject(other).id === bgSequencePassId);
  const withPass =
    place < 0 ? [pass, ...passes] : passes.with(place, { ...asObject(passes[place]), ...pass });
  return mergeAtPointer(mergeAtPointer(manifest, '/chain', { passes: withPass }), '/metadata', {
    backgroundSegmentationRequired: true,
  });
}

function backgroundSequencePass(source: string, edgeSoftness: number): ChainPass {
  return {
    id: bgSequencePassId,
    name: 'Background Sequence Replacement',
    inputs: [cameraInput, { type: 'sequence', textureUnit: 1, uniformName: 'seqTexture', source }],
    uniforms: [],
    shader: sequenceShaderBetween([edgeSoftness.toFixed(2), (1 - edgeSoftness).toFixed(2)]),
  };
}
