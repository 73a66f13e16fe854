import type { FilterManifest } from './filterManifest';

/** A filter package before encryption, or after decryption. */
export interface PackageContents {
  readonly manifest: FilterManifest;
  /** Package path to bytes, in the order they are written. */
  readonly assets: ReadonlyMap<string, Uint8Array>;
  /** Names of project assets left out because they have no bytes. */
  readonly dropped?: readonly string[];
}
