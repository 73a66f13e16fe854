/*
 * Shows and edits how the selected sound plays. It finds the sound's row in the layer stack
 * through its key in the manifest, reads the settings from the manifest and writes each change
 * back there. The controls keep no copy, so what they show follows the manifest, whoever edits it.
 */
import type { AudioTrackPatch } from '../../../document/manifest/audio';
import { findAssetEntryKey } from '../../../document/manifest/projectFiles';
import type { ProjectAsset } from '../../../document/projectRecord';
import { currentLayerStack } from '../../../document/stack/currentLayerStack';
import { editManifest } from '../../../document/store/editManifest';
import { useProjectStore } from '../../../document/store/projectStore';
import { readSoundSettings, soundOf, writeSoundSettings } from '../../../inspector/soundSettings';
import { Checkbox } from '../../../ui/controls/Checkbox';
import { CollapsibleSection } from '../../../ui/controls/CollapsibleSection';
import { ControlSlider } from '../../../ui/controls/ControlSlider';
import styles from './section.module.css';

/** How the selected sound plays; nothing for one that the filter doesn't declare. */
export function AudioPlayback({ asset }: { readonly asset: ProjectAsset }) {
  const project = useProjectStore((store) => store.project);
  if (!project) return null;
  const { manifest, assets } = project;
  // The link between the two lookups: the asset gives the key, and the row must be in the `sound`
  // group and refer to that same key.
  const key = findAssetEntryKey(manifest.assets, asset);
  const row = currentLayerStack(manifest, assets).find(
    ({ group, source }) => group === 'sound' && source.ref === key,
  );
  // Also the way out for a selected asset that is not a sound.
  if (!row) return null;
  const sound = soundOf(row);
  const { autoplay, loop, volume } = readSoundSettings(manifest, sound);
  // A patch names just the field that changed. It is applied to `now`, the manifest at the time of
  // the edit, not to the one this render has seen, so an edit made in between is not lost.
  const change = (patch: AudioTrackPatch) =>
    editManifest((now) => writeSoundSettings(now, sound, patch));
  // Volume runs from 0 to 2 in steps of 0.05, so 1 lies in the middle, 20 steps from either end.
  return (
    <CollapsibleSection title="Audio Playback">
      <div className={styles.stack}>
        <strong>{asset.name}</strong>
        <Checkbox
          label="Autoplay when filter is applied"
          checked={autoplay}
          onChange={(starts) => change({ autoplay: starts })}
        />
        <Checkbox label="Loop" checked={loop} onChange={(loops) => change({ loop: loops })} />
        <div className={styles.wide}>
          <ControlSlider
            label="Volume"
            value={volume}
            min={0}
            max={2}
            step={0.05}
            onChange={(level) => change({ volume: level })}
          />
        </div>
        <p className={styles.note}>
          Autoplay works for every package type. Games can also play this asset from Lua.
        </p>
      </div>
    </CollapsibleSection>
  );
}
