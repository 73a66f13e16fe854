import { isObject } from '../../base/json';
import { messageOf } from '../../base/messageOf';
import { type LayerBlock, layerBlocks } from '../../document/manifest/layerBlocks';
import { getAtPointer } from '../../document/manifest/pointer';
import { currentOpening } from '../../document/session/openProject';
import { currentLayerStack } from '../../document/stack/currentLayerStack';
import type { LayerStackRow } from '../../document/stack/layerStackRow';
import { useProjectStore } from '../../document/store/projectStore';
import { openReshapeEditor } from '../../face/reshape/reshapeSession';
import { toShellSelection } from '../../layers/shellSelection';
import { setVisibility } from '../../layers/visibility';
import type { ShaderPlacement } from '../../shader/draft/shaderDraft';
import { toast } from '../../ui/notices/toast';
import { useShellUi } from '../../workbench/shellUi';
import type { GivenFile } from '../assets/importedFile';
import { addScript } from './addScript';
import { addTextLayer } from './addTextLayer';
import {
  addBackgroundClip,
  addBackgroundImage,
  addColourLut,
  addFaceModel,
  addHandModel,
  addSound,
} from './importedLayers';
import type { LayerKindId } from './layerKinds';
import {
  addBackgroundBlur,
  addBeauty,
  addFaceMask,
  addGroupOfTexts,
  addHair,
  addHandSurface,
  addMedia,
  addModelLayer,
  addRuntimeParameter,
} from './plainLayers';

/** Adds to the open filter and gives the id of the row to select, if any. */
type AddKind = (file?: GivenFile) => unknown;

/** What is to follow: nothing, a choice of object, or the shader wizard. */
export type AddLayerResult =
  | { readonly next: 'none' | 'object-step' }
  | { readonly next: 'shader'; readonly attach: ShaderPlacement };

const noFollowUp: AddLayerResult = { next: 'none' };
const shaderAt = (attach: ShaderPlacement): AddLayerResult => ({ next: 'shader', attach });

/** What each kind does. The shaders are written in a wizard, opened at their place in the chain. */
const kinds: Readonly<Record<LayerKindId, AddKind | AddLayerResult>> = {
  'bg-blur': addBackgroundBlur,
  'bg-image': addBackgroundImage,
  'bg-video': addBackgroundClip,
  'bg-shader': shaderAt('bg'),
  lut: addColourLut,
  'full-frame': shaderAt('post'),
  'shader-pre': shaderAt('camera'),
  'image-overlay': addMedia,
  'video-overlay': addMedia,
  text: addTextLayer,
  'text-group': addGroupOfTexts,
  'shader-post': shaderAt('post'),
  'model-layer': addModelLayer,
  'model-face': addFaceModel,
  'model-hand': addHandModel,
  'face-mask': addFaceMask,
  'hand-surface': addHandSurface,
  'face-mask-shader': shaderAt('mask'),
  beauty: addBeauty,
  '2d-reshape': openReshapeEditor,
  hair: addHair,
  audio: addSound,
  parameter: addRuntimeParameter,
  script: addScript,
};

const modelsRowId = 'models';

const singleLayers: { readonly [kind in LayerKindId]?: LayerBlock } = {
  'face-mask': layerBlocks.faceMask,
  'hand-surface': layerBlocks.handSurface,
  beauty: layerBlocks.beauty,
  hair: layerBlocks.hair,
};

/** Adds one kind of layer to the open filter. Failures are reported, never thrown. */
export async function runAddLayer(kind: LayerKindId, file?: GivenFile): Promise<AddLayerResult> {
  const opening = currentOpening();
  if (opening === null) {
    toast.error('No project is open', 'Create or open a filter first.');
    return noFollowUp;
  }
  const present = findPresent(kind);
  if (present) return showPresent(present);
  const add = kinds[kind];
  if (typeof add !== 'function') return add;
  try {
    const rowId = await add(file);
    if (typeof rowId === 'string' && currentOpening() === opening) selectRow(rowId);
  } catch (error) {
    toast.error('That layer could not be added', messageOf(error));
  }
  return noFollowUp;
}

/** The layer that a filter has only one of, if it is there. */
function findPresent(kind: LayerKindId): LayerStackRow | undefined {
  const { manifest, assets } = useProjectStore.getState().project!;
  const block = singleLayers[kind];
  const isThere = block ? isObject(getAtPointer(manifest, block.pointer)) : kind === 'model-layer';
  const rowId = block?.row ?? modelsRowId;
  return isThere ? currentLayerStack(manifest, assets).find(({ id }) => id === rowId) : undefined;
}

/** Adding it once more would undo its settings, or nothing at all. */
function showPresent(row: LayerStackRow): AddLayerResult {
  selectRow(row.id);
  if (row.id === modelsRowId) return { next: 'object-step' };
  const { project, updateContents } = useProjectStore.getState();
  if (!row.enabled) updateContents(setVisibility(row, project!, true));
  toast.info(`“${row.title}” is there already`, 'Its settings are open below the layers.');
  return noFollowUp;
}

/** Puts the new layer's settings in front of the author. */
function selectRow(rowId: string): void {
  const { manifest, assets } = useProjectStore.getState().project!;
  const row = currentLayerStack(manifest, assets).find(({ id }) => id === rowId);
  if (!row) return;
  const { select, setTab, setPanelOverlayOpen } = useShellUi.getState();
  select(toShellSelection(row, manifest));
  setTab('layers');
  // In a narrow window the settings are folded away.
  setPanelOverlayOpen(true);
}
