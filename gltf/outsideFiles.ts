import type { GltfDocument } from './glbJson';
import { objectsOf } from './readGltf';

/** A model brings its pictures and data along: whatever else it names is not fetched. */
export const isOwnPart = (url: string) => /^(blob|data):/.test(url);

/** Throws when the model names a file of this kind that it doesn't bring along. */
export function refuseOutsideFiles(
  json: GltfDocument | null | undefined,
  kind: 'buffers' | 'images',
): void {
  for (const { uri } of objectsOf<{ readonly uri?: unknown }>(json?.[kind])) {
    if (typeof uri === 'string' && !isOwnPart(uri)) {
      throw new Error(`It needs the file "${uri}", which is not part of it.`);
    }
  }
}
