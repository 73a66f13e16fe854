import { asList, isObject, type JsonObject } from '../../base/json';
import type { ProjectAsset, ProjectRecord } from '../../document/projectRecord';
import type { LoadedProject } from '../../document/store/projectStore';
import type { PreviewSourceSnapshot } from '../../engine/previewSource';

/** A piece of a package, which takes its place after what is known of the one before. */
export interface PackagePiece {
  readonly packageBytes: Uint8Array;
  readonly start: number;
  /** Of the whole package. */
  readonly size: number;
}

/** What the editor tells the floating window; the host passes it on unread. */
export type PreviewWindowMessage =
  PackagePiece | { readonly previewSource: PreviewSourceSnapshot } | ProjectRecord;

/** A project that has crossed between two windows, as the project store takes it. */
export function reviveProjectSnapshot(snapshot: unknown): LoadedProject | null {
  if (typeof snapshot !== 'object' || snapshot === null) return null;
  const record = snapshot as LoadedProject;
  return { ...record, assets: asList(record.assets).filter(isObject).map(reviveAsset) };
}

function reviveAsset(asset: JsonObject): ProjectAsset {
  const { data, frames } = asset;
  return {
    ...asset,
    data: bytesOf(data),
    ...(Array.isArray(frames) && { frames: frames.map(bytesOf) }),
  } as unknown as ProjectAsset;
}

/** Empty when the value holds no bytes. */
export function bytesOf(value: unknown): Uint8Array {
  if (value instanceof Uint8Array) return value;
  if (value instanceof ArrayBuffer) return new Uint8Array(value);
  if (ArrayBuffer.isView(value)) {
    return new Uint8Array(value.buffer, value.byteOffset, value.byteLength);
  }
  // Lists of byte values, and buffers that another window has made.
  if (Array.isArray(value)) return Uint8Array.from(value);
  try {
    if (typeof value === 'object' && value !== null && 'byteLength' in value) {
      return new Uint8Array(value as ArrayBuffer);
    }
  } catch {}
  return new Uint8Array();
}
