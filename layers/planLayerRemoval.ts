/*
 * Works out what has to leave the manifest and the project's files when a layer row is removed,
 * without carrying the removal out. A row that can't go gives a plan with nothing but the reason.
 * Otherwise the helpers each hand in their share as pointers, candidate files and lines to show,
 * and the plan merges them. Use is judged against two trial manifests: one without the row's own
 * places, for its shader, colour tables and mask texture, and one without all the planned places,
 * for the final choice of files.
 */
import {
  asList,
  asObject,
  isObject,
  type JsonObject,
  ownMember,
  stringOr,
  textsIn,
} from '../base/json';
import { fileStem } from '../base/paths';
import { pluralize } from '../base/pluralize';
import type { ChainPass, FilterManifest, ManifestPointer } from '../document/filterManifest';
import { listAssetEntries } from '../document/manifest/assetKeys';
import { audioPointersFor } from '../document/manifest/audio';
import { passthroughPass } from '../document/manifest/defaultManifest';
import { findMaskTexture, maskTexture } from '../document/manifest/faceMask';
import { layerBlockList, layerBlocks } from '../document/manifest/layerBlocks';
import { deleteAtPointer, getAtPointer, joinPointer } from '../document/manifest/pointer';
import {
  findProjectFile,
  findReferencedFile,
  resolveAssetKey,
} from '../document/manifest/projectFiles';
import { textLayersInGroup } from '../document/manifest/textLayers';
import { isReferenceOnlyKind } from '../document/package/assetKind';
import { namedFiles } from '../document/package/referencedFiles';
import type { ProjectAsset } from '../document/projectRecord';
import { type LayerStackRow, textGroupOf } from '../document/stack/layerStackRow';
import { passInputSources } from '../document/stack/passInputSources';
import { sortPointersForDeletion } from './removalPointers';

export interface LayerRemovalPlan {
  /** Why nothing can be removed. */
  readonly blocked?: string;
  /** In the order of deletion. */
  readonly pointers: readonly ManifestPointer[];
  /**
   * In the order of the project's list, not of deletion. A file that the remaining manifest still
   * names is missing here, even when its entry is among the pointers.
   */
  readonly assetIds: readonly string[];
  /** What goes with the row, a line for each. */
  readonly alsoRemoves: readonly string[];
}

/** What exists only for the removed layer, and has to go with it. */
interface Dependants {
  /**
   * May name places that don't exist in this manifest. The plan drops those before it sorts the
   * rest.
   */
  readonly pointers?: readonly ManifestPointer[];
  /** Files, unless something else still uses them. */
  readonly files?: readonly (ProjectAsset | undefined)[];
  /**
   * Shown to the user as they are, so a helper must not announce a file that will stay.
   */
  readonly lines?: readonly string[];
}

export function planLayerRemoval(
  row: LayerStackRow,
  manifest: FilterManifest,
  assets: readonly ProjectAsset[],
): LayerRemovalPlan {
  const { kind, path, also = [] } = row.source;
  const blocked = whyNotRemovable(row, manifest);
  if (blocked) return { blocked, pointers: [], assetIds: [], alsoRemoves: [] };

  // The layer of all models stands for the whole map, which also holds pictures and sounds.
  const own = path === '/assets' ? also : [path, ...also];
  // The row itself has to be gone before anyone asks what is still used. In the full manifest, its
  // own reference to a shader or a table would count as a use, and nothing would ever go along.
  const rest = deleteAll(manifest, own);
  const parts = [
    // The row would stay if its flags did.
    { pointers: [...own, ...flagsOfRow(row)] },
    modelLayerParts(row, manifest, assets),
    textGroupParts(row, manifest),
    assetParts(row, manifest, assets),
    generatedPassParts(row),
    builtMaskParts(row, rest, assets),
  ];
  // Read from the full manifest, since the row's own place is already missing in the trial one.
  const layer = getAtPointer(manifest, path);
  if (isObject(layer)) {
    parts.push(shaderFileParts(layer, rest, assets));
    if (kind === 'pass') {
      parts.push(...colourTableParts(layer as unknown as ChainPass, manifest, rest, assets));
    }
  }

  // Flags and sound references are optional, so only places that hold a value are kept. Sorting
  // also drops duplicates, for instance when a flag is among the row's own pointers too.
  const pointers = sortPointersForDeletion(
    parts
      .flatMap((part) => part.pointers ?? [])
      .filter((pointer) => getAtPointer(manifest, pointer) !== undefined),
  );
  // Now everything planned is gone, so a file is judged by what will really be left. With two
  // entries for one model file, removing one entry keeps the file, and removing both lets it go.
  const left = deleteAll(manifest, pointers);
  // Candidates are compared with the project's files by identity. An undefined one, from a lookup
  // that found nothing, matches no file.
  const files = new Set(parts.flatMap((part) => part.files ?? []));
  return {
    pointers,
    assetIds: assets
      .filter((asset) => files.has(asset) && !isFileUsed(asset, left, assets))
      .map(({ id }) => id),
    alsoRemoves: parts.flatMap((part) => part.lines ?? []),
  };
}

