import { findMaskTexture } from '../../document/manifest/faceMask';
import type { ProjectFileContents } from '../../document/projectFile/projectFile';
import type { ProjectRecord } from '../../document/projectRecord';
import { onOtherOpening } from '../../document/session/openProject';
import { registerSessionPart } from '../../document/session/sessionParts';
import { useProjectStore } from '../../document/store/projectStore';
import { findReplacedClip } from './baseTexture';
import { useFaceMaskStore } from './faceMaskStore';
import { serializeMaskDoc } from './layerCanvases';
import { maskHasVisibleContent, readMaskDoc } from './maskDocument';
import { useMaskEditor } from './maskEditor';
import { isMaskChanged } from './maskEditorState';
import { buildMaskTexture, decodeArtwork, withMaskTexture } from './maskTexture';

/** Whoever opens a project, the editor lets go of the one before. */
function takeOver(project: ProjectRecord | null): void {
  useMaskEditor.getState().unload();
  useMaskEditor.setState({ built: null });
  const { restorePending, reset, openEditor } = useFaceMaskStore.getState();
  reset();
  if (restorePending && readMaskDoc(project?.faceMaskDoc)) openEditor();
}

/** The editor's working copy holds changes that the project has not been given yet. */
const isEditing = () => useFaceMaskStore.getState().open && isMaskChanged(useMaskEditor.getState());

async function addTo(contents: ProjectFileContents): Promise<ProjectFileContents> {
  if (!isEditing()) return contents;
  const isArtworkThere = await decodeArtwork(useMaskEditor.getState().doc, contents.assets).then(
    () => true,
    () => false,
  );
  const { doc, dirty, builtAt, built, mayReplaceClip } = useMaskEditor.getState();
  // These contents may be older than the last build.
  const isBuilt = builtAt === dirty && findMaskTexture(contents)?.data === built?.png;
  const isWanted = !isBuilt && (mayReplaceClip || !findReplacedClip(contents));
  // Both start in the same moment, so that layers and texture show the same strokes.
  const [faceMaskDoc, png] = await Promise.all([
    serializeMaskDoc(doc),
    isArtworkThere && isWanted && maskHasVisibleContent(doc) ? buildMaskTexture(doc) : undefined,
  ]);
  const textured = png ? withMaskTexture(contents, png, doc.resolution) : contents;
  return { ...textured, faceMaskDoc };
}

takeOver(useProjectStore.getState().project);

onOtherOpening(takeOver);

useMaskEditor.subscribe(({ dirty }, before) => {
  const { isDirty, setDirty } = useProjectStore.getState();
  if (dirty !== before.dirty && !isDirty && isEditing()) setDirty(true);
});

registerSessionPart({
  revision: () => isEditing() && useMaskEditor.getState().dirty,
  addTo,
});
