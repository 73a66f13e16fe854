/*
 * Edits the state of the viewport store, which decides what the 3D view draws. A table of switches
 * gives the checkboxes, and two of those switches open further controls: the landmark labels
 * reveal the landmark groups, and the gizmo reveals its modes if an asset is selected too. Hiding
 * these controls changes nothing in the store, so earlier choices are there again when they come
 * back.
 */
import type { LandmarkGroup } from '../../../scene/geometry/faceLandmarks';
import { type GizmoMode, useViewportStore } from '../../../scene/viewport/viewportStore';
import { Checkbox } from '../../../ui/controls/Checkbox';
import { SegmentedControl } from '../../../ui/controls/SegmentedControl';
import { useSelectedAsset } from '../selectedAsset';
import styles from './section.module.css';

/**
 * `flag` is the name of a boolean member in the viewport store, used both to read it and to write
 * it. Ticking "Wireframe", for example, sets `{ faceMeshWireframe: true }`. Without `as const` the
 * names would widen to plain strings and `view[flag]` would lose its type check.
 */
const switches = [
  { label: 'Face Mesh', flag: 'showFaceMesh' },
  { label: 'Landmarks', flag: 'showLandmarks' },
  { label: 'Wireframe', flag: 'faceMeshWireframe' },
  { label: 'Transform Gizmo', flag: 'gizmoEnabled' },
  { label: 'Landmark Labels', flag: 'showLandmarkLabels' },
  { label: 'Head Occluder', flag: 'showHeadOccluder' },
  { label: 'Physics Debug', flag: 'showPhysicsDebug' },
] as const;

/**
 * The first of each pair is the key into `landmarkGroupVisibility`, the second is the label. The
 * order here is the order on screen.
 */
const landmarkGroups: readonly (readonly [LandmarkGroup, string])[] = [
  ['FACE_OVAL', 'Face Oval'],
  ['FOREHEAD', 'Forehead'],
  ['LEFT_EYEBROW', 'L Eyebrow'],
  ['RIGHT_EYEBROW', 'R Eyebrow'],
  ['LEFT_EYE', 'L Eye'],
  ['RIGHT_EYE', 'R Eye'],
  ['NOSE', 'Nose'],
  ['LIPS_OUTER', 'Lips Outer'],
  ['LIPS_INNER', 'Lips Inner'],
  ['LEFT_CHEEK', 'L Cheek'],
  ['RIGHT_CHEEK', 'R Cheek'],
];

/**
 * The labels are elements and not plain text so that they can carry a tooltip with the key.
 */
const gizmoModes = [
  { value: 'translate', label: <span title="Move (G)">translate</span> },
  { value: 'rotate', label: <span title="Rotate (R)">rotate</span> },
  { value: 'scale', label: <span title="Scale (S)">scale</span> },
];

/** What the 3D view draws. None of it is part of the filter. */
export function ViewSettings() {
  // Taken without a selector, because almost all that is drawn below depends on one member or
  // another of this store.
  const view = useViewportStore();
  const hasSelection = useSelectedAsset() !== undefined;
  return (
    <div className={styles.stack}>
      {switches.map(({ label, flag }) => (
        <Checkbox
          key={flag}
          label={label}
          checked={view[flag]}
          onChange={(isOn) => useViewportStore.setState({ [flag]: isOn })}
        />
      ))}
      {view.showLandmarkLabels && (
        <>
          <hr className={styles.rule} />
          <h4 className={styles.caption}>Landmark Groups</h4>
          <div className={styles.pair}>
            {landmarkGroups.map(([group, label]) => (
              <Checkbox
                key={group}
                label={label}
                checked={view.landmarkGroupVisibility[group]}
                onChange={(isOn) => view.setLandmarkGroupVisibility(group, isOn)}
              />
            ))}
          </div>
        </>
      )}
      {view.gizmoEnabled && hasSelection && (
        <>
          <hr className={styles.rule} />
          <SegmentedControl
            aria-label="Transform gizmo"
            value={view.gizmoMode}
            items={gizmoModes}
            onChange={(mode) => view.setGizmoMode(mode as GizmoMode)}
          />
        </>
      )}
    </div>
  );
}
