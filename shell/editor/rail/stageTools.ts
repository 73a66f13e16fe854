import type { SelectionKind, ShellSelection } from '../../../workbench/shellUi';

export type StageTool = 'select' | 'move' | 'rotate' | 'resize' | 'pin' | 'mask';

export interface StageToolAvailability {
  /** Move, Rotate and Resize apply. */
  readonly canTransform: boolean;
  readonly canAnchor: boolean;
  readonly canEditMask: boolean;
  /** Why the stage has no tools for the selection. */
  readonly noToolsWhy?: string;
}

export const transformableKinds: ReadonlySet<SelectionKind> = new Set([
  'object',
  'video',
  'text',
  'face-mask',
]);

export const nothingSelectedAvailability: StageToolAvailability = {
  canTransform: false,
  canAnchor: false,
  canEditMask: false,
  noToolsWhy: 'Nothing is selected. Click something in the preview, or pick a layer on the right.',
};

export const noToolsReasons: Readonly<Partial<Record<SelectionKind, string>>> = {
  camera: 'The camera has nothing to move — its settings are on the right.',
  audio: 'Sound has nothing to move. Its controls are on the right.',
  beauty: 'Beauty is all sliders — they live on the right.',
  shader: 'A shader pass covers the whole frame. Its values are on the right.',
  lut: 'A LUT covers the whole picture, so there is nothing to move.',
  backdrop: 'The backdrop fills the frame behind the person — nothing to move here.',
  game: 'A mini-game is driven by its script. Its settings are on the right.',
  'text-group':
    'This layer groups text. Each piece moves on its own — pick one, or drag it in Layout.',
};

const otherLayerWhy = 'This layer has nothing to move. Its settings are on the right.';

export function stageToolAvailability(selection: ShellSelection | null): StageToolAvailability {
  if (!selection) return nothingSelectedAvailability;
  const { kind, anchor } = selection;
  if (!kind) return { ...nothingSelectedAvailability, noToolsWhy: otherLayerWhy };
  const canTransform = transformableKinds.has(kind);
  return {
    canTransform,
    canAnchor: kind === 'object' && anchor === 'face',
    canEditMask: kind === 'face-mask',
    noToolsWhy: canTransform
      ? undefined
      : (noToolsReasons[kind] ?? nothingSelectedAvailability.noToolsWhy),
  };
}
