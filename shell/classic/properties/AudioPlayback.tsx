import { finiteOr, type JsonObject, ownMember } from '../../../base/json';
import { joinPointer, mergeAtPointer } from '../../../document/manifest/pointer';
import { findAssetEntryKey } from '../../../document/manifest/projectFiles';
import type { ProjectAsset } from '../../../document/projectRecord';
import { editManifest } from '../../../document/store/editManifest';
import { useProjectStore } from '../../../document/store/projectStore';
import { Checkbox } from '../../../ui/controls/Checkbox';
import { CollapsibleSection } from '../../../ui/controls/CollapsibleSection';
import { ControlSlider } from '../../../ui/controls/ControlSlider';
import styles from './section.module.css';

/** How the selected sound plays; nothing for one that the filter doesn't declare. */
export function AudioPlayback({ asset }: { readonly asset: ProjectAsset }) {
  const entry = useProjectStore(({ project }) => {
    const key = findAssetEntryKey(project?.manifest.assets, asset);
    return key === undefined ? undefined : ownMember(project?.manifest.assets, key);
  }) as JsonObject | undefined;
  if (!entry) return null;
  const change = (patch: JsonObject) =>
    editManifest((manifest) => {
      const key = findAssetEntryKey(manifest.assets, asset);
      return key === undefined
        ? manifest
        : mergeAtPointer(manifest, joinPointer('/assets', key), patch);
    });
  return (
    <CollapsibleSection title="Audio Playback">
      <div className={styles.stack}>
        <strong>{asset.name}</strong>
        <Checkbox
          label="Autoplay when filter is applied"
          checked={entry.autoplay === true}
          onChange={(autoplay) => change({ autoplay })}
        />
        <Checkbox
          label="Loop"
          checked={entry.loop === true}
          onChange={(loop) => change({ loop })}
        />
        <div className={styles.wide}>
          <ControlSlider
            label="Volume"
            value={finiteOr(entry.volume, 1)}
            min={0}
            max={2}
            step={0.05}
            onChange={(volume) => change({ volume })}
          />
        </div>
        <p className={styles.note}>
          Autoplay works for every package type. Games can also play this asset from Lua.
        </p>
      </div>
    </CollapsibleSection>
  );
}
