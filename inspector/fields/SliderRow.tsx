import { clampFinite } from '../../base/json';
import type { SliderProps } from '../../ui/controls/Slider';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorSlider } from './InspectorSlider';
import styles from './SliderRow.module.css';

interface SliderRowProps
  extends Pick<SliderProps, 'value' | 'onChange' | 'step' | 'disabled' | 'format' | 'zeroCentred'> {
  readonly label: string;
  readonly name?: string;
  readonly hint?: string;
  readonly min?: number;
  readonly max: number;
  /** Tells a stored value outside the range as it is. */
  readonly exact?: boolean;
}

const twoDecimals = (value: number) => value.toFixed(2);

/** A slider between its label and its value; one stored outside the range shows at the nearer end. */
export function SliderRow(props: SliderRowProps) {
  const { label, name, hint, min = 0, max, exact, format = twoDecimals, ...slider } = props;
  const value = exact ? slider.value : clampFinite(slider.value, min, max);
  return (
    <FieldRow label={label} name={name} hint={hint}>
      <InspectorSlider {...slider} min={min} max={max} value={value} format={format} />
      <span aria-hidden className={styles.value}>
        {format(value)}
      </span>
    </FieldRow>
  );
}
