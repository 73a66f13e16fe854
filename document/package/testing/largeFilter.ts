import type { ProjectAsset } from '../../projectRecord';

const megabyte = 1 << 20;

/** Noise, as pictures don't compress; five megabytes each. */
export function pictureLikeAssets(megabytes: number): ProjectAsset[] {
  return Array.from({ length: megabytes / 5 }, (_, i) => {
    const data = new Uint8Array(5 * megabyte);
    for (let at = 0; at < data.length; at += 65_536) {
      crypto.getRandomValues(data.subarray(at, at + 65_536));
    }
    return { id: `asset_${i}`, type: 'texture', name: `${i}.png`, data, metadata: {} };
  });
}

/** The most that the process has ever held, less what it held before; so it can be asked once. */
export function reportPeakMemory(name: string, before: number, assetMegabytes: number): void {
  const peak = process.resourceUsage().maxRSS * 1024 - before;
  const ratio = peak / (assetMegabytes * megabyte);
  const mark = ratio > 3 ? '  above its limit of 3' : '';
  console.log(`${name}: peak memory ${ratio.toFixed(2)}× its assets${mark}`);
}
