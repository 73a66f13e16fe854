import { useEffect, useState } from 'react';
import type { FilterManifest } from '../filterManifest';
import { measurePackage, type PackageSize } from '../packageSize/measurePackage';
import type { ProjectAsset } from '../projectRecord';

export interface Measurement extends PackageSize {
  readonly manifest: FilterManifest;
  readonly assets: readonly ProjectAsset[];
}

/** Measuring builds the package, which no step of a drag should pay for. */
const quietMs = 250;

/** Shared, so that going from layer to layer measures nothing anew. */
let latest: Measurement | undefined;

/** What the package weighs: as it was when the edits last paused, but with the files of now. */
export function usePackageSize(
  manifest: FilterManifest,
  assets: readonly ProjectAsset[],
): Measurement {
  const [measured, setShown] = useState(() => measure(manifest, assets));
  const shown = hasSameFiles(measured.assets, assets) ? measured : measure(manifest, assets);
  if (shown !== measured) setShown(shown);
  const isCurrent = shown.manifest === manifest && shown.assets === assets;
  useEffect(() => {
    if (isCurrent) return;
    const timer = setTimeout(() => setShown(measure(manifest, assets)), quietMs);
    return () => clearTimeout(timer);
  }, [manifest, assets, isCurrent]);
  return shown;
}

function hasSameFiles(before: readonly ProjectAsset[], now: readonly ProjectAsset[]): boolean {
  if (before === now) return true;
  return (
    before.length === now.length &&
    before.every(({ id, name, data }, index) => {
      const asset = now[index];
      return id === asset?.id && name === asset.name && data === asset.data;
    })
  );
}

function measure(manifest: FilterManifest, assets: readonly ProjectAsset[]): Measurement {
  if (latest?.manifest === manifest && latest.assets === assets) return latest;
  latest = { manifest, assets, ...measurePackage(manifest, assets) };
  return latest;
}
