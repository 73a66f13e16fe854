/*
 * Wraps the shared slider in a labelled field and shows its value as text beside it.
 */
import { Field } from '../../../ui/controls/Field';
import { Slider, type SliderProps } from '../../../ui/controls/Slider';
import styles from './BeautyPanel.module.css';
import { formatSignedValue } from './formatSignedValue';

interface BeautySliderProps extends Pick<SliderProps, 'value' | 'onChange' | 'disabled'> {
  readonly label: string;
  readonly hint?: string;
  /** The slider runs as far to either side of zero; without it, from 0 to 1. */
  readonly maxAbs?: number;
}

const formatLevel = (value: number) => value.toFixed(2);

export function BeautySlider({
  label,
  hint,
  maxAbs,
  value,
  onChange,
  disabled,
}: BeautySliderProps) {
  // The presence of maxAbs alone decides the mode: 0.3 gives a range from -0.3 to 0.3 centred on
  // zero. The visible number is hidden from assistive technology because the slider is given the
  // same formatter.
  const isSigned = maxAbs !== undefined;
  const format = isSigned ? formatSignedValue : formatLevel;
  return (
    <Field label={label} hint={hint}>
      <Slider
        value={value}
        onChange={onChange}
        disabled={disabled}
        min={isSigned ? -maxAbs : 0}
        max={maxAbs ?? 1}
        zeroCentred={isSigned}
        format={format}
        className={styles.slider}
      />
      <span aria-hidden className={styles.value}>
        {format(value)}
      </span>
    </Field>
  );
}
