import { ownMember } from '../../base/json';
import { withoutExtension } from '../../base/paths';
import type { FilterManifest } from '../../document/filterManifest';
import { addManifestAssetEntry, chooseAssetKey } from '../../document/manifest/assetEntries';
import { setAudioTrackPlayback } from '../../document/manifest/audio';
import { normaliseLutAsset } from '../../document/manifest/lutPasses';
import { findModelEntry, setModelSpringBones } from '../../document/manifest/modelEntries';
import { mergeAtPointer } from '../../document/manifest/pointer';
import { findAssetEntryKey, projectPath } from '../../document/manifest/projectFiles';
import type { ProjectAsset, ProjectRecord } from '../../document/projectRecord';
import { useProjectStore } from '../../document/store/projectStore';
import type { DetectedSpringChain } from '../../gltf/springChains';
import { springChainFromDetected } from '../../scene/models/springTuning';
import type { ImportedAsset, PreparedImport } from './importedFile';

/** Adds the file to the open project, in one go: a single undo takes it back. */
export function addToProject({ asset, sound, report }: PreparedImport): ImportedAsset {
  const { project, updateContents } = useProjectStore.getState();
  // Waiting importers have looked already, so none is open only through a fault of theirs.
  if (!project) throw new Error('No filter is open.');
  const before = sound ? withSound(project, sound) : project;
  const added = withFile(before, asset);
  const manifest =
    asset.type === 'model' ? declareModel(added.manifest, added.asset) : added.manifest;
  updateContents({ assets: added.assets, manifest });
  report?.();
  return { asset: added.asset, manifest, key: added.key };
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

function withSound(project: Contents, sound: ProjectAsset): Contents {
  const { assets, manifest, key } = withFile(project, sound);
  return { assets, manifest: withTrack(manifest, { asset: key, loop: true }) };
}

function withFile({ manifest, assets }: Contents, file: ProjectAsset) {
  const key = chooseAssetKey(manifest, file);
  const declared = addManifestAssetEntry(manifest, file, key);
  const entries = declared.assets;
  // Shaders and scripts have no entry. With a key they would lay claim to a later file's.
  const isNamedAfterKey = key === withoutExtension(file.name) || !ownMember(entries, key);
  const added = normaliseLutAsset(isNamedAfterKey ? file : { ...file, manifestKey: key });
  // Nothing ships or uses the earlier version of a file that comes in again.
  const isReplaced = (other: ProjectAsset) =>
    projectPath(other) === projectPath(added) &&
    findAssetEntryKey(entries, other) === findAssetEntryKey(entries, added);
  // Artwork on the face mask, and a text being typed, know their file by its id.
  const asset = { ...added, id: assets.find(isReplaced)?.id ?? added.id };
  const kept = assets
    .filter((other) => !isReplaced(other))
    .map((other) => sharingFile(other, asset));
  return { asset, key, manifest: declared, assets: [...kept, asset] };
}

/** Copies of a model ship one file, so that a new version of it is theirs, too. */
function sharingFile(other: ProjectAsset, file: ProjectAsset): ProjectAsset {
  if (projectPath(other) !== projectPath(file)) return other;
  const { data, metadata, rigBones, springChainsDetected } = file;
  return { ...other, data, metadata, rigBones, springChainsDetected };
}

function declareModel(manifest: FilterManifest, asset: ProjectAsset): FilterManifest {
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
