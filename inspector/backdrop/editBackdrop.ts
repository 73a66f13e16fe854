/*
 * Holds the shape of the data that the backdrop sections share, and the one route by which they
 * change the backdrop config. An edit reads the project from the store, works out a patch, merges
 * it into the manifest's config and hands the result to the store's action.
 */
import { asObject } from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import {
  type BackgroundSegmentationConfig,
  mergeSegmentationConfig,
} from '../../document/manifest/backdrop';
import type { PackageReportRow } from '../../document/packageSize/reportRows';
import { useProjectStore } from '../../document/store/projectStore';
import type { InspectorContext } from '../inspectorContext';
import type { BackdropMode } from './backdropSettings';

/** What the editor's sections read of the backdrop. */
export interface Backdrop {
  readonly ctx: InspectorContext;
  readonly config: BackgroundSegmentationConfig;
  readonly mode: BackdropMode;
  readonly images: readonly string[];
  readonly clips: readonly string[];
  /**
   * Resolved asset keys, which can differ from the raw names in the config; undefined when none
   * was resolved.
   */
  readonly imageKey?: string;
  readonly clipKey?: string;
  readonly sizeRow?: PackageReportRow;
}

/** The store's own action keeps flags and pass in step; it starts from the backdrop as it is now. */
export function changeBackdrop(
  patch:
    | Partial<BackgroundSegmentationConfig>
    | ((now: BackgroundSegmentationConfig) => Partial<BackgroundSegmentationConfig>),
): void {
  const { project, setBackgroundSegmentationConfig } = useProjectStore.getState();
  if (!project) return;
  const { manifest } = project;
  // The function form sees the config as it is at the moment of the edit, not as it was when the
  // control rendered. Patches that build on other settings need it.
  const changes = typeof patch === 'function' ? patch(readBackdrop(manifest)) : patch;
  setBackgroundSegmentationConfig(mergeSegmentationConfig(manifest, changes));
}

export function readBackdrop({ metadata }: FilterManifest): BackgroundSegmentationConfig {
  return asObject(metadata?.backgroundSegmentation);
}
