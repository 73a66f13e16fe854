import type { ProjectAssetType } from '../projectRecord';

const kindByExtension: ReadonlyMap<string, ProjectAssetType> = new Map([
  ...extensionsOf('model', 'glb gltf vrm'),
  ...extensionsOf('font', 'ttf otf woff woff2'),
  ...extensionsOf('lut', 'cube'),
  ...extensionsOf('texture', 'png jpg jpeg webp'),
  ...extensionsOf('audio', 'wav mp3 ogg m4a aac flac'),
  ...extensionsOf('script', 'lua'),
  ...extensionsOf('shader', 'frag vert glsl fsh vsh'),
  ...extensionsOf('environment', 'kelvraenv'),
]);

function extensionsOf(kind: ProjectAssetType, extensions: string) {
  return extensions.split(' ').map((extension) => [extension, kind] as const);
}

/** The asset kind that a file name's extension stands for; unknown ones count as images. */
export function assetKindForFileName(fileName: string): ProjectAssetType {
  return kindByExtension.get(fileExtension(fileName)) ?? 'image';
}

/** Lower-cased text after the last dot; a name without a dot is its own extension. */
export function fileExtension(fileName: string): string {
  return fileName.slice(fileName.lastIndexOf('.') + 1).toLowerCase();
}

/** Kinds whose files other manifest fields name, never an entry of `assets`. */
export function isReferenceOnlyKind(kind: ProjectAssetType): boolean {
  return kind === 'script' || kind === 'shader' || kind === 'environment';
}
