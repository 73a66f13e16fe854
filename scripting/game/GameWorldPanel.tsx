/*
 * Sets whether a model is part of the game world and, if so, how it stands to the head. Both
 * values come in as props and go out through store actions, so the panel keeps no state of its
 * own. The relation is derived from the stored anchor by headRelationOf, and it decides which
 * settings appear. Those settings report just the fields they touch, and one function merges them
 * with the stored anchor before the write.
 */
import { asList, asObject, finiteOr, type JsonObject } from '../../base/json';
import { useProjectStore } from '../../document/store/projectStore';
import { Checkbox } from '../../ui/controls/Checkbox';
import { CollapsibleSection } from '../../ui/controls/CollapsibleSection';
import { ControlSlider } from '../../ui/controls/ControlSlider';
import { RadioCard } from '../../ui/modal/RadioCard';
import { InfoNote } from '../triggers/views/Notes';
import styles from './GamePanels.module.css';
import { anchorFor, type HeadRelation, headRelationOf } from './headRelation';

interface GameWorldPanelProps {
  readonly assetId: string;
  readonly assetName: string;
  /**
   * Loosely typed as stored, and absent while the model has no anchor; the settings below then
   * read from an empty object.
   */
  readonly headAnchor?: JsonObject;
  readonly gameWorld: boolean;
}

/**
 * The cards appear in this order, and each relation may occur once, as it is also the React key.
 */
const relations: readonly {
  readonly relation: HeadRelation;
  readonly label: string;
  readonly explanation: string;
}[] = [
  {
    relation: 'independent',
    label: 'Independent',
    explanation: 'The game positions it. Physics, scripted motion, or a fixed spot.',
  },
  {
    relation: 'drive',
    label: 'Driven by the head',
    explanation: 'The SDK keeps it on the head every frame, like glasses or a hat.',
  },
  {
    relation: 'reference',
    label: 'Head reference point',
    explanation:
      'The SDK never moves it — it just reports where the head is, so the script can spawn it there.',
  },
];

/** Whether the game simulates a model, and how the model stands to the head. */
export function GameWorldPanel(props: GameWorldPanelProps) {
  const { assetId, assetName, headAnchor, gameWorld } = props;
  // Takes just the actions from the store, without subscribing; the data arrives through the
  // props.
  const { setAssetGameWorld, setAssetHeadAnchor } = useProjectStore.getState();
  const relation = headRelationOf(headAnchor);
  // The order of the spreads matters: defaults first, then the stored anchor, then the change.
  // With { mode: 'drive', rotationGain: [1, 1, 1] } stored, changing followRotation to false keeps
  // both fields and adds enabled: true. Defaults after the stored anchor would overwrite its
  // values.
  const change = (fields: JsonObject) =>
    setAssetHeadAnchor(assetId, {
      enabled: true,
      mode: relation === 'reference' ? 'reference' : 'drive',
      ...headAnchor,
      ...fields,
    });

  // The questions about the head appear just while the model is in the game world. Choosing
  // another card builds a new anchor with anchorFor, which also gets the old one; choosing the
  // selected card writes nothing, so it causes no needless edit. An independent model has no
  // further settings.
  return (
    <CollapsibleSection title="Game World">
      <div className={styles.settings}>
        <Checkbox
          label="Render in the game world"
          checked={gameWorld}
          onChange={(isInWorld) => setAssetGameWorld(assetId, isInWorld)}
        />
        {gameWorld ? (
          <>
            <p className={styles.question}>
              How does <b>{assetName}</b> relate to the head?
            </p>
            <div role="radiogroup" aria-label="Relation to the head" className={styles.choices}>
              {relations.map((one) => (
                <RadioCard
                  key={one.relation}
                  name="head-relation"
                  selected={one.relation === relation}
                  title={one.label}
                  body={one.explanation}
                  onSelect={() =>
                    one.relation !== relation &&
                    setAssetHeadAnchor(assetId, anchorFor(one.relation, headAnchor))
                  }
                />
              ))}
            </div>
            {relation === 'drive' && (
              <DriveSettings anchor={asObject(headAnchor)} change={change} />
            )}
            {relation === 'reference' && (
              <ReferenceSettings anchor={asObject(headAnchor)} change={change} />
            )}
          </>
        ) : (
          <p className={styles.note}>
            Attached to the face by the standard model renderer. Turn this on for props the game
            simulates.
          </p>
        )}
      </div>
    </CollapsibleSection>
  );
}

