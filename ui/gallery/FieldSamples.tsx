/*
 * Shows the form fields in three columns: text inputs, numeric controls, and switches with
 * checkboxes. The text inputs get only a starting text, so nothing here tracks what is typed,
 * whereas the search box, numbers and toggles are driven by a value and setter from Live. Controls
 * under the same Live share that one value, so using one moves its neighbours, the disabled ones
 * included. Where a neighbour needs a different range or the opposite state, it converts the value
 * on the way in and converts it back on the way out.
 */
import { Checkbox } from '../controls/Checkbox';
import { Field } from '../controls/Field';
import { NumberField } from '../controls/NumberField';
import { SearchField } from '../controls/SearchField';
import { Slider } from '../controls/Slider';
import { Switch } from '../controls/Switch';
import { TextInput } from '../controls/TextInput';
import styles from './Gallery.module.css';
import { Live, Samples } from './Samples';

/**
 * Turns a fraction into a percentage text: 0.6 becomes "60 %". Rounding also hides floating-point
 * noise, as 0.07 * 100 is 7.000000000000001 but reads "7 %".
 */
const percent = (value: number) => `${Math.round(value * 100)} %`;

export function FieldSamples() {
  // "Warmth" shows the shared value less 1, so 0.6 appears as -0.4, and its setter adds the 1
  // back: moving it to -0.25 stores 0.75, which "Intensity" then shows as "75 %". The two
  // conversions must stay inverse, or the handle would jump away from where it was put. "Face
  // guide" likewise negates both ways: it starts off because the shared value is true, and
  // switching it on stores false, which turns "Mirror camera" off.
  return (
    <Samples title="Fields">
      <div className={styles.column}>
        <Field label="Name" hint="Authors see this in the library.">
          <TextInput defaultValue="Golden hour" />
        </Field>
        <Field label="Filter id" error="Use lower-case letters, digits and hyphens.">
          <TextInput mono defaultValue="Golden Hour" />
        </Field>
        <Field label="Category">
          <TextInput placeholder="Anything you like" />
        </Field>
        <Field label="Locked">
          <TextInput disabled defaultValue="Can't be edited" />
        </Field>
        <Field label="Stacked label" layout="stacked" hint="Takes the full width.">
          <TextInput placeholder="Type here" />
        </Field>
        <Live initial="">
          {(value, set) => (
            <div style={{ display: 'flex' }}>
              <SearchField label="Search layers" value={value} onChange={set} keyHint="⌘F" />
            </div>
          )}
        </Live>
      </div>
      <div className={styles.column}>
        <Live initial={1.25}>
          {(value, set) => (
            <>
              <Field label="Scale">
                <NumberField value={value} onChange={set} min={0} max={10} suffix="×" />
              </Field>
              <Field label="Offset" error="Too far out.">
                <NumberField value={value} onChange={set} prefix="X" suffix="cm" />
              </Field>
              <Field label="Disabled">
                <NumberField value={value} onChange={set} disabled />
              </Field>
            </>
          )}
        </Live>
        <Live initial={0.6}>
          {(value, set) => (
            <>
              <Field label="Intensity">
                <Slider value={value} onChange={set} format={percent} />
              </Field>
              <Field label="Warmth">
                <Slider value={value - 1} onChange={(v) => set(v + 1)} min={-1} zeroCentred />
              </Field>
              <Field label="Disabled">
                <Slider value={value} onChange={set} disabled />
              </Field>
            </>
          )}
        </Live>
      </div>
      <div className={styles.column}>
        <Live initial={true}>
          {(on, set) => (
            <>
              <Field label="Mirror camera">
                <Switch checked={on} onChange={set} />
              </Field>
              <Field label="Face guide">
                <Switch checked={!on} onChange={(next) => set(!next)} />
              </Field>
              <Field label="Disabled">
                <Switch checked={on} onChange={set} disabled />
              </Field>
              <Checkbox checked={on} onChange={set} label="Include a preview video" />
              <Checkbox checked={!on} onChange={(next) => set(!next)} label="Include a poster" />
              <Checkbox checked disabled onChange={set} label="Package, always included" />
            </>
          )}
        </Live>
      </div>
    </Samples>
  );
}
