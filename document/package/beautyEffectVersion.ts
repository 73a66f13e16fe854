import { asList, asObject, isObject } from '../../base/json';
import { packageTypeWord } from './packageType';

/**
 * Marks a plain beauty effect in the export copy of a manifest, changing it in place. The engine then
 * takes its short way, which draws neither the chain nor anything that a texture brings.
 */
export function stampBeautyEffectVersion(exported: Record<string, unknown>): void {
  const { beauty } = asObject(exported.metadata);
  if (packageTypeWord(exported.type) !== 'beauty_effect') return;
  if (exported.beautyEffectVersion !== undefined || !isObject(beauty)) return;
  if ('lut' in exported || 'teethWhitening' in exported) return;
  if (asList(exported.layers).some((layer) => asObject(layer).texture)) return;

  exported.beautyEffectVersion = 1;
  if (beauty.enabled === true) delete (beauty as { enabled?: boolean }).enabled;
  if (exported.chain && asList(asObject(exported.chain).passes).length === 0) delete exported.chain;
}