interface AnchorSettingsProps {
  readonly anchor: JsonObject;
  /**
   * Takes the changed fields alone; the panel fills in the rest of the anchor.
   */
  readonly change: (fields: JsonObject) => void;
}

/**
 * The position in this list is the index into the stored rotationGain: 0 for pitch, 1 for yaw, 2
 * for roll. Reordering it would put the labels on the wrong numbers.
 */
export const HEAD_ROTATION_AXES = [
  { label: 'Pitch', motion: 'nodding' },
  { label: 'Yaw', motion: 'turning' },
  { label: 'Roll', motion: 'tilting' },
] as const;

function DriveSettings({ anchor, change }: AnchorSettingsProps) {
  // A missing field counts as on; just an explicit false hides the sliders. Switching it off
  // changes followRotation alone and leaves the stored gains as they are, so they are back when it
  // is switched on again.
  const turns = anchor.followRotation !== false;
  return (
    <>
      <InfoNote>
        <span>
          Position it with the <b>Transform</b> section below, in centimetres relative to the head —
          the same fields a pair of glasses uses.
        </span>
      </InfoNote>
      <Checkbox
        label="Turn with the head"
        checked={turns}
        onChange={(followRotation) => change({ followRotation })}
      />
      {turns && (
        <>
          <AxisSliders
            labels={HEAD_ROTATION_AXES.map(({ label, motion }) => `${label} (${motion})`)}
            values={readAxes(anchor.rotationGain, 1)}
            range={{ min: -2, max: 2, step: 0.05 }}
            onChange={(rotationGain) => change({ rotationGain })}
          />
          <p className={styles.note}>
            A multiplier, not an angle: 0 pins that axis, 1 matches the head, negative mirrors it.
            The model's own rotation stays in Transform below.
          </p>
        </>
      )}
    </>
  );
}

/**
 * In the order of the numbers in the stored point, as the labels and values are matched by index.
 */
export const REFERENCE_POINT_AXES = ['X (left/right)', 'Y (up/down)', 'Z (toward camera)'] as const;

/**
 * A missing coordinate reads as 0, whereas a missing gain above reads as 1, which matches the
 * head.
 */
function ReferenceSettings({ anchor, change }: AnchorSettingsProps) {
  return (
    <>
      <h4 className={styles.question}>Reference point, relative to the head</h4>
      <AxisSliders
        labels={REFERENCE_POINT_AXES}
        values={readAxes(anchor.point, 0)}
        range={{ min: -40, max: 40, step: 0.5, unit: ' cm' }}
        onChange={(point) => change({ point })}
      />
      <p className={styles.note}>
        Centimetres from the head — the canonical face is 15.5 cm wide, so 20 cm up is about a head
        above you. The model is <b>not</b> moved by this; the script reads the point with{' '}
        <code>kelvra.model.getWorldTransform()</code> and decides what to do with it.
      </p>
    </>
  );
}

/**
 * Returns three numbers whatever is stored, which AxisSliders relies on. A stored [0.5] with the
 * fallback 1 gives [0.5, 1, 1]; entries past the third are ignored.
 */
function readAxes(stored: unknown, fallback: number): number[] {
  return [0, 1, 2].map((axis) => finiteOr(asList(stored)[axis], fallback));
}

interface AxisSlidersProps {
  /**
   * Runs parallel to the values and must not repeat a label, because the label is also the React
   * key.
   */
  readonly labels: readonly string[];
  /**
   * Needs a number for each label, since the sliders take them without a check.
   */
  readonly values: readonly number[];
  readonly range: {
    readonly min: number;
    readonly max: number;
    readonly step: number;
    readonly unit?: string;
  };
  /**
   * Receives the full list, with the untouched axes included, so that it can be stored as it is.
   */
  readonly onChange: (values: readonly number[]) => void;
}

/**
 * Each slider changes one axis in a copy: from [1, 1, 1], moving the second to 0.5 reports [1,
 * 0.5, 1]. An unchanged value is not reported, so it leads to no write.
 */
function AxisSliders({ labels, values, range, onChange }: AxisSlidersProps) {
  return labels.map((label, axis) => (
    <ControlSlider
      key={label}
      label={label}
      value={values[axis]!}
      {...range}
      onChange={(value) => value !== values[axis] && onChange(values.with(axis, value))}
    />
  ));
}
