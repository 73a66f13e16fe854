/*
 * Lets the user pick the package type that the project's manifest declares. The value shown is
 * read from the project store and normalised on the way, and a new pick goes straight back through
 * the store, so the component keeps no state of its own.
 */
import { normalisePackageType } from '../../../document/package/packageType';
import { useProjectStore } from '../../../document/store/projectStore';
import { Select } from '../../../ui/controls/Select';
import styles from './section.module.css';

const types = [
  { value: 'effect', label: 'Effect — 3D / face / background (default)' },
  { value: 'filter', label: 'Filter — full-frame color / shader' },
  { value: 'beauty_effect', label: 'Beauty Effect — UV makeup' },
  { value: 'background', label: 'Background — segmentation package' },
  { value: 'game', label: 'Game — Lua / Box2D' },
];

export function FilterType() {
  const written = useProjectStore(({ project }) => project?.manifest.type) || 'effect';
  // A written type that the normaliser gives nothing for is passed on as it stands, not replaced
  // by the default.
  const type = normalisePackageType(written) ?? written;
  return (
    <div className={styles.stack}>
      <Select
        aria-label="Filter type"
        className={styles.wide}
        value={type}
        options={types}
        onChange={(chosen) => {
          // Picking what is already shown writes nothing, so the manifest keeps its own spelling.
          if (chosen !== type) useProjectStore.getState().setManifestType(chosen);
        }}
      />
      <p className={styles.note}>
        Sets manifest <code>type</code>. "Effect" is fully supported here; "Filter", "Beauty
        Effect", and "Game" need matching content authoring.
      </p>
    </div>
  );
}
