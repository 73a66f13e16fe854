import type { DroppedFile } from './decoders';

export async function readDropped(file: File): Promise<DroppedFile> {
  // Folders arrive as files, too, and only reading tells.
  const buffer = await file.arrayBuffer().catch(() => {
    throw new Error('It could not be read. Drop the files of a folder, not the folder itself.');
  });
  return { file, fileName: file.name, data: new Uint8Array(buffer) };
}
