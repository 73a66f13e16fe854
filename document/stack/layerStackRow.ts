import type { ManifestPointer } from '../filterManifest';
import type { StageGroupId } from './stageGroups';

/** One thing of a filter that the author can see, select, hide or reorder. */
export interface LayerStackRow {
  /** Unique within one stack. */
  readonly id: string;
  readonly group: StageGroupId;
  /** Id of the row that holds this one. */
  readonly parentId?: string;
  /** 1 inside a holder. */
  readonly depth: 0 | 1;
  readonly title: string;
  readonly subtitle: string;
  readonly kind: LayerKind;
  readonly pipelinePhase?: 'before3D' | 'after3D';
  readonly source: LayerSource;
  readonly reorder: ReorderRule;
  readonly enabled: boolean;
  readonly issues: readonly LayerIssue[];
  /** On holders only: how many rows are inside. */
  readonly childCount?: number;
  /** Path of a file that shows what the layer looks like. */
  readonly preview?: string;
}

export type LayerKind =
  | 'camera'
  | 'background'
  | 'colour'
  | 'overlay'
  | 'text'
  | 'model'
  | 'face'
  | 'beauty'
  | 'reshape2d'
  | 'audio'
  | 'game';

/** What in the manifest a row stands for. */
export interface LayerSource {
  readonly kind: 'pass' | 'layer' | 'block' | 'metadata' | 'asset' | 'audioTrack' | 'synthetic';
  /** Empty for the camera. */
  readonly path: ManifestPointer;
  /** The pass id, layer id, group key or asset key. */
  readonly ref?: string;
  /** Further places that belong to the row, such as the members of a group. */
  readonly also?: readonly ManifestPointer[];
}

/** The key of the text group that the row stands for. */
export function textGroupOf({ source }: LayerStackRow): string | undefined {
  return source.path.startsWith('/metadata/studioGroups/') ? source.ref : undefined;
}

/** The order that a move of the row rewrites. */
export type ReorderRule =
  | { readonly kind: 'fixed'; readonly reason: string }
  | { readonly kind: 'passOrder'; readonly phase: 'pre3D' | 'post3D' }
  | { readonly kind: 'renderOrder'; readonly parentId: string }
  | { readonly kind: 'zOrder' | 'textOrder' | 'mediaOrder' };

export interface LayerIssue {
  readonly level: 'error' | 'warning';
  readonly message: string;
}

export const noIssues: readonly LayerIssue[] = [];

export function error(message: string): LayerIssue {
  return { level: 'error', message };
}

export function warning(message: string): LayerIssue {
  return { level: 'warning', message };
}

export function fixed(reason: string): ReorderRule {
  return { kind: 'fixed', reason };
}
