/*
 * Asks the host for a picture or video and hands its name, MIME type and data to the preview
 * source store. No host, no file or an unlisted extension ends it quietly; an exception becomes a
 * toast.
 */
import { usePreviewSource } from '../../../engine/previewSource';
import { toast } from '../../../ui/notices/toast';
import { previewImageExtensions, previewVideoExtensions } from './previewFileTypes';

const mimeTypes = new Map([
  ['png', 'image/png'],
  ['jpg', 'image/jpeg'],
  ['jpeg', 'image/jpeg'],
  ['webp', 'image/webp'],
  ['mp4', 'video/mp4'],
  ['m4v', 'video/x-m4v'],
  ['mov', 'video/quicktime'],
  ['webm', 'video/webm'],
]);

const filters = [
  {
    name: 'Pictures and videos',
    extensions: [...previewImageExtensions, ...previewVideoExtensions],
  },
];

/** Lets the author choose a file that the engine preview plays in place of a camera. */
export async function importPreviewMedia(): Promise<void> {
  try {
    const file = await window.hostApi?.openFile(filters);
    if (!file) return;
    // "Clip.final.MOV" gives "mov" and so "video/quicktime"; the extension is put in lower case
    // because the map's keys are.
    const mime = mimeTypes.get(file.fileName.split('.').at(-1)?.toLowerCase() ?? '');
    if (!mime) return;
    const kind = mime.startsWith('image/') ? 'image' : 'video';
    usePreviewSource.getState().importMedia(kind, file.fileName, mime, file.data);
  } catch (error) {
    toast.error('That file could not be read', (error as Error).message);
  }
}
