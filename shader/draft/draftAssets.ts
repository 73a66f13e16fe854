import type { FilterManifest } from '../../document/filterManifest';
import {
  addManifestAssetEntry,
  chooseAssetKey,
  withRepeatingClip,
} from '../../document/manifest/assetEntries';
import { findAssetEntryKey, findReferencedFile } from '../../document/manifest/projectFiles';
import type { ProjectAsset } from '../../document/projectRecord';
import { newId } from './newId';
import type { ShaderInputSlot } from './shaderDraft';

/** The pictures and clips that a face mask can show. */
export function maskArtworkCandidates(assets: readonly ProjectAsset[]): ProjectAsset[] {
  return assets.filter(({ type }) => type === 'image' || type === 'texture' || type === 'sequence');
}

export function assetMedia({ type }: Pick<ProjectAsset, 'type'>): ShaderInputSlot['media'] {
  return type === 'sequence' ? 'video' : 'image';
}

export const mediaNotes = { video: 'sequence/video', image: 'image' } as const;

export function assetIdForPath(assets: readonly ProjectAsset[], path: string): string | null {
  return findReferencedFile(assets, path, 'image')?.id ?? null;
}

/**
 * Makes the file ready for a mask or shader to read. Nothing finds one without an entry, such as a
 * single frame of an opened package's clip, and a clip goes on for as long as the filter does.
 */
export function withSourceDeclared(manifest: FilterManifest, asset: ProjectAsset): FilterManifest {
  const key = findAssetEntryKey(manifest.assets, asset);
  if (key === undefined) return addManifestAssetEntry(manifest, { ...asset, loop: true });
  return asset.type === 'sequence' ? withRepeatingClip(manifest, key) : manifest;
}

/** The path by which the manifest refers to the file. */
export function packagePathForAsset(asset: ProjectAsset, manifest: FilterManifest): string {
  const entry = manifest.assets?.[chooseAssetKey(manifest, asset)];
  return entry?.folder || entry?.file || asset.originalPath || `assets/${asset.name}`;
}

/** Connects the file after the inputs that are there. */
export function newInputSlot(asset: ProjectAsset, position: number): ShaderInputSlot {
  return {
    id: newId('slot'),
    assetId: asset.id,
    fileName: asset.name,
    missing: false,
    media: assetMedia(asset),
    uniformName: slotUniformName(position),
  };
}

/** A slot's sampler is named after its place. */
export function renumberInputSlot(slot: ShaderInputSlot, position: number): ShaderInputSlot {
  return { ...slot, uniformName: slotUniformName(position) };
}

const slotUniformName = (position: number) => `u_input${position + 1}`;
