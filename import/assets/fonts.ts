import { messageOf } from '../../base/messageOf';
import { toast } from '../../ui/notices/toast';
import { readBundledBytes } from '../templates/readBundledBytes';
import { fontFileFilters } from './fileFilters';
import { pickAndImportAsset } from './pickAndImportAsset';

/** Brings in a font that ships with the program; gives its asset key. */
export async function importBundledFont(font: {
  readonly url: string;
  readonly fileName: string;
}): Promise<string | null> {
  const { url, fileName } = font;
  try {
    const data = await readBundledBytes(url);
    return keyOf(pickAndImportAsset(fontFileFilters, 'font', false, { fileName, data }));
  } catch (error) {
    toast.error('That font could not be loaded', messageOf(error));
    return null;
  }
}

/** Brings in a font file of the author's choice; gives its asset key. */
export const pickFontFile = (): Promise<string | null> =>
  keyOf(pickAndImportAsset(fontFileFilters, 'font'));

const keyOf = async (importing: ReturnType<typeof pickAndImportAsset>) =>
  (await importing)?.key ?? null;
