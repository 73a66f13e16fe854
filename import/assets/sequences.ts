import { freeName } from '../../base/freeName';
import { withoutAssetsFolder, withoutExtension } from '../../base/paths';
import type { ProjectAsset, ProjectRecord } from '../../document/projectRecord';
import { useProjectStore } from '../../document/store/projectStore';
import { newAssetId } from './importedFile';

interface SequenceFrames {
  readonly frames: readonly Uint8Array[];
  readonly width: number;
  readonly height: number;
  readonly fps: number;
  readonly loop: boolean;
}

/** The frames as the package holds them: a folder of PNG files under the base name. */
export function sequenceAsset(
  base: string,
  { frames, width, height, fps, loop }: SequenceFrames,
  file: { readonly fileSize: number; readonly mimeType: string },
): ProjectAsset {
  return {
    id: newAssetId(),
    type: 'sequence',
    name: `${base} (${frames.length} frames)`,
    originalPath: `assets/${base}`,
    data: frames[0],
    frames,
    frameCount: frames.length,
    fps,
    loop,
    metadata: { ...file, width, height },
  };
}

export const totalBytes = (frames: readonly Uint8Array[]) =>
  frames.reduce((sum, { byteLength }) => sum + byteLength, 0);

/** A folder name that no other file of the open project has or shares. */
export function uniqueSequenceName(name: string): string {
  const base = name.replaceAll('.', '_').trim() || 'sequence';
  const taken = takenNames(useProjectStore.getState().project);
  const isFree = (wanted: string) =>
    !taken.some((other) => other === wanted || other.startsWith(`${wanted} (`));
  return freeName(base, (wanted) => !isFree(wanted));
}

function takenNames(project: ProjectRecord | null): string[] {
  const files = (project?.assets ?? []).flatMap(({ name, originalPath = '' }) => [
    withoutExtension(name),
    // Frames of an opened package are files of their own, and a clip in their folder would replace them.
    withoutAssetsFolder(originalPath).replace(/\/.*/, ''),
  ]);
  return [...files, ...Object.keys(project?.manifest.assets ?? {})];
}
