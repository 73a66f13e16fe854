/*
 * Measures the cost of repacking a project after a small edit, and sets it beside encrypting the
 * whole package anew with the same assets.
 */
import { measure } from '../../scripts/benchHarness';
import { buildKelvraPackage } from './buildPackage';
import { encryptKelvraPackage, SuccessivePackages } from './kelvraCodec';
import { pictureLikeAssets, reportPeakMemory } from './testing/largeFilter';

const assetMegabytes = 200;
const manifest = { name: 'Bench', metadata: {} };
const memoryBefore = process.memoryUsage.rss();
const assets = pictureLikeAssets(assetMegabytes);

const packages = new SuccessivePackages();
let edits = 0;
const packEdit = () => {
  // The counter gives each round another description, so no two edits pack an equal manifest.
  edits += 1;
  return packages.next(buildKelvraPackage({ ...manifest, description: `${edits}` }, assets));
};

// The first call has no earlier package to build on; the later ones do.
await packEdit();
await packEdit();
reportPeakMemory('Edit with the preview running', memoryBefore, assetMegabytes);
await measure(`Edit: packing one text in ${assetMegabytes} MB, against the whole package`, {
  ours: packEdit,
  bare: () => encryptKelvraPackage(buildKelvraPackage(manifest, assets)),
  limit: 0.3,
});
