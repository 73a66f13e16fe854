/*
 * Publishes the open filter to the author's library with the text, poster time and type of the
 * export form. `send` does the work and throws a readable text on failure; the upload store runs
 * it, allows one at a time and keeps its outcome. Since an upload may outlive the dialog and wait
 * for several things, the open project is compared with the one it started from both before and
 * after publishing.
 */
import { useEffect, useState } from 'react';
import { useAccountStore } from '../../../account/accountStore';
import { getFilterCloudState } from '../../../account/cloudState';
import { publishToLibrary } from '../../../account/publishToLibrary';
import { fetchLibraryCategories, type LibraryCategory } from '../../../account/studioFilters';
import type { ProjectRecord } from '../../../document/projectRecord';
import { currentOpening, openingOf, otherProjectOpen } from '../../../document/session/openProject';
import { useProjectStore } from '../../../document/store/projectStore';
import { useEnginePreview } from '../../../engine/useEnginePreview';
import { reportFaults } from './reportFaults';
import { showUploads, upload, useUploadStore } from './uploadStore';
import { type ExportForm, keepChosenType } from './useExportForm';

interface UploadOptions {
  readonly project: ProjectRecord;
  /**
   * Null as long as the project has no file; `onEnsureSaved` is then asked for a path.
   */
  readonly projectPath: string | null;
  readonly form: ExportForm;
  readonly onEnsureSaved?: () => Promise<string | null>;
}

/** Puts the filter into the author's library, from the same form as the export. */
export function useLibraryUpload({ project, projectPath, form, onEnsureSaved }: UploadOptions) {
  const isSignedIn = useAccountStore((store) => store.status === 'signedIn');
  const [categories, setCategories] = useState<readonly LibraryCategory[]>([]);
  const [categoryId, setCategoryId] = useState('');
  const { isUploading, outcome } = useUploadStore();
  // `showUploads` returns its own undo, which React calls on unmount, so the dialog counts as open
  // exactly while it is mounted.
  useEffect(showUploads, []);

  useEffect(() => {
    if (isSignedIn) fetchLibraryCategories().then(setCategories);
  }, [isSignedIn]);

  const send = async (): Promise<string> => {
    const path = projectPath ?? (await onEnsureSaved?.());
    if (!path) throw new Error('Save the project first so new versions update the same filter.');
    // Read before publishing, so that the closing text tells whether the filter was in the cloud
    // beforehand.
    const isUpdate = Boolean(getFilterCloudState(path)?.cloudFilterId);
    const { description, id } = form.metadata;
    const png = await captureThumbnail(form.posterTime);
    keepChosenType(form);
    // Read again, because saving and keeping the type may have replaced the record this render was
    // given. Without an open project, that older record is used.
    const { project: latest } = useProjectStore.getState();
    // Saving and capturing both take time in which another project can be opened; its content must
    // not be published under this path.
    if (latest && openingOf(latest) !== openingOf(project)) {
      throw new Error(otherProjectOpen);
    }
    // An empty category is sent as undefined, and `media` stays undefined when there is no
    // thumbnail.
    const result = await publishToLibrary(latest ?? project, path, {
      description,
      categoryId: categoryId || undefined,
      media: png && { thumbnail: { filename: `${id || 'filter'}_thumb.png`, bytes: png } },
    });
    if (!result.ok) throw new Error(result.error || 'Upload failed.');
    // Another filter may be open by now.
    if (currentOpening() === openingOf(project)) reportFaults('uploaded');
    if (isUpdate) return `Updated in My Library — revision ${result.version ?? '?'}.`;
    return `Uploaded to My Library${result.version ? ` — revision ${result.version}` : ''}.`;
  };

  return {
    isSignedIn,
    categories,
    categoryId,
    setCategoryId,
    uploading: isUploading,
    upload: () => upload(form.metadata.displayName || project.name, send),
    ...outcome,
  };
}

export type LibraryUpload = ReturnType<typeof useLibraryUpload>;

/** An upload goes without a picture when the preview can't give one. */
async function captureThumbnail(posterTimeSeconds: number): Promise<Uint8Array | undefined> {
  const { running, capture } = useEnginePreview.getState();
  if (!running || !capture) return undefined;
  try {
    // Only the still picture is used, so the capture is asked for a length of 0.
    const { png } = await capture({ durationSeconds: 0, posterTimeSeconds });
    // An empty picture counts as none, just like a capture that fails.
    return png.length > 0 ? png : undefined;
  } catch {
    return undefined;
  }
}
