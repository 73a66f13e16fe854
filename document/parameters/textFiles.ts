import { packageAssetPath } from '../package/packagePath';
import type { ProjectAsset } from '../projectRecord';
import type { ScriptFile } from './parameterUse';

/** Bytes are replaced, never changed, so a text holds for as long as they do. */
const texts = new WeakMap<Uint8Array, string>();

export function assetText({ data }: Pick<ProjectAsset, 'data'>): string {
  if (!data) return '';
  const known = texts.get(data);
  if (known !== undefined) return known;
  const text = new TextDecoder().decode(data);
  texts.set(data, text);
  return text;
}

export function withAssetText(asset: ProjectAsset, text: string): ProjectAsset {
  const data = new TextEncoder().encode(text);
  return { ...asset, data, metadata: { ...asset.metadata, fileSize: data.byteLength } };
}

export const isLuaFile = ({ path }: Pick<ScriptFile, 'path'>) => /\.lua$/i.test(path);

/** The project's scripts, or its shaders, as text. */
export function textFilesOf(
  assets: readonly ProjectAsset[],
  ...types: readonly ('script' | 'shader')[]
): ScriptFile[] {
  return assets
    .filter(({ type }) => (types as readonly string[]).includes(type))
    .map((asset) => ({ id: asset.id, path: packageAssetPath(asset), text: assetText(asset) }));
}
