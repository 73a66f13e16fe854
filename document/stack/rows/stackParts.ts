/*
 * Reads the filter once into `StackParts`, the shared input of the row builders, and holds the
 * small tests they have in common. `readStackParts` sorts the passes and finds the background
 * asset first, because the set of background passes is worked out from both. Layers are split by
 * type, each with its manifest index, so that rows can still point at the right place after
 * filtering and reversing.
 */
import { asList, asObject, type JsonObject, nonEmptyStringOr, stringOr } from '../../../base/json';
import type { FilterManifest } from '../../filterManifest';
import { listAssetEntries } from '../../manifest/assetKeys';
import { backgroundSegmentationPassId } from '../../manifest/backdrop';
import { isGame } from '../../manifest/gameType';
import { hairPassId } from '../../manifest/hair';
import { resolveAssetKey, resolveSequenceKey } from '../../manifest/projectFiles';
import type { ProjectAsset } from '../../projectRecord';
import { passInputSources } from '../passInputSources';
import { type SortedPass, sortPassesByOrder } from '../sortPassesByOrder';

/** What the rows of a stack are made from, read once from the filter. */
export interface StackParts {
  readonly manifest: FilterManifest;
  readonly metadata: JsonObject;
  readonly isGame: boolean;
  /**
   * Entries as key and object pairs, for filtering by type; a lookup by name goes through
   * `manifest.assets` instead.
   */
  readonly assets: readonly [key: string, entry: JsonObject][];
  readonly projectAssets: readonly ProjectAsset[];
  readonly passes: readonly SortedPass[];
  /**
   * Includes disabled passes, so an input that names one is not reported as missing.
   */
  readonly passIds: ReadonlySet<string>;
  /** Passes before 3D that the background row stands for. */
  readonly backgroundPassIds: ReadonlySet<string>;
  readonly backgroundAsset: string | undefined;
  readonly texts: readonly IndexedLayer[];
  readonly media: readonly IndexedLayer[];
  readonly artwork: readonly IndexedLayer[];
  /**
   * Names are kept as found, without a type check; a lookup with a string simply never matches a
   * name of another type.
   */
  readonly parameterNames: ReadonlySet<unknown>;
}

export interface IndexedLayer {
  readonly layer: JsonObject;
  /** Its place in the manifest's `layers`. */
  readonly index: number;
}

export function readStackParts(
  manifest: FilterManifest,
  projectAssets: readonly ProjectAsset[],
): StackParts {
  const metadata = asObject(manifest.metadata);
  const passes = sortPassesByOrder(manifest);
  const backgroundAsset = findBackgroundAsset(manifest, metadata);
  // Without a `backgroundSegmentation` block there is no background row to stand for passes, so
  // the set stays empty and every such pass keeps its own row. Parameter names are gathered from
  // both the metadata and the top level of the manifest.
  return {
    manifest,
    metadata,
    isGame: isGame(manifest),
    assets: listAssetEntries(manifest),
    projectAssets,
    passes,
    passIds: new Set(passes.map(({ pass }) => pass.id)),
    backgroundPassIds: exists(metadata.backgroundSegmentation)
      ? findBackgroundPassIds(passes, backgroundAsset)
      : new Set(),
    backgroundAsset,
    ...splitLayers(manifest),
    parameterNames: new Set(
      [...asList(metadata.parameters), ...asList(manifest.parameters)].map(
        (declaration) => asObject(declaration).name,
      ),
    ),
  };
}

/** Whether the manifest holds a block at all, however it is filled. */
export function exists(block: unknown): boolean {
  // An empty object or `false` still counts as a block; only undefined and null do not.
  return block !== undefined && block !== null;
}

/** True in the mode where the author's own pass colours the hair. */
export function isHairShaded({ metadata }: StackParts): boolean {
  return asObject(metadata.hair).mode === 'shader';
}

export function isHairPass({ pass }: SortedPass): boolean {
  return pass.id === hairPassId;
}

/**
 * The image is tried first, and the sequence only if the image resolves to nothing.
 */
function findBackgroundAsset(manifest: FilterManifest, metadata: JsonObject): string | undefined {
  const { backgroundImage, backgroundSequence } = asObject(metadata.backgroundSegmentation);
  return (
    resolveAssetKey(manifest, stringOr(backgroundImage)) ??
    resolveSequenceKey(manifest, stringOr(backgroundSequence))
  );
}

function findBackgroundPassIds(
  passes: readonly SortedPass[],
  backgroundAsset: string | undefined,
): Set<string> {
  // A pass belongs to the background row if it has the segmentation pass's id or takes the
  // background asset as an input. Passes after 3D are left out, as they have rows of their own.
  const owned = passes.filter(
    ({ pass }) =>
      // Without an id it would stand for every other pass that has none.
      stringOr(pass.id) !== '' &&
      pass.after3D !== true &&
      (pass.id === backgroundSegmentationPassId ||
        (backgroundAsset !== undefined && passInputSources(pass).includes(backgroundAsset))),
  );
  return new Set(owned.map(({ pass }) => pass.id));
}

/**
 * `text` and `media` go to their own lists, and everything else, including entries without a type,
 * falls to `artwork`. The lists in the map are the same arrays that are returned. `index` counts
 * across all layers: in text, media, text the second text has index 2.
 */
function splitLayers(manifest: FilterManifest): Pick<StackParts, 'texts' | 'media' | 'artwork'> {
  const texts: IndexedLayer[] = [];
  const media: IndexedLayer[] = [];
  const artwork: IndexedLayer[] = [];
  const lists = new Map<unknown, IndexedLayer[]>([
    ['text', texts],
    ['media', media],
  ]);
  asList(manifest.layers).forEach((value, index) => {
    const layer = asObject(value);
    (lists.get(layer.type) ?? artwork).push({ layer, index });
  });
  return { texts, media, artwork };
}

/**
 * A layer without a usable id is named after its place, such as `media_4`, so that name changes
 * when the layer moves.
 */
export function layerId({ layer, index }: IndexedLayer, prefix = 'layer_'): string {
  return nonEmptyStringOr(layer.id, `${prefix}${index}`);
}
