/*
 * Shows the colour field, live and disabled, beside the sliders and the number input. The live
 * colour field keeps its colour in its own Live, while the three numeric controls share one value,
 * so a change in one shows in the others.
 */
import { ColourField } from '../controls/ColourField';
import { ControlSlider } from '../controls/ControlSlider';
import { Field } from '../controls/Field';
import { NumberInput } from '../controls/NumberInput';
import styles from './Gallery.module.css';
import { Live, Samples } from './Samples';

/**
 * Offered to the live field only. The entries are plain constants, so picking a colour doesn't add
 * to them.
 */
const recents = ['#d9b399', '#b5485d', '#3f7fb5', '#6fc492', '#f2d16b', '#8b5fbf', '#222222'];

export function ColourSamples() {
  // The disabled colour field has a fixed value and an onChange that does nothing. The disabled
  // slider instead gets the shared value, starting at 12.3, so it follows "Rotation amplitude"
  // although it can't be moved itself.
  return (
    <Samples title="Colour and older controls">
      <div style={{ width: 300, minHeight: 330 }}>
        <Live initial="#3f7fb5">
          {(value, set) => (
            <Field label="Lens colour">
              <ColourField label="Lens colour" value={value} onChange={set} recents={recents} />
            </Field>
          )}
        </Live>
        <Field label="Disabled">
          <ColourField
            label="Disabled"
            value="#d9b399"
            onChange={() => {}}
            disabled
            note="Turn the layer on to change it."
          />
        </Field>
      </div>
      <div className={styles.list}>
        <Live initial={12.3}>
          {(value, set) => (
            <>
              <ControlSlider label="Rotation amplitude" value={value} onChange={set} unit="°" />
              <ControlSlider label="Disabled" value={value} onChange={set} disabled />
              <NumberInput aria-label="Position" value={value} onChange={set} />
            </>
          )}
        </Live>
      </div>
    </Samples>
  );
}
