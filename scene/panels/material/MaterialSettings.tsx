/*
 * Switches the effects of one target on or off and edits their basic values. The presence of the
 * rule is itself the switch: without one there is only a checkbox and a note, and with one the
 * settings appear. Each edit returns a whole rule through onChange, and null asks the host to
 * remove it. Values are read from the rule on each render and not kept here.
 */
import type { JsonObject } from '../../../base/json';
import { WarningNote } from '../../../scripting/triggers/views/Notes';
import { Checkbox } from '../../../ui/controls/Checkbox';
import { Field } from '../../../ui/controls/Field';
import { Select } from '../../../ui/controls/Select';
import { defaultMaterialFx, patchRule, readMaterialFx } from '../../materialFx';
import { FloatColorField } from './FloatColorField';
import { FxSlider } from './FxSlider';
import styles from './MaterialFxPanel.module.css';

interface MaterialSettingsProps {
  /**
   * Raw JSON of any shape. Any truthy value counts as a rule, so even an empty object shows the
   * settings.
   */
  readonly rule: unknown;
  /** None takes the rule away. */
  readonly onChange: (rule: JsonObject | null) => void;
}

/**
 * The values are stored in the rule as they stand. Picking one writes only the preset member; the
 * sliders' values aren't filled in from it here.
 */
const presets = [
  { value: 'none', label: 'None — only the values below' },
  { value: 'ghost', label: 'Ghost — low opacity + strong rim' },
  { value: 'hologram', label: 'Hologram — rim + scanline flicker' },
  { value: 'additive', label: 'Additive — additive blend, no depth write' },
];

/**
 * The opacity warning compares against 'opaque' from this list, so renaming that value would
 * silence it.
 */
const alphaModes = [
  { value: 'inherit', label: 'Inherit — whatever the glTF declared' },
  { value: 'opaque', label: 'Opaque' },
  { value: 'mask', label: 'Mask — alpha cutoff' },
  { value: 'blend', label: 'Blend — needed for see-through ghosting' },
];

/**
 * Switching on writes a fresh default rule, and switching off passes null. Off and on again
 * therefore starts from the defaults: the earlier values, the dissolve settings in the same rule
 * included, are not remembered.
 */
export function MaterialSettings({ rule, onChange }: MaterialSettingsProps) {
  return (
    <>
      <Checkbox
        label="Material FX on this target"
        checked={Boolean(rule)}
        onChange={(isOn) => onChange(isOn ? defaultMaterialFx() : null)}
      />
      {rule ? (
        <RuleSettings rule={rule} onChange={onChange} />
      ) : (
        <p className={styles.note}>
          Off — the material renders exactly as the glTF declared it, and no FX block is written to
          the manifest.
        </p>
      )}
    </>
  );
}

/**
 * Mounted only while there is a rule, so patches have something to merge into. Its onChange has
 * the same type as the parent's, though from here it is only ever given a rule and never null.
 */
function RuleSettings({ rule, onChange }: MaterialSettingsProps) {
  // Some of these values steer other controls. Opacity below 1 with alpha mode 'opaque' brings up
  // a warning: 0.99 does, 1 doesn't, and 'inherit' doesn't at any opacity. A rim strength of 0 or
  // less disables the rim power slider, whose stored value is kept.
  const { preset, alphaMode, opacity, rimStrength, rimPower, rimColor } = readMaterialFx(rule);
  // Merges the altered members into the raw rule, not into the parsed values above, so that what
  // is only a read value isn't written along with them.
  const change = (patch: JsonObject) => onChange(patchRule(rule, patch));
  return (
    <>
      <Field layout="stacked" label="Preset">
        <Select
          value={preset}
          options={presets}
          onChange={(chosen) => change({ preset: chosen })}
        />
      </Field>
      <p className={styles.note}>
        A preset sets several values at once. Anything you set explicitly below still wins over it.
      </p>
      <Field layout="stacked" label="Alpha mode">
        <Select
          value={alphaMode}
          options={alphaModes}
          onChange={(chosen) => change({ alphaMode: chosen })}
        />
      </Field>
      <FxSlider
        label="Opacity"
        {...{ min: 0, max: 1, step: 0.01 }}
        value={opacity}
        onChange={(value) => change({ opacity: value })}
      />
      {opacity < 1 && alphaMode === 'opaque' && (
        <WarningNote>
          <p>
            Opacity below 1 with alpha mode <strong>Opaque</strong> — the material will still render
            solid. Set alpha mode to <strong>Blend</strong>.
          </p>
        </WarningNote>
      )}
      <FxSlider
        label="Rim strength"
        {...{ min: 0, max: 3, step: 0.05 }}
        value={rimStrength}
        onChange={(value) => change({ rimStrength: value })}
      />
      <p className={styles.note}>0 disables the rim entirely.</p>
      <FxSlider
        label="Rim power"
        {...{ min: 0.2, max: 8, step: 0.1 }}
        disabled={rimStrength <= 0}
        value={rimPower}
        onChange={(value) => change({ rimPower: value })}
      />
      <FloatColorField
        label="Rim colour"
        value={rimColor}
        onChange={(colour) => change({ rimColor: colour })}
      />
    </>
  );
}
