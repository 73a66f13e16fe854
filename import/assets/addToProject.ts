import { ownMember } from '../../base/json';
import { withoutExtension } from '../../base/paths';
import type { FilterManifest } from '../../document/filterManifest';
import { addManifestAssetEntry, chooseAssetKey } from '../../document/manifest/assetEntries';
import { uniqueAssetKey } from '../../document/manifest/assetKeys';
import { setAudioTrackPlayback } from '../../document/manifest/audio';
import { normaliseLutAsset, resizeGradesOf } from '../../document/manifest/lutPasses';
import { findModelEntry, setModelSpringBones } from '../../document/manifest/modelEntries';
import { mergeAtPointer } from '../../document/manifest/pointer';
import { projectPath } from '../../document/manifest/projectFiles';
import { resizeModels } from '../../document/manifest/resizeModels';
import { keepSpringsOfBones } from '../../document/manifest/springBones';
import { isInMetres, unitChange } from '../../document/manifest/startScale';
import { textFilesOf } from '../../document/parameters/textFiles';
import type { ProjectAsset, ProjectRecord } from '../../document/projectRecord';
import { findGameScript } from '../../document/rules/gameScript';
import { useProjectStore } from '../../document/store/projectStore';
import type { DetectedSpringChain } from '../../gltf/springChains';
import { springChainFromDetected } from '../../scene/models/springTuning';
import { toast } from '../../ui/notices/toast';
import type { ImportedAsset, PreparedImport } from './importedFile';
import { besideOthers, findEarlierVersion, type SameName } from './sameName';

/** Adds the file to the open project, in one go: a single undo takes it back. */
export function addToProject(
  { asset, sound, report }: PreparedImport,
  sameName: SameName = 'keep-both',
): ImportedAsset {
  const { project, updateContents } = useProjectStore.getState();
  // Waiting importers have looked already, so none is open only through a fault of theirs.
  if (!project) throw new Error('No filter is open.');
  const before = sound ? withSound(project, sound) : project;
  const file = normaliseLutAsset(asset);
  const earlier = sameName === 'replace' ? findEarlierVersion(file.name, before.assets) : undefined;
  const added = earlier ? withNewVersion(before, earlier, file) : withNewFile(before, file);
  const manifest =
    asset.type === 'model' ? declareModel(added.manifest, added.asset) : added.manifest;
  updateContents({ assets: added.assets, manifest });
  const isNew = ownMember(before.manifest.assets, added.key) === undefined;
  if (isNew && !file.metadata.convertedFrom && isInMetres(file)) {
    const outcome = 'It would be tiny on a face, so its size starts at 100.';
    toast.info(`${file.name} is measured in metres`, outcome);
  }
  report?.();
  const { asset: imported, key, resizedBy } = added;
  return {
    asset: imported,
    manifest,
    key,
    hasReplaced: earlier !== undefined,
    ...(!isNew && { resizedBy }),
  };
}

/** The manifest with the sound playing from the start. */
export function withTrack(
  manifest: FilterManifest,
  track: { readonly asset: string; readonly loop?: boolean },
): FilterManifest {
  const playback = setAudioTrackPlayback(manifest, { ...track, enabled: true });
  return playback.ok ? playback.manifest : manifest;
}

type Contents = Pick<ProjectRecord, 'manifest' | 'assets'>;

interface WithFile extends Contents {
  readonly asset: ProjectAsset;
  readonly key: string;
  readonly resizedBy?: number;
}

function withSound(project: Contents, sound: ProjectAsset): Contents {
  const { assets, manifest, key } = withNewFile(project, sound);
  return { assets, manifest: withTrack(manifest, { asset: key, loop: true }) };
}

/** The contents with the file beside all others; one that is there already serves again. */
function withNewFile(contents: Contents, incoming: ProjectAsset): WithFile {
  const { manifest, assets } = contents;
  const { file, twin } = besideOthers(incoming, assets);
  if (twin && file.type !== 'model') return withNewVersion(contents, twin, file);
  // Each entry of a model is an object of its own, though several may show one file.
  const key = twin
    ? uniqueAssetKey(manifest.assets, withoutExtension(file.name))
    : chooseAssetKey(manifest, file);
  const declared = declare(contents, file, key);
  const asset = withKey(file, key, declared);
  return { asset, key, manifest: declared, assets: [...assets, asset] };
}

/** Shaders and scripts have no entry. With a key they would lay claim to a later file's. */
const withKey = (file: ProjectAsset, key: string, { assets }: FilterManifest): ProjectAsset =>
  ownMember(assets, key) === undefined ? file : { ...file, manifestKey: key };

/** The contents with the file in the place of its earlier version, for all that uses that one. */
function withNewVersion(
  contents: Contents,
  earlier: ProjectAsset,
  { data, metadata, rigBones, springChainsDetected }: ProjectAsset,
): WithFile {
  const resizedBy = unitChange(earlier, { ...earlier, data });
  const resized = resizeModels(contents, earlier, resizedBy);
  // Of a model that came with the program, the new version is the author's own work on it.
  const known = earlier.metadata.startScale;
  const origin = known ? { startScale: known * resizedBy } : undefined;
  // Copies of a model ship one file, so that a new version of it is theirs, too.
  const assets = resized.assets.map((other) =>
    projectPath(other) === projectPath(earlier)
      ? { ...other, data, metadata: { ...metadata, ...origin }, rigBones, springChainsDetected }
      : other,
  );
  const asset = assets[contents.assets.indexOf(earlier)]!;
  const key = chooseAssetKey(contents.manifest, asset);
  const sprung = assets
    .filter((other) => other.type === 'model' && projectPath(other) === projectPath(asset))
    .reduce(keepSpringsOfBones, declare(resized, asset, key));
  const manifest = resizeGradesOf(sprung, assets, asset);
  const keyed = withKey(asset, key, manifest);
  return {
    asset: keyed,
    key,
    manifest,
    assets: assets.with(assets.indexOf(asset), keyed),
    resizedBy,
  };
}

/** The script that a game runs stays the one while its file is there. */
function declare({ manifest, assets }: Contents, file: ProjectAsset, key: string): FilterManifest {
  const runsAnother =
    file.type === 'script' && findGameScript(manifest, textFilesOf(assets, 'script'));
  return runsAnother ? manifest : addManifestAssetEntry(manifest, file, key);
}

/** What an entry of a model brings along. */
export function declareModel(manifest: FilterManifest, asset: ProjectAsset): FilterManifest {
  const chains = (asset.springChainsDetected ?? []) as readonly DetectedSpringChain[];
  // A new version of a model keeps what its author has tuned.
  const isTuned = findModelEntry(manifest, asset)?.entry.springBones !== undefined;
  const sprung =
    chains.length > 0 && !isTuned
      ? setModelSpringBones(manifest, asset, {
          enabled: false,
          chains: chains.map(springChainFromDetected),
        })
      : manifest;
  return sprung.metadata?.requires3DRenderer
    ? sprung
    : mergeAtPointer(sprung, '/metadata', { requires3DRenderer: true });
}