/**
 * The order of the checks matters: rows without a place in the manifest are answered before the
 * place is looked up.
 */
function whyNotRemovable({ source }: LayerStackRow, manifest: FilterManifest): string | undefined {
  if (source.kind === 'synthetic') {
    return 'The camera is the picture your filter sits on. It is not a layer you added, so there is nothing to remove.';
  }
  if (source.path === '') {
    return 'This row has no manifest construct behind it, so there is nothing to remove.';
  }
  const isOnlyPass = source.kind === 'pass' && manifest.chain?.passes?.length === 1;
  const { id, shader } = asObject(getAtPointer(manifest, source.path));
  // Both the id and the shader must match the default pass. Any other single pass may be removed,
  // and so may the default one as soon as the chain holds a second pass.
  return isOnlyPass && id === passthroughPass.id && shader === passthroughPass.shader
    ? 'The engine needs at least one pass. This one hands the picture on as it is, and can go once there is another.'
    : undefined;
}

/**
 * Takes pointers in any order, since it sorts them itself. Every index refers to the manifest as
 * passed in, not to a half-emptied one.
 */
export function deleteAll(
  manifest: FilterManifest,
  pointers: readonly ManifestPointer[],
): FilterManifest {
  return sortPointersForDeletion(pointers).reduce(deleteAtPointer, manifest);
}

function flagsOfRow({ id }: LayerStackRow): readonly ManifestPointer[] {
  return layerBlockList.find(({ row }) => row === id)?.flags ?? [];
}

function modelLayerParts(
  { source }: LayerStackRow,
  manifest: FilterManifest,
  assets: readonly ProjectAsset[],
): Dependants {
  if (source.kind !== 'block' || source.path !== '/assets') return {};
  // Keeps the entries that the row lists as its own, so pictures and sounds in the same map are
  // left alone. Their pointers are already among the row's own, which is why only files and the
  // flag are added below.
  const keys = listAssetEntries(manifest)
    .map(([key]) => key)
    .filter((key) => source.also?.includes(joinPointer('/assets', key)));
  return {
    pointers: ['/metadata/modelLayer'],
    files: keys.map((key) => findProjectFile(manifest, assets, key)),
    lines: keys.length > 0 ? [`${pluralize(keys.length, 'file')}: ${keys.join(', ')}`] : [],
  };
}

function textGroupParts(row: LayerStackRow, manifest: FilterManifest): Dependants {
  const group = textGroupOf(row);
  if (group === undefined) return {};
  const texts = textLayersInGroup(manifest, group);
  // A text without an id is missing from the names but is still counted and deleted. Two texts, of
  // which one has the id “a”, give “2 text layers: a”.
  const ids = texts.map(({ layer }) => stringOr(layer.id)).filter(Boolean);
  return {
    pointers: texts.map(({ index }) => `/layers/${index}`),
    lines: texts.length > 0 ? [`${pluralize(texts.length, 'text layer')}: ${ids.join(', ')}`] : [],
  };
}

/** A model with its file, or a sound with all that plays it. */
function assetParts(
  { source, group }: LayerStackRow,
  manifest: FilterManifest,
  assets: readonly ProjectAsset[],
): Dependants {
  const key = source.ref;
  // Model rows and sound rows pass. A sound that is played without being an asset row gives up its
  // references only, with no file to look for.
  if (key === undefined || (source.kind !== 'asset' && group !== 'sound')) return {};
  return {
    pointers: audioPointersFor(manifest, key),
    files: source.kind === 'asset' ? [findProjectFile(manifest, assets, key)] : [],
  };
}

