/*
 * Times building an encrypted package and saving a project, each against the bare work on the same
 * amount of data, and reports peak memory for the package.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { evenSlices } from '../../base/byteSlices';
import { measure } from '../../scripts/benchHarness';
import { writeProjectFile } from '../projectFile/projectFile';
import { buildKelvraPackage } from './buildPackage';
import { encryptKelvraPackage } from './kelvraCodec';
import { pictureLikeAssets, reportPeakMemory } from './testing/largeFilter';

const megabyte = 1 << 20;
const assetMegabytes = 200;
const manifest = { name: 'Bench', metadata: {} };

/**
 * Read before the assets exist, so their own memory counts as growth too.
 */
const memoryBefore = process.memoryUsage.rss();
const assets = pictureLikeAssets(assetMegabytes);

const exportPackage = () => encryptKelvraPackage(buildKelvraPackage(manifest, assets));

// Runs once untimed, so the memory report directly follows a single export.
await exportPackage();
reportPeakMemory('Package', memoryBefore, assetMegabytes);

const sameBytes = new Uint8Array(assetMegabytes * megabyte);
// Assets are laid out 5 MB apart: number 39 starts at 195 MB, the last step that fits in 200. Data
// running past the end would make set throw.
assets.forEach(({ data }, i) => {
  sameBytes.set(data!, i * 5 * megabyte);
});
/**
 * Imported outside the timed function, which then measures encryption alone.
 */
const key = await crypto.subtle.importKey('raw', new Uint8Array(32), 'AES-CBC', false, ['encrypt']);

await measure(`Package: building and encrypting ${assetMegabytes} MB, against bare AES`, {
  ours: exportPackage,
  bare: () => crypto.subtle.encrypt({ name: 'AES-CBC', iv: new Uint8Array(16) }, key, sameBytes),
  limit: 1.5,
});

const folder = await mkdtemp(join(tmpdir(), 'kelvra-bench-'));
await measure(`Save: a project of ${assetMegabytes} MB, against writing the same bytes`, {
  ours: async () => {
    const parts = await writeProjectFile({ name: 'Bench', manifest, assets });
    // The page sends them to the host like this.
    await writeFile(join(folder, 'saved'), evenSlices(parts));
  },
  bare: () => writeFile(join(folder, 'bare'), sameBytes),
  limit: 2,
});
await rm(folder, { recursive: true });
