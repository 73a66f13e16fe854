/*
 * Draws a labelled slider from zero to a maximum in steps of 0.01, leaving the value to its
 * parent.
 */
import { Slider } from '../../../../ui/controls/Slider';
import styles from '../section.module.css';

interface StrengthSliderProps {
  readonly caption: string;
  /** Tells sliders of one caption apart. */
  readonly subject?: string;
  /**
   * Shown with two decimals, so 0.7 reads as 0.70.
   */
  readonly value: number;
  /**
   * The upper end of the range, 1 when left out.
   */
  readonly max?: number;
  readonly onChange: (value: number) => void;
}

/** A slider under its caption and value. */
export const StrengthSlider = (props: StrengthSliderProps) => (
  <div className={styles.wide}>
    <span className={styles.caption}>
      {props.caption} · {props.value.toFixed(2)}
    </span>
    <Slider
      aria-label={[props.subject, props.caption].filter(Boolean).join(' ')}
      value={props.value}
      min={0}
      max={props.max ?? 1}
      step={0.01}
      onChange={props.onChange}
      className={styles.wide}
    />
  </div>
);
