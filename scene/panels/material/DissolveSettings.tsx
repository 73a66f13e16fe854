/*
 * Edits the dissolve part of one material rule. The rule is read into a plain Dissolve on each
 * render, the controls show that, and each change is merged into the rule and handed up whole
 * through onChange. Nothing is kept in local state, so the host must pass the new rule back for a
 * control to move. Which controls appear depends on the values: all but the first checkbox need
 * dissolve to be on, and mode and Static choose among the rest.
 */
import type { JsonObject, Vec3 } from '../../../base/json';
import { WarningNote } from '../../../scripting/triggers/views/Notes';
import { Button } from '../../../ui/controls/Button';
import { Checkbox } from '../../../ui/controls/Checkbox';
import { Field } from '../../../ui/controls/Field';
import { Select } from '../../../ui/controls/Select';
import {
  type Dissolve,
  mostWipeNoise,
  patchDissolve,
  readDissolve,
  setDissolveMode,
  setDissolveStatic,
  wipeNoiseMix,
} from '../../materialFx';
import { FloatColorField } from './FloatColorField';
import { FxSlider } from './FxSlider';
import styles from './MaterialFxPanel.module.css';

interface DissolveSettingsProps {
  readonly rule: unknown;
  /**
   * Gets the complete new rule, not just the altered members.
   */
  readonly onChange: (rule: JsonObject) => void;
}

/**
 * Shared by the sections below: they read the parsed values and send back only the members they
 * alter. The merge into the raw rule happens in one place, in DissolveSettings.
 */
interface PartProps {
  readonly dissolve: Dissolve;
  readonly change: (patch: JsonObject) => void;
}

/**
 * The values are what is stored as the mode. Planar and radial must also be keys of fronts, which
 * is looked up by mode.
 */
const modes = [
  { value: 'noise', label: 'Noise — crumble everywhere (legacy default)' },
  { value: 'planar', label: 'Planar — sweeps along an axis' },
  { value: 'radial', label: 'Radial — grows out from a point' },
];

/**
 * Each member names both the value to read from Dissolve and the key to write in the patch, so it
 * has to be the same in both. The const assertion keeps the names as literal types, which lets
 * dissolve[member] be checked as a number.
 */
const edgeSliders = [
  { member: 'noiseScale', label: 'Noise scale', min: 1, max: 40, step: 0.5 },
  { member: 'edgeWidth', label: 'Edge width', min: 0.002, max: 0.4, step: 0.002 },
  { member: 'glowWidth', label: 'Glow width', min: 0.002, max: 0.5, step: 0.002 },
  { member: 'edgeGain', label: 'Edge gain', min: 0, max: 6, step: 0.05 },
] as const;

/** How a material is eaten away, or comes to be. */
export function DissolveSettings({ rule, onChange }: DissolveSettingsProps) {
  const dissolve = readDissolve(rule);
  const { enabled, isStatic, mode } = dissolve;
  // Builds on the rule of this render. Two calls before the next render would both start from the
  // same rule, and the later would drop what the earlier one changed; members that change together
  // belong in one patch. Static and Mode bypass this and use their own setters, as picking a mode
  // can move the noise mix too.
  const change = (patch: JsonObject) => onChange(patchDissolve(rule, patch));
  const part = { dissolve, change };
  return (
    <>
      <Checkbox label="Dissolve" checked={enabled} onChange={(isOn) => change({ enabled: isOn })} />
      {enabled && (
        <>
          <Checkbox
            label="Static — hold a fixed progress, no trigger"
            checked={isStatic}
            onChange={(isHeld) => onChange(setDissolveStatic(rule, isHeld))}
          />
          <Progress {...part} />
          <Field layout="stacked" label="Mode">
            <Select
              value={mode}
              options={modes}
              onChange={(chosen) => onChange(setDissolveMode(rule, chosen))}
            />
          </Field>
          <p className={styles.note}>
            Picking Planar or Radial while the noise mix is at 1 also drops it to {wipeNoiseMix}: at
            1 the wipe is weighted out, and the mode would seem to do nothing.
          </p>
          <Front {...part} />
          <NoiseMix {...part} />
          {edgeSliders.map(({ member, ...slider }) => (
            <FxSlider
              key={member}
              {...slider}
              value={dissolve[member]}
              onChange={(value) => change({ [member]: value })}
            />
          ))}
          <FloatColorField
            label="Edge colour"
            value={dissolve.edgeColor}
            onChange={(edgeColor) => change({ edgeColor })}
          />
          <Checkbox
            label="Invert — flip which side of the front stays solid"
            checked={dissolve.invert}
            onChange={(invert) => change({ invert })}
          />
          {!isStatic && <StartHidden {...part} />}
        </>
      )}
    </>
  );
}

/**
 * Offers the progress slider only for a static dissolve. Otherwise the trigger drives progress, so
 * a note points there instead of showing a value that wouldn't hold.
 */
