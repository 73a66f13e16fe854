import { readPngLutAtlas } from '../../shader/colour/lutSize';
import { normaliseCubeLut } from '../../shader/colour/normaliseCubeLut';
import { toast } from '../../ui/notices/toast';
import { readImageSize } from '../media/pngSequence';
import type { PickedFile } from './importedFile';

/** The table in the form that the runtime loads; the reason as a text when there is none. */
export function adaptCube<File extends PickedFile>(file: File): File | string {
  const table = normaliseCubeLut(file.data);
  if (!table.ok) return table.reason;
  if (table.note) toast.info(`${file.fileName} was adapted for Kelvra`, table.note);
  return { ...file, data: table.data };
}

/** Why a picture can't serve as a colour table; undefined when it can. */
export async function atlasFault(data: Uint8Array): Promise<string | undefined> {
  const picture = new Blob([data as BlobPart], { type: 'image/png' });
  const decodes = await readImageSize(picture).then(
    () => true,
    () => false,
  );
  if (!decodes) return 'The PNG could not be decoded. It may be damaged.';
  return readPngLutAtlas(data)
    ? undefined
    : 'PNG LUTs must be a square 8×8 grid of slices with a 16–512px side.';
}
