/*
 * Refuses colour tables that the runtime could not use, by throwing an ImportRefusal with the
 * file's name in its title. A .cube comes back rewritten, whereas a PNG is only examined and stays
 * as it is.
 */
import { readPngLutAtlas } from '../../shader/colour/lutSize';
import { normaliseCubeLut } from '../../shader/colour/normaliseCubeLut';
import { toast } from '../../ui/notices/toast';
import { readImageSize } from '../media/pngSequence';
import { type GivenFile, ImportRefusal } from './importedFile';

const refuse = (fileName: string, reason: string) =>
  new ImportRefusal(`${fileName} is not a LUT Kelvra can use`, reason);

/** The table in the form that the runtime loads. */
export function adaptCube<File extends GivenFile>(file: File): File {
  const table = normaliseCubeLut(file.data);
  if (!table.ok) throw refuse(file.fileName, table.reason);
  if (table.note) toast.info(`${file.fileName} was adapted for Kelvra`, table.note);
  // The spread keeps whatever else a wider kind of file carries, such as its path.
  return { ...file, data: table.data };
}

/** Lets pass only a picture that can serve as a colour table. */
export async function checkAtlas({ fileName, data }: GivenFile): Promise<void> {
  // Decoding goes first, so that a broken PNG is reported as damaged and not as one with the wrong
  // grid. The size that it yields is not needed.
  await readImageSize(new Blob([data as BlobPart], { type: 'image/png' })).catch(() => {
    throw refuse(fileName, 'The PNG could not be decoded. It may be damaged.');
  });
  if (!readPngLutAtlas(data)) {
    throw refuse(fileName, 'PNG LUTs must be a square 8×8 grid of slices with a 16–512px side.');
  }
}
