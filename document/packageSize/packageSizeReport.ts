import type { FilterManifest } from '../filterManifest';
import { mergeAtPointer } from '../manifest/pointer';
import { buildKelvraPackage } from '../package/buildPackage';
import type { PackageContents } from '../packageContents';
import type { ProjectAsset, ProjectAssetType } from '../projectRecord';
import { byteLengthOf, type PackageTotals, packageTotals } from './packageTotals';

/** What the exported package holds before compression, and where it comes from. */
export interface PackageSizeReport extends PackageTotals {
  readonly files: readonly PackageFileRow[];
  readonly knownSourceBytes: number;
  readonly unverifiedConversions: readonly PackageFileRow[];
  readonly inflated: readonly PackageFileRow[];
  readonly collisions: readonly PackageCollision[];
  readonly dropped: readonly PackageFileRow[];
}

/** One project asset's share of the package. */
export interface PackageFileRow {
  readonly assetId: string;
  readonly name: string;
  readonly type: ProjectAssetType;
  readonly paths: readonly string[];
  readonly entryCount: number;
  readonly packedBytes: number;
  /** Size of the file that the author supplied; null when it is not known. */
  readonly sourceBytes: number | null;
  readonly deltaBytes: number | null;
  readonly conversion: AssetConversion | null;
  /** The package holds more than the author supplied. */
  readonly inflated: boolean;
  readonly unverifiedConversion: boolean;
  /** The package leaves the asset out. */
  readonly dropped: boolean;
}

/** What the import did to the author's file. */
export interface AssetConversion {
  readonly kind: 'transcoded' | 'expanded';
  readonly originalName: string;
  readonly originalFormat: string;
}

/** A package path that several assets write. */
export interface PackageCollision {
  readonly path: string;
  /** The last one's bytes are kept. */
  readonly assetIds: readonly string[];
  readonly shadowedBytes: number;
}

/** Panels measure filters that can't be exported yet, too, such as one without metadata. */
export function buildMeasuredPackage(
  manifest: FilterManifest,
  assets: readonly ProjectAsset[],
): PackageContents {
  return buildKelvraPackage(mergeAtPointer(manifest, '/metadata', {}), assets);
}

/** Measured on a real build, so keep the result while the filter stays the same. */
export function buildPackageSizeReport(
  manifest: FilterManifest,
  assets: readonly ProjectAsset[],
): PackageSizeReport {
  const whole = buildMeasuredPackage(manifest, assets);
  const files = measureAssets(assets, whole);
  return {
    ...packageTotals(whole),
    files,
    knownSourceBytes: sum(files.map(({ sourceBytes }) => sourceBytes ?? 0)),
    unverifiedConversions: files.filter(({ unverifiedConversion }) => unverifiedConversion),
    inflated: files.filter(({ inflated }) => inflated),
    collisions: findCollisions(files),
    dropped: files.filter(({ dropped }) => dropped),
  };
}

/** Tells from what the importer noted how the asset relates to the author's file. */
export function conversionOf(
  asset: ProjectAsset,
  packedBytes: number,
): Pick<PackageFileRow, 'conversion' | 'sourceBytes'> {
  const { convertedFrom, originalFileName, fileSize, mimeType } = asset.metadata ?? {};
  const originalName = originalFileName || asset.name;
  if (convertedFrom) {
    return {
      conversion: { kind: 'transcoded', originalName, originalFormat: convertedFrom },
      sourceBytes: null,
    };
  }
  if (asset.type === 'sequence' && fileSize && fileSize > 0 && fileSize !== packedBytes) {
    return {
      conversion: { kind: 'expanded', originalName, originalFormat: mimeType || 'video' },
      sourceBytes: fileSize,
    };
  }
  return { conversion: null, sourceBytes: packedBytes };
}

/** Packing an asset by itself tells what it writes; this is enough of a manifest for that. */
const bareManifest: FilterManifest = { metadata: {} };

function measureAssets(assets: readonly ProjectAsset[], whole: PackageContents): PackageFileRow[] {
  const packed = assets.map((asset) => buildKelvraPackage(bareManifest, [asset]));
  const lastWriters = new Map(
    packed.flatMap((alone) => [...alone.assets.keys()].map((path) => [path, alone] as const)),
  );
  return assets.map((asset, index) => {
    const alone = packed[index]!;
    const paths = [...alone.assets.keys()];
    // Shaders grow in the whole package, where their generated headers are filled in.
    const contents = paths.map((path) => {
      const { assets: source } = lastWriters.get(path) === alone ? whole : alone;
      return source.get(path)!;
    });
    return fileRow(asset, paths, byteLengthOf(contents), alone.dropped?.length === 1);
  });
}

function fileRow(
  asset: ProjectAsset,
  paths: readonly string[],
  packedBytes: number,
  dropped: boolean,
): PackageFileRow {
  const { conversion, sourceBytes } = conversionOf(asset, packedBytes);
  const deltaBytes = sourceBytes === null ? null : packedBytes - sourceBytes;
  return {
    assetId: asset.id,
    name: asset.name,
    type: asset.type,
    paths,
    entryCount: paths.length,
    packedBytes,
    sourceBytes,
    deltaBytes,
    conversion,
    inflated: deltaBytes !== null && deltaBytes > 0,
    unverifiedConversion: conversion !== null && sourceBytes === null,
    dropped,
  };
}

function findCollisions(files: readonly PackageFileRow[]): PackageCollision[] {
  const writers = new Map<string, PackageFileRow[]>();
  for (const file of files) {
    for (const path of file.paths) {
      const others = writers.get(path);
      if (others) others.push(file);
      else writers.set(path, [file]);
    }
  }
  return [...writers]
    .filter(([, rows]) => rows.length > 1)
    .map(([path, rows]) => ({
      path,
      assetIds: rows.map(({ assetId }) => assetId),
      shadowedBytes: sum(
        rows
          .slice(0, -1)
          .map(({ packedBytes, entryCount }) => Math.round(packedBytes / entryCount)),
      ),
    }));
}

function sum(numbers: readonly number[]): number {
  return numbers.reduce((total, number) => total + number, 0);
}