function Progress({ dissolve, change }: PartProps) {
  if (!dissolve.isStatic) {
    return (
      <p className={styles.note}>
        Progress is driven by the face binding in the Dissolve Trigger section below.
      </p>
    );
  }
  return (
    <>
      <FxSlider
        label="Progress — 0 dissolved / 1 solid"
        {...{ min: 0, max: 1, step: 0.01 }}
        value={dissolve.progress}
        onChange={(progress) => change({ progress })}
      />
      <p className={styles.note}>
        The object holds this state permanently: 1 is fully solid, 0 fully dissolved, 0.5 half faded
        toward its tips. The Dissolve Trigger section is inert while Static is on.
      </p>
    </>
  );
}

/**
 * What differs between the two modes that have a geometric front. The member is the Dissolve
 * vector to edit, and max is the upper end of its X, Y and Z sliders; the lower end is -1 for
 * both. An axis component thus runs from -1 to 1, while an origin may lie up to 2 along each axis.
 */
const fronts = {
  planar: {
    member: 'axis',
    heading: 'Sweep axis (object space)',
    max: 1,
    note: 'Direction the reveal front travels. [0, 1, 0] sweeps bottom-to-top.',
  },
  radial: {
    member: 'center',
    heading: 'Origin (object space)',
    max: 2,
    note: 'The point that the reveal grows out of, such as the mouth for a "spat out" burst.',
  },
} as const;

/**
 * Draws three sliders for the vector that belongs to the mode. Moving one sends the whole vector
 * with one entry replaced: in radial mode, a centre of [0, 0, 0] with Y moved to 0.5 gives the
 * patch { center: [0, 0.5, 0] }. The with method returns a new array, so the parsed value isn't
 * mutated.
 */
function Front({ dissolve, change }: PartProps) {
  // Noise has no front and no entry in fronts; this return also narrows the mode for the lookup
  // that follows.
  if (dissolve.mode === 'noise') return null;
  const { member, heading, max, note } = fronts[dissolve.mode];
  const vector: Vec3 = dissolve[member];
  return (
    <>
      <h4 className={styles.heading}>{heading}</h4>
      {['X', 'Y', 'Z'].map((label, axis) => (
        <FxSlider
          key={label}
          label={label}
          {...{ min: -1, max, step: 0.01 }}
          value={vector[axis]!}
          onChange={(value) => change({ [member]: vector.with(axis, value) })}
        />
      ))}
      <p className={styles.note}>{note}</p>
    </>
  );
}

/**
 * Shows the mix in every mode but lets it be moved only where there is a wipe to mix with. In
 * planar and radial mode, a mix above mostWipeNoise brings up a warning with a button that resets
 * it to wipeNoiseMix; a mix equal to the limit brings none.
 */
function NoiseMix({ dissolve, change }: PartProps) {
  const { mode, noiseMix } = dissolve;
  const isNoise = mode === 'noise';
  return (
    <>
      <FxSlider
        label="Noise mix — 0 wipe / 1 crumble"
        {...{ min: 0, max: 1, step: 0.01 }}
        disabled={isNoise}
        value={noiseMix}
        onChange={(value) => change({ noiseMix: value })}
      />
      <p className={styles.note}>
        0 is a clean geometric wipe with a straight edge, 1 a full noise crumble.{' '}
        {isNoise
          ? 'Noise mode has no geometric front, so this value is ignored, and the slider is off for that reason.'
          : 'At 1 this mode is identical to Noise.'}
      </p>
      {!isNoise && noiseMix > mostWipeNoise && (
        <WarningNote>
          <p>
            Noise mix is {noiseMix.toFixed(2)} on a <strong>{mode}</strong> dissolve, so the {mode}{' '}
            front is weighted out and this renders <strong>identically to Noise mode</strong> on
            device.
          </p>
          <div className={styles.buttons}>
            <Button onClick={() => change({ noiseMix: wipeNoiseMix })}>
              Set Noise mix to {wipeNoiseMix}
            </Button>
          </div>
        </WarningNote>
      )}
    </>
  );
}

/**
 * Drawn only for a dissolve that isn't static, as it is the trigger that reveals the material. The
 * warning appears when the material starts hidden and isDriven is false, since nothing would then
 * bring it into view.
 */
function StartHidden({ dissolve, change }: PartProps) {
  const { startHidden, isDriven } = dissolve;
  return (
    <>
      <Checkbox
        label="Start hidden — begin dissolved, let the trigger reveal"
        checked={startHidden}
        onChange={(isHidden) => change({ startHidden: isHidden })}
      />
      {startHidden && !isDriven && (
        <WarningNote>
          Start hidden with no trigger binding: nothing will ever reveal this material and it stays
          invisible on device. Set a binding in Dissolve Trigger, or turn Start hidden off.
        </WarningNote>
      )}
    </>
  );
}
