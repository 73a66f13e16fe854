import { currentOpening, onOtherOpening } from '../../document/session/openProject';
import { registerSessionPart } from '../../document/session/sessionParts';
import { editManifest } from '../../document/store/editManifest';
import { useProjectStore } from '../../document/store/projectStore';
import { isReshape2dNeutral, type Reshape2dAsset } from './reshape2dAsset';
import { reshape2dOf, withReshape2d } from './reshapeBlock';
import { useReshape2dEditor } from './reshapeEditor';

/** The working copy as the editor opened with it. */
let opened: Reshape2dAsset | undefined;

/** The working copy, once it differs from what the project holds. */
function editedAsset(): Reshape2dAsset | undefined {
  const { open, asset } = useReshape2dEditor.getState();
  return open && asset !== opened ? asset : undefined;
}

export function openReshapeEditor(): void {
  const { project } = useProjectStore.getState();
  useReshape2dEditor.getState().openEditor(reshape2dOf(project?.manifest));
}

/** Hands the working copy to the project. */
export function finishReshape(asset: Reshape2dAsset): void {
  editManifest((manifest) => withReshape2d(manifest, asset));
  useReshape2dEditor.getState().closeEditor();
}

/** The face warp that the preview shows: while the editor is open, what it shows. */
export function currentReshape2dAsset(): Reshape2dAsset {
  const { open, asset } = useReshape2dEditor.getState();
  return open ? asset : reshape2dOf(useProjectStore.getState().project?.manifest);
}

/** The same as the engine takes it: "" for none. */
export function currentReshape2dText(): string {
  const asset = currentReshape2dAsset();
  return isReshape2dNeutral(asset) ? '' : JSON.stringify(asset);
}

// The strokes belong to the project that they were drawn in.
onOtherOpening(() => {
  const { open, closeEditor } = useReshape2dEditor.getState();
  if (open) closeEditor();
});

useReshape2dEditor.subscribe(({ open, asset }, before) => {
  if (open && !before.open) opened = asset;
  const { isDirty, setDirty } = useProjectStore.getState();
  if (asset !== before.asset && !isDirty && currentOpening() && editedAsset()) setDirty(true);
});

registerSessionPart({
  revision: editedAsset,
  addTo: (contents) => {
    const asset = editedAsset();
    return asset ? { ...contents, manifest: withReshape2d(contents.manifest, asset) } : contents;
  },
});
