/*
 * Pairs a slider with a written readout, using the same `format` for both so they can't disagree.
 * When `name` is given it replaces the visible label as the accessible name; the `aria-labelledby`
 * is cleared along with it because that attribute would take precedence over `aria-label`.
 */
import { Field } from '../../../ui/controls/Field';
import { Slider, type SliderProps } from '../../../ui/controls/Slider';
import styles from './MaskInspector.module.css';

interface ValueSliderProps
  extends Pick<
    SliderProps,
    'value' | 'onChange' | 'min' | 'max' | 'step' | 'zeroCentred' | 'disabled'
  > {
  readonly label: string;
  /** The accessible name, for where the label needs its surroundings. */
  readonly name?: string;
  readonly format?: (value: number) => string;
}

const twoDecimals = (value: number) => value.toFixed(2);

/** A slider that says its value. */
export function ValueSlider({ label, name, format = twoDecimals, ...slider }: ValueSliderProps) {
  return (
    <Field label={label}>
      <Slider
        {...slider}
        {...(name && { 'aria-label': name, 'aria-labelledby': undefined })}
        format={format}
        className={styles.slider}
      />
      <output className={styles.value}>{format(slider.value)}</output>
    </Field>
  );
}