function generatedPassParts({ source }: LayerStackRow): Dependants {
  // Only counts them for the message. The passes are in the row's own pointers already and need no
  // second mention for deletion.
  const count = (source.also ?? []).filter((path) => path.startsWith('/chain/passes/')).length;
  return {
    lines: count > 0 ? [pluralize(count, 'generated shader pass', 'generated shader passes')] : [],
  };
}

/** The texture was painted for this layer, unlike artwork that was imported. */
function builtMaskParts(
  { id }: LayerStackRow,
  rest: FilterManifest,
  assets: readonly ProjectAsset[],
): Dependants {
  // Asked of the manifest without the face mask. If another block shows the same texture, both the
  // entry and the file stay.
  if (id !== layerBlocks.faceMask.row || isEntryUsed(rest, maskTexture.key)) return {};
  return {
    pointers: [joinPointer('/assets', maskTexture.key)],
    files: [findMaskTexture({ assets })],
  };
}

/** Passes call their shader's file otherwise than the face mask and the hair do. */
function shaderFileParts(
  { shaderFile, fragmentShaderFile }: JsonObject,
  rest: FilterManifest,
  assets: readonly ProjectAsset[],
): Dependants {
  const reference = stringOr(shaderFile) || stringOr(fragmentShaderFile);
  const file = findReferencedFile(assets, reference, 'shader');
  // Checked here as well as at the end, so that no line promises the removal of a shader that
  // stays. Of two passes with one shader file, the first to go leaves it and the second takes it
  // along.
  if (!file || isFileUsed(file, rest, assets)) return {};
  return { files: [file], lines: [`${fileStem(reference)}.frag`] };
}

function colourTableParts(
  pass: ChainPass,
  manifest: FilterManifest,
  rest: FilterManifest,
  assets: readonly ProjectAsset[],
): Dependants[] {
  // The set keeps a table that feeds two inputs of the pass from being listed twice. Textures and
  // other entries are passed over, and so is a table that another pass, a layer or a block still
  // names.
  return [...new Set(passInputSources(pass, ['asset']))].flatMap((key) => {
    const entry = ownMember(manifest.assets, key);
    if (ownMember(entry, 'type') !== 'lut' || isEntryUsed(rest, key)) return [];
    const name = fileStem(stringOr(ownMember(entry, 'file')) || key);
    return [
      {
        pointers: [joinPointer('/assets', key)],
        files: [findProjectFile(manifest, assets, key)],
        lines: [`${name} (its colour table)`],
      },
    ];
  });
}

/** Whether a pass, a layer or a block still names the file of this entry. */
function isEntryUsed(manifest: FilterManifest, key: string): boolean {
  // Passes are compared by key alone, since their inputs name entries. Layers and blocks may hold
  // a key or a path in any of their texts, so those are resolved to a key first.
  const passes = asList(asObject(manifest.chain).passes).map(asObject) as unknown as ChainPass[];
  if (passes.some((pass) => passInputSources(pass, ['asset', 'sequence']).includes(key))) {
    return true;
  }
  const blocks = layerBlockList.map(({ pointer }) => getAtPointer(manifest, pointer));
  return [manifest.layers, ...blocks]
    .flatMap(textsIn)
    .some((text) => resolveAssetKey(manifest, text) === key);
}

/** Whether what is left of the manifest still names the file, as an entry or by its path. */
function isFileUsed(
  file: ProjectAsset,
  manifest: FilterManifest,
  assets: readonly ProjectAsset[],
): boolean {
  // Only an entry can mean a model or a sound, though a picture's lost key may sound like it. Elsewhere,
  // too, the key of an entry means that one's file.
  const isPath = (reference: string) =>
    isReferenceOnlyKind(file.type) ||
    (file.type !== 'model' &&
      file.type !== 'audio' &&
      ownMember(manifest.assets, reference) === undefined);
  // A file counts as used in two ways: something names it by its path, or an entry leads to it.
  // The second keeps a file while its entry exists, even if nothing shows that entry.
  return (
    namedFiles(manifest).some(
      ({ ref }) => isPath(ref) && findReferencedFile(assets, ref, file.type) === file,
    ) || listAssetEntries(manifest).some(([key]) => findProjectFile(manifest, assets, key) === file)
  );
}
