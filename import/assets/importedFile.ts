import type { FilterManifest } from '../../document/filterManifest';
import type { AssetMetadata, ProjectAsset } from '../../document/projectRecord';

export interface GivenFile {
  readonly fileName: string;
  readonly data: Uint8Array;
  /** What the project is to note about where a model came from. */
  readonly origin?: AssetMetadata;
}

export interface PickedFile extends GivenFile {
  readonly filePath?: string;
}

/** A file that is part of the project now. */
export interface ImportedAsset {
  readonly asset: ProjectAsset;
  readonly manifest: FilterManifest;
  /**
   * What layers, passes and tracks call the file: the key of its entry in the manifest. Never work it
   * out from the name, which another file may have taken.
   */
  readonly key: string;
  /** It took the place of an earlier version. */
  readonly hasReplaced: boolean;
  /** The change in a model's `scale` with which a version in another unit looks as large. */
  readonly resizedBy?: number;
}

/** A file that is ready to join the project. Until it does, nothing has changed. */
export interface PreparedImport {
  readonly asset: ProjectAsset;
  /** A clip's own sound. */
  readonly sound?: ProjectAsset;
  /** Says what the author should know once the file is in. */
  readonly report?: () => void;
}

export function newAssetId(): string {
  return `asset_${Date.now()}_${Math.random().toString(36).slice(2, 11)}`;
}

/** Why a file doesn't come in, as its notice says it. */
export class ImportRefusal extends Error {
  constructor(
    readonly title: string,
    reason: string,
  ) {
    super(reason);
  }
}
