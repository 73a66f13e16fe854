import type { ProjectFileContents } from '../../document/projectFile/projectFile';
import type { ProjectRecord } from '../../document/projectRecord';
import { openingOf } from '../../document/session/openProject';
import { registerSessionPart } from '../../document/session/sessionParts';
import { useProjectStore } from '../../document/store/projectStore';
import { useFaceMaskStore } from './faceMaskStore';
import { serializeMaskDoc } from './layerCanvases';
import { type FaceMaskDocument, maskHasVisibleContent, readMaskDoc } from './maskDocument';
import { useMaskEditor } from './maskEditor';
import { isMaskChanged } from './maskEditorState';
import { buildMaskTexture, decodeArtwork, findMaskTexture, withMaskTexture } from './maskTexture';

/** The document as the project came with it. */
let loaded: FaceMaskDocument;

/** Whoever opens a project, its mask is the one that shows and is saved from then on. */
function takeOver(project: ProjectRecord | null): void {
  useMaskEditor.getState().unload();
  useMaskEditor.setState({ built: null });
  const { restorePending, reset, openEditor } = useFaceMaskStore.getState();
  reset();
  // Its pixels are decoded when the editor first needs them.
  const stored = readMaskDoc(project?.faceMaskDoc);
  loaded = stored ?? useFaceMaskStore.getState().doc;
  useFaceMaskStore.setState({
    doc: loaded,
    texture: project ? findMaskTexture(project)?.data : undefined,
  });
  if (restorePending && stored) openEditor();
}

/** The editor's working copy holds changes that the project has not been given yet. */
const isEditing = () => useFaceMaskStore.getState().open && isMaskChanged(useMaskEditor.getState());

async function addTo(contents: ProjectFileContents): Promise<ProjectFileContents> {
  if (!isEditing()) {
    const { doc } = useFaceMaskStore.getState();
    return doc === loaded ? contents : { ...contents, faceMaskDoc: await serializeMaskDoc(doc) };
  }
  const isArtworkThere = await decodeArtwork(useMaskEditor.getState().doc, contents.assets).then(
    () => true,
    () => false,
  );
  const { doc, dirty, builtAt } = useMaskEditor.getState();
  const { texture } = useFaceMaskStore.getState();
  const isBuilt = builtAt === dirty && findMaskTexture(contents)?.data === texture;
  // Both start in the same moment, so that layers and texture show the same strokes.
  const [faceMaskDoc, png] = await Promise.all([
    serializeMaskDoc(doc),
    isArtworkThere && !isBuilt && maskHasVisibleContent(doc) ? buildMaskTexture(doc) : undefined,
  ]);
  const textured = png ? withMaskTexture(contents, png, doc.resolution) : contents;
  return { ...textured, faceMaskDoc };
}

takeOver(useProjectStore.getState().project);

useProjectStore.subscribe(({ project }, before) => {
  if (openingOf(project) !== openingOf(before.project)) takeOver(project);
});

useMaskEditor.subscribe(({ dirty }, before) => {
  const { isDirty, setDirty } = useProjectStore.getState();
  if (dirty !== before.dirty && !isDirty && isEditing()) setDirty(true);
});

registerSessionPart({
  revision: () => (isEditing() ? useMaskEditor.getState().dirty : useFaceMaskStore.getState().doc),
  addTo,
});
