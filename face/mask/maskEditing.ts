import { sniffImageSize } from '../../base/imageSize';
import { messageOf } from '../../base/messageOf';
import { findMaskTexture, isMaskTextureInUse } from '../../document/manifest/faceMask';
import type { ProjectRecord } from '../../document/projectRecord';
import { currentOpening } from '../../document/session/openProject';
import { saveUnderWay } from '../../document/session/saveUnderWay';
import { useProjectStore } from '../../document/store/projectStore';
import { toast } from '../../ui/notices/toast';
import { findBaseTexture } from './baseTexture';
import { useFaceMaskStore } from './faceMaskStore';
import { paintMaskLayer, serializeMaskDoc } from './layerCanvases';
import {
  createMaskDocument,
  type FaceMaskDocument,
  isMaskPaintLayer,
  maskHasVisibleContent,
  readMaskDoc,
  withMaskPaintLayer,
} from './maskDocument';
import { useMaskEditor } from './maskEditor';
import { isMaskChanged } from './maskEditorState';
import { baseTextureKey, loadCachedImage } from './maskImages';
import { clipAtStake } from './maskRebuild';
import {
  decodeArtwork,
  editProject,
  endSitting,
  keepSaved,
  putMaskTextureBack,
} from './maskTexture';

/** What discarding the paint goes back to. */
let opened: ProjectRecord | null = null;

/** Hands the project's mask to its editor. The project itself changes only once the mask does. */
export async function beginMaskEditing(): Promise<void> {
  const { project } = useProjectStore.getState();
  if (!project) return;
  opened = project;
  const stored = readMaskDoc(project.faceMaskDoc) ?? createMaskDocument();
  const painted = stored.layers.length === 0 ? layerOfTexture(project, stored) : undefined;
  const doc = painted?.doc ?? stored;
  const base = findBaseTexture(project, doc);
  const texture = isMaskTextureInUse(project) ? findMaskTexture(project) : undefined;
  const { built } = useMaskEditor.getState();
  const pictures = Promise.allSettled([
    base && loadCachedImage(baseTextureKey, base.picture, base.mimeType),
    decodeArtwork(doc, project.assets),
    painted?.drawing,
  ]);
  await useMaskEditor.getState().load(doc, {
    pictures,
    base,
    // Pictures on the mask may have got a new version since the texture was built.
    isBuilt: !texture || !maskHasVisibleContent(doc) || doc.layers.every(isMaskPaintLayer),
    built: texture?.data
      ? {
          at: built?.png === texture.data ? built.at : null,
          png: texture.data,
          resolution: texture.metadata.width ?? doc.resolution,
        }
      : null,
  });
}

/** A template holds only the built mask, which would be lost with the first stroke: it becomes a layer. */
function layerOfTexture(project: ProjectRecord, empty: FaceMaskDocument) {
  const texture = isMaskTextureInUse(project) && findMaskTexture(project)?.data;
  const side = texture && sniffImageSize(texture)?.width;
  if (!side) return undefined;
  const { doc, id } = withMaskPaintLayer({ ...empty, resolution: side });
  const drawing = loadCachedImage('mask:texture', texture).then((image) => {
    if (image) paintMaskLayer(id, side, (context) => context.drawImage(image, 0, 0, side, side));
  });
  return { doc, drawing };
}

/** Gives the changed mask to the project, with its texture, and closes the editor. */
export async function finishMaskEditing(): Promise<void> {
  const opening = currentOpening();
  const editor = () => useMaskEditor.getState();
  editor().strokeEnd();
  let faceMaskDoc: FaceMaskDocument | undefined;
  let takenAt: number | undefined;
  // Undo may still change the mask while it is built and stored.
  while (isMaskChanged(editor()) && editor().dirty !== takenAt) {
    if (clipAtStake(editor())) return editor().askStill(true);
    takenAt = editor().dirty;
    const { builtAt, doc } = editor();
    if (builtAt !== takenAt && maskHasVisibleContent(doc)) await editor().runRebuild();
    await saveUnderWay();
    try {
      faceMaskDoc = await serializeMaskDoc(editor().doc);
    } catch (error) {
      toast.error('The mask could not be stored', messageOf(error));
      return;
    }
    if (opening !== currentOpening()) return;
  }
  const { rebuild } = editor();
  if (rebuild.phase === 'failed' && isMaskChanged(editor())) {
    toast.error('The mask texture could not be rebuilt', rebuild.summary);
  }
  if (faceMaskDoc) keepSaved(() => editProject((project) => ({ ...project, faceMaskDoc })));
  close();
}

/** Leaves the project's mask as it was when the editor opened. */
export async function discardMaskEditing(): Promise<void> {
  useMaskEditor.getState().revertToOpen();
  // The texture's size has changed, and that stays, unless it would cost the mask its clip.
  const editor = useMaskEditor.getState();
  if (isMaskChanged(editor) && !clipAtStake(editor)) return finishMaskEditing();
  const { project } = useProjectStore.getState();
  if (opened && project && !hasSameMask(project, opened)) putMaskTextureBack(opened);
  close();
}

function close(): void {
  useMaskEditor.getState().unload();
  useFaceMaskStore.getState().closeEditor();
}

/** Lets go of the project that was edited, which may have been replaced under way. */
export function forgetMaskEditing(): void {
  endSitting();
  opened = null;
}

const hasSameMask = (one: ProjectRecord, other: ProjectRecord) =>
  findMaskTexture(one) === findMaskTexture(other) &&
  one.manifest.metadata?.faceMask === other.manifest.metadata?.faceMask;
