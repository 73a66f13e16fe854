import { messageOf } from '../../base/messageOf';
import { withoutExtension } from '../../base/paths';
import { findAssetEntryKey } from '../../document/manifest/projectFiles';
import { currentOpening } from '../../document/session/openProject';
import { continueUndoStep, useProjectStore } from '../../document/store/projectStore';
import { toast } from '../../ui/notices/toast';
import { type BundledFont, defaultBundledFont } from '../templates/bundledFonts';
import { readBundledBytes } from '../templates/readBundledBytes';
import { fontFileFilters } from './fileFilters';
import { pickAndImportAsset } from './pickAndImportAsset';

/**
 * The filter's first font, or else one that ships with the program; gives its asset key. The text that
 * is added next joins the undo step of a font that had to come in for it.
 */
export async function fontForNewText(failureTitle?: string): Promise<string | null> {
  const { project } = useProjectStore.getState();
  const font = project?.assets.find(({ type }) => type === 'font');
  if (!project || !font) {
    const key = await importBundledFont(defaultBundledFont, failureTitle);
    if (key !== null) continueUndoStep();
    return key;
  }
  return findAssetEntryKey(project.manifest.assets, font) ?? withoutExtension(font.name);
}

/** Brings in a font that ships with the program; gives its asset key. */
export async function importBundledFont(
  { url, fileName }: Pick<BundledFont, 'url' | 'fileName'>,
  failureTitle = 'That font could not be loaded',
): Promise<string | null> {
  const opening = currentOpening();
  try {
    const data = await readBundledBytes(url);
    if (currentOpening() !== opening) return null;
    return await keyOf(pickAndImportAsset(fontFileFilters, 'font', false, { fileName, data }));
  } catch (error) {
    toast.error(failureTitle, messageOf(error));
    return null;
  }
}

/** Brings in a font file of the author's choice; gives its asset key. */
export const pickFontFile = (): Promise<string | null> =>
  keyOf(pickAndImportAsset(fontFileFilters, 'font'));

const keyOf = async (importing: ReturnType<typeof pickAndImportAsset>) =>
  (await importing)?.key ?? null;
