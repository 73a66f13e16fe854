import { sniffImageSize } from '../../base/imageSize';
import { patchFaceMask } from '../../document/manifest/faceMask';
import type { ProjectRecord } from '../../document/projectRecord';
import { currentOpening } from '../../document/session/openProject';
import { useProjectStore } from '../../document/store/projectStore';
import { toast } from '../../ui/notices/toast';
import { findBaseTexture } from './baseTexture';
import { useFaceMaskStore } from './faceMaskStore';
import { paintMaskLayer } from './layerCanvases';
import {
  type FaceMaskDocument,
  isMaskPaintLayer,
  maskHasVisibleContent,
  withMaskPaintLayer,
} from './maskDocument';
import { useMaskEditor } from './maskEditor';
import { isMaskChanged } from './maskEditorState';
import { baseTextureKey, forgetMaskImage, loadCachedImage } from './maskImages';
import {
  decodeArtwork,
  editProject,
  endSitting,
  findMaskTexture,
  isMaskTextureInUse,
  putMaskTextureBack,
} from './maskTexture';

/** What discarding the paint goes back to. */
let opened: { project: ProjectRecord; texture: Uint8Array | null | undefined } | null = null;

/** Hands the project's mask to its editor. */
export async function beginMaskEditing(): Promise<void> {
  const { project } = useProjectStore.getState();
  if (!project) return;
  const composite = findMaskTexture(project);
  const { doc: stored, texture } = useFaceMaskStore.getState();
  const painted = stored.layers.length === 0 ? layerOfTexture(project, stored) : undefined;
  const doc = painted?.doc ?? stored;
  opened = { project, texture };
  // The editor paints with the forehead at the top, as the runtime then has to read it.
  if (project.manifest.metadata?.faceMask?.flipUvY !== false) {
    editProject(({ assets, manifest }) => ({
      assets,
      manifest: patchFaceMask(manifest, { flipUvY: false }),
    }));
  }

  const base = findBaseTexture(project, doc);
  if (!base) forgetMaskImage(baseTextureKey);
  const { asset } = base ?? {};
  const pictures = Promise.allSettled([
    asset?.data && loadCachedImage(baseTextureKey, asset.data, asset.metadata.mimeType),
    decodeArtwork(doc, project.assets),
    painted?.drawing,
  ]);
  await useMaskEditor.getState().load(doc, {
    pictures,
    base,
    isBuilt: !base && composite?.data === texture && isTextureOf(project, doc),
    built: composite?.data
      ? {
          at: null,
          bytes: composite.data.byteLength,
          resolution: composite.metadata.width ?? doc.resolution,
        }
      : null,
  });
}

/** Pictures on the mask may have got a new version since the texture was built. */
const isTextureOf = (project: ProjectRecord, doc: FaceMaskDocument) =>
  isMaskTextureInUse(project) ? doc.layers.every(isMaskPaintLayer) : !maskHasVisibleContent(doc);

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

/** Gives the mask back to the project, with its texture, and closes the editor. */
export async function finishMaskEditing(): Promise<void> {
  const opening = currentOpening();
  const editor = () => useMaskEditor.getState();
  editor().strokeEnd();
  const isOutdated = () => {
    const { isReady, builtAt, dirty, doc } = editor();
    return isReady && builtAt !== dirty && maskHasVisibleContent(doc);
  };
  // Undo may still change the mask while its texture is built.
  while (isOutdated()) {
    await editor().runRebuild();
    if (opening !== currentOpening()) return;
    const { rebuild } = editor();
    if (rebuild.phase !== 'failed') continue;
    toast.error('The mask texture could not be rebuilt', rebuild.summary);
    useFaceMaskStore.getState().setTexture(null);
    break;
  }
  if (isMaskChanged(editor())) useFaceMaskStore.getState().setDoc(editor().doc);
  close();
}

/** Leaves the project's mask as it was when the editor opened. */
export async function discardMaskEditing(): Promise<void> {
  useMaskEditor.getState().revertToOpen();
  // The texture's size has changed, and that stays.
  if (isMaskChanged(useMaskEditor.getState())) return finishMaskEditing();
  const { project } = useProjectStore.getState();
  if (opened && project && !hasSameMask(project, opened.project)) {
    putMaskTextureBack(opened.project);
    useFaceMaskStore.setState({ texture: opened.texture });
  }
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
