import type { ManifestEdit } from '../../document/store/editManifest';
import type { MaskContractSupport } from '../../shader/contract/maskContractSupport';
import type { MaskBrushSettings, MaskEraserSettings, MaskTool } from './maskBrush';
import type {
  FaceMaskDocument,
  MaskBaseTexture,
  MaskLayerPatch,
  MaskLayerStep,
} from './maskDocument';
import type { MaskPoint } from './strokeEngine';

export type MaskView = 'both' | 'face' | 'uv';

export type MaskRebuildState =
  | { readonly phase: 'idle' | 'running' }
  | {
      readonly phase: 'failed';
      readonly summary: string;
      readonly detail: string;
      /** The layer at fault. */
      readonly layerId: string | null;
    };

/** The last texture built. */
export interface MaskBuildInfo {
  /** Unknown for one that came with the project. */
  readonly at: number | null;
  readonly png: Uint8Array;
  readonly resolution: number;
}

export type MaskConfirmRequest =
  | { readonly kind: 'clear' | 'delete'; readonly layerId: string; readonly layerName: string }
  | { readonly kind: 'leave' }
  /** A still texture is about to take the place of a clip; the answer may end the sitting. */
  | { readonly kind: 'still'; readonly isLeaving: boolean };

export interface MaskLoadOptions {
  /** Pictures under way, without which the mask would be shown incomplete. */
  readonly pictures?: Promise<unknown>;
  readonly base?: MaskBaseTexture;
  /** No need to look whether the project's texture still shows this document. */
  readonly isBuilt?: boolean;
  readonly built?: MaskBuildInfo | null;
}

/** The working copy of the mask editor. Strokes change the shared layer canvases at once. */
export interface MaskEditorState {
  readonly doc: FaceMaskDocument;
  /** False while the pixels of a document are being decoded: nothing may be painted yet. */
  readonly isReady: boolean;
  readonly activeLayerId: string | null;
  readonly tool: MaskTool;
  readonly brush: MaskBrushSettings;
  readonly eraser: MaskEraserSettings;
  readonly view: MaskView;
  readonly faceGuide: boolean;
  readonly alsoPaintInPreview: boolean;
  readonly advancedBrushOpen: boolean;
  /** Goes up with every change of the document or its pixels. */
  readonly dirty: number;
  /** What `dirty` was when the mask was as on opening, when last built, and at the last failure. */
  readonly openedAt: number;
  readonly builtAt: number | null;
  readonly failedAt: number | null;
  readonly paintedSinceOpen: boolean;
  readonly rebuild: MaskRebuildState;
  /** The project's texture of the mask; null when it has none. */
  readonly built: MaskBuildInfo | null;
  /** That texture shows earlier versions of the pictures on the mask. */
  readonly isOutdated: boolean;
  /** The author has agreed that a still texture takes the place of the mask's clip. */
  readonly mayReplaceClip: boolean;
  /** They were asked about that in this sitting. */
  readonly hasAskedStill: boolean;
  readonly contractSupport: MaskContractSupport;
  readonly contractDetail: string;
  readonly pending: MaskConfirmRequest | null;
  readonly canUndo: boolean;
  readonly canRedo: boolean;
  readonly undoLabel: string | null;
  readonly redoLabel: string | null;
}

export interface MaskEditorActions {
  load(doc: FaceMaskDocument, options?: MaskLoadOptions): Promise<void>;
  /** Lets go of the document, with all that is under way. */
  unload(): void;
  refreshContract(): Promise<void>;
  select(layerId: string | null): void;
  setTool(tool: MaskTool): void;
  setView(view: MaskView): void;
  setFaceGuide(isShown: boolean): void;
  setAlsoPaintInPreview(isWanted: boolean): void;
  setAdvancedBrushOpen(isOpen: boolean): void;
  setBrush(patch: Partial<MaskBrushSettings>): void;
  setEraser(patch: Partial<MaskEraserSettings>): void;

  addPaintLayer(name?: string): string;
  addArtworkLayer(assetId: string, name: string): string;
  /** Changes under one key that follow each other quickly are one undo step. */
  patchLayer(layerId: string, patch: MaskLayerPatch, key?: string): void;
  moveLayer(layerId: string, step: MaskLayerStep): void;
  duplicateLayer(layerId: string): void;
  makeEditableCopyOfBase(): void;
  /** Can't be undone. */
  setResolution(resolution: number): void;
  /** Changes what the mask's shader declares, which the mask itself doesn't follow. */
  editValues(label: string, change: ManifestEdit, coalesceKey?: string): void;

  askClear(layerId: string): void;
  askDelete(layerId: string): void;
  askLeave(): void;
  askStill(isLeaving?: boolean): void;
  dismissConfirm(): void;
  confirmClear(layerId: string): void;
  confirmDelete(layerId: string): void;
  confirmStill(): void;

  strokeBegin(point: MaskPoint): void;
  strokeExtend(from: MaskPoint, to: MaskPoint): void;
  strokeEnd(): void;

  undo(): void;
  redo(): void;
  /** Document and pixels as they were on opening, or after the texture's size last changed. */
  revertToOpen(): void;

  /**
   * Puts the texture into the project, unless something stops or overtakes the build. That of an
   * untouched mask is replaced only when the author asks for it.
   */
  runRebuild(options?: { readonly isAsked?: boolean }): Promise<void>;
  stopRebuild(): void;
  dismissRebuildFailure(): void;
}

export type MaskEditor = MaskEditorState & MaskEditorActions;

/** The mask differs from how it was on opening. */
export const isMaskChanged = ({ isReady, dirty, openedAt }: MaskEditorState) =>
  isReady && dirty !== openedAt;

/** The texture lacks the last change, whether or not the author has dismissed the reason. */
export const isBuildFailed = ({ failedAt, dirty }: MaskEditorState) => failedAt === dirty;
