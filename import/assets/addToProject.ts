import { withoutExtension } from '../../base/paths';
import type { FilterManifest } from '../../document/filterManifest';
import { addManifestAssetEntry, chooseAssetKey } from '../../document/manifest/assetEntries';
import { setAudioTrackPlayback } from '../../document/manifest/audio';
import { setModelSpringBones } from '../../document/manifest/modelEntries';
import { mergeAtPointer } from '../../document/manifest/pointer';
import type { ProjectAsset } from '../../document/projectRecord';
import { useProjectStore } from '../../document/store/projectStore';
import type { DetectedSpringChain } from '../../gltf/springChains';
import { springChainFromDetected } from '../../scene/models/springTuning';
import type { ImportedAsset, PreparedImport } from './importedFile';

/** Adds the file to the open project, in one go: a single undo takes it back. */
export function addToProject({ asset, sound, report }: PreparedImport): ImportedAsset {
  if (sound) {
    addFile(sound, (manifest, { key }) => withTrack(manifest, { asset: key, loop: true }));
  }
  const imported = addFile(asset, asset.type === 'model' ? declareModel : undefined);
  report?.();
  return imported;
}

/** The manifest with the sound playing from the start. */
export function withTrack(
  manifest: FilterManifest,
  track: { readonly asset: string; readonly loop?: boolean },
): FilterManifest {
  const playback = setAudioTrackPlayback(manifest, { ...track, enabled: true });
  return playback.ok ? playback.manifest : manifest;
}

function addFile(
  file: ProjectAsset,
  declare: (manifest: FilterManifest, added: Omit<ImportedAsset, 'manifest'>) => FilterManifest = (
    manifest,
  ) => manifest,
): ImportedAsset {
  const key = chooseAssetKey(openManifest(), file);
  const asset = key === withoutExtension(file.name) ? file : { ...file, manifestKey: key };
  const { addAsset, updateManifest } = useProjectStore.getState();
  addAsset(asset);
  const manifest = declare(addManifestAssetEntry(openManifest(), asset, key), { asset, key });
  updateManifest(manifest);
  return { asset, manifest, key };
}

/** Waiting importers have looked already, so none is open only through a fault of theirs. */
function openManifest(): FilterManifest {
  const { project } = useProjectStore.getState();
  if (!project) throw new Error('No filter is open.');
  return project.manifest;
}

function declareModel(
  manifest: FilterManifest,
  { asset }: { readonly asset: ProjectAsset },
): FilterManifest {
  const chains = (asset.springChainsDetected ?? []) as readonly DetectedSpringChain[];
  const sprung =
    chains.length > 0
      ? setModelSpringBones(manifest, asset, {
          enabled: false,
          chains: chains.map(springChainFromDetected),
        })
      : manifest;
  return sprung.metadata?.requires3DRenderer
    ? sprung
    : mergeAtPointer(sprung, '/metadata', { requires3DRenderer: true });
}
