import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { measure } from '../../scripts/benchHarness';
import { writeProjectFile } from '../projectFile/projectFile';
import type { ProjectAsset } from '../projectRecord';
import { buildKelvraPackage } from './buildPackage';
import { encryptKelvraPackage, SuccessivePackages } from './kelvraCodec';

const megabyte = 1 << 20;
const assetMegabytes = 200;
const manifest = { name: 'Bench', metadata: {} };

const memoryBefore = process.memoryUsage.rss();
const assets = Array.from({ length: assetMegabytes / 5 }, (_, i) => pictureLikeAsset(i));

function pictureLikeAsset(i: number): ProjectAsset {
  const data = new Uint8Array(5 * megabyte);
  for (let at = 0; at < data.length; at += 65_536) {
    crypto.getRandomValues(data.subarray(at, at + 65_536));
  }
  return { id: `asset_${i}`, type: 'texture', name: `${i}.png`, data, metadata: {} };
}

const exportPackage = () => encryptKelvraPackage(buildKelvraPackage(manifest, assets));

await exportPackage();
const peak = process.resourceUsage().maxRSS * 1024 - memoryBefore;
const memoryRatio = peak / (assetMegabytes * megabyte);
console.log(
  `Package: peak memory ${memoryRatio.toFixed(2)}× its assets${memoryRatio > 3 ? '  above its limit of 3' : ''}`,
);

const sameBytes = new Uint8Array(assetMegabytes * megabyte);
assets.forEach(({ data }, i) => {
  sameBytes.set(data!, i * 5 * megabyte);
});
const key = await crypto.subtle.importKey('raw', new Uint8Array(32), 'AES-CBC', false, ['encrypt']);

await measure(`Package: building and encrypting ${assetMegabytes} MB, against bare AES`, {
  ours: exportPackage,
  bare: () => crypto.subtle.encrypt({ name: 'AES-CBC', iv: new Uint8Array(16) }, key, sameBytes),
  limit: 1.5,
});

const packages = new SuccessivePackages();
let edits = 0;
const packEdit = () => {
  edits += 1;
  return packages.next(buildKelvraPackage({ ...manifest, description: `${edits}` }, assets));
};
await packEdit();
await measure(
  `Preview: an edited text in ${assetMegabytes} MB, against building the package anew`,
  {
    ours: packEdit,
    bare: exportPackage,
    limit: 0.3,
  },
);

const folder = await mkdtemp(join(tmpdir(), 'kelvra-bench-'));
await measure(`Save: a project of ${assetMegabytes} MB, against writing the same bytes`, {
  ours: async () => {
    const bytes = await writeProjectFile({ name: 'Bench', manifest, assets });
    await writeFile(join(folder, 'saved'), bytes);
  },
  bare: () => writeFile(join(folder, 'bare'), sameBytes),
});
await rm(folder, { recursive: true });
