import type { ManifestPointer } from '../../document/filterManifest';
import type { ScriptFile } from '../../document/parameters/parameterUse';
import type { ProjectAsset } from '../../document/projectRecord';

export type ReactionKind = 'material' | 'shader' | 'animation' | 'script' | 'tracking';

/** One thing of a filter that reacts to something. */
export interface ReactionEntry {
  /** Unique within one list. */
  readonly id: string;
  readonly kind: ReactionKind;
  /** What causes it. */
  readonly trigger: string;
  /** What it does. */
  readonly effect: string;
  readonly detail?: string;
  readonly owner: ReactionOwner;
  readonly health: ReactionHealth;
  /** The engine does it by itself, and nothing sets it. */
  readonly automatic: boolean;
  /** Advice that doesn't stop it from working. */
  readonly notes: readonly string[];
}

export type ReactionHealth =
  { readonly ok: true } | { readonly ok: false; readonly reason: string };

/** Where a reaction is set. */
export interface ReactionOwner {
  readonly route: 'layer' | 'pass' | 'script' | 'builtIn';
  /** Empty when there is no such place. */
  readonly path: ManifestPointer;
  /** Row of the layer stack that holds it. */
  readonly layerRowId?: string;
  /** The asset key, pass id, layer id or id of the script's asset. */
  readonly ref?: string;
  readonly label: string;
  /** Path of a script in the package. */
  readonly file?: string;
  /** Where the script handles it; counts from 1. */
  readonly line?: number;
}

export interface ReactionContext {
  readonly assets: readonly ProjectAsset[];
  /** The project's scripts as text. */
  readonly files: readonly ScriptFile[];
}

export const healthy: ReactionHealth = { ok: true };

/** Healthy without a reason against it. */
export function healthOf(reason: string | undefined): ReactionHealth {
  return reason === undefined ? healthy : { ok: false, reason };
}
