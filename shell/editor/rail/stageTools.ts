/*
 * Decides from a selection alone which stage tools apply, in which view they work, and what to say
 * when there are none. The functions read no store, so the caller has to pass current facts such
 * as whether the layer is hidden. homeView finds the view where the selection could be moved, and
 * stageToolAvailability then takes hiding into account.
 */
import type { SelectionKind, ShellSelection, StageView } from '../../../workbench/shellUi';

export type StageTool = 'select' | 'move' | 'rotate' | 'resize' | 'pin' | 'mask';

export interface StageToolAvailability {
  /** Where Move, Rotate and Resize work on the selection; nowhere when it can't be moved. */
  readonly transformView?: StageView;
  /** Texts have no angle. */
  readonly canRotate: boolean;
  readonly canAnchor: boolean;
  readonly canEditMask: boolean;
  /** Why the stage has no tools for the selection. */
  readonly noToolsWhy?: string;
}

export const nothingSelectedAvailability: StageToolAvailability = {
  canRotate: false,
  canAnchor: false,
  canEditMask: false,
  noToolsWhy: 'Nothing is selected. Click something in the preview, or pick a layer on the right.',
};

/**
 * Shared by the shader and video entries below, so both show the same words.
 */
const shaderWhy = 'A shader pass covers the whole frame. Its values are on the right.';

/**
 * Partial on purpose: a kind without an entry gives undefined, and the rail then shows no reason.
 */
export const noToolsReasons: Readonly<Partial<Record<SelectionKind, string>>> = {
  camera: 'The camera has nothing to move — its settings are on the right.',
  audio: 'Sound has nothing to move. Its controls are on the right.',
  beauty: 'Beauty is all sliders — they live on the right.',
  shader: shaderWhy,
  lut: 'A LUT covers the whole picture, so there is nothing to move.',
  backdrop: 'The backdrop fills the frame behind the person — nothing to move here.',
  game: 'A mini-game is driven by its script. Its settings are on the right.',
  'text-group':
    'This layer groups text. Each piece moves on its own — pick one, or drag it in Layout.',
  object: 'This layer groups 3D objects. Each moves on its own — pick one.',
  // What a pass draws; pictures and clips of their own can be moved.
  video: shaderWhy,
  'face-mask': 'The mask lies on the face. Its artwork moves in the mask editor.',
};

const otherLayerWhy = 'This layer has nothing to move. Its settings are on the right.';
const hiddenWhy = 'This layer is hidden. Show it to move it.';

export function stageToolAvailability(
  selection: ShellSelection | null,
  isHidden = false,
): StageToolAvailability {
  if (!selection) return nothingSelectedAvailability;
  const { kind, anchor } = selection;
  // A selection without a kind can't be looked up in the reasons, so it gets the general one.
  if (!kind) return { ...nothingSelectedAvailability, noToolsWhy: otherLayerWhy };
  const home = homeView(selection);
  // Hiding removes the view but not the home, which is how the reason below tells "hidden" from
  // "can't be moved". A hidden text layer has home "layout" and no transformView, so it gets
  // hiddenWhy. A hidden object worn on the face can still be pinned, since canAnchor looks at
  // home.
  const transformView = isHidden ? undefined : home;
  return {
    transformView,
    canRotate: transformView !== undefined && kind !== 'text',
    canAnchor: kind === 'object' && home !== undefined && anchor === 'face',
    canEditMask: kind === 'face-mask',
    noToolsWhy: transformView ? undefined : home ? hiddenWhy : noToolsReasons[kind],
  };
}

/** The view in which the author can lay hands on the selection. */
function homeView({ id, kind, technicalName }: ShellSelection): StageView | undefined {
  // An object without a technical name falls through to the reason for groups of objects.
  if (kind === 'object') return technicalName ? 'scene' : undefined;
  const isPlaced = (kind === 'video' || kind === 'text') && id.startsWith('layer:');
  return isPlaced ? 'layout' : undefined;
}
