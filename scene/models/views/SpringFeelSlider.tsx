/*
 * Shows one slider with its label, its value to two decimals and a hint, leaving the value's state
 * to the parent.
 */
import { useId } from 'react';
import { Slider } from '../../../ui/controls/Slider';
import styles from './SpringFeelSlider.module.css';

interface SpringFeelSliderProps {
  readonly label: string;
  readonly hint: string;
  readonly value: number;
  readonly min: number;
  readonly max: number;
  readonly step: number;
  readonly onChange: (value: number) => void;
}

/**
 * The rest object carries min, max, step and onChange to the Slider unchanged.
 */
export function SpringFeelSlider({ label, hint, value, ...range }: SpringFeelSliderProps) {
  // An id per instance lets several sliders on one page each refer to their own hint.
  const hintId = useId();
  return (
    <div className={styles.control}>
      <div className={styles.top}>
        <span>{label}</span>
        <span className={styles.value}>{value.toFixed(2)}</span>
      </div>
      <Slider
        {...range}
        value={value}
        aria-label={label}
        aria-describedby={hintId}
        className={styles.slider}
      />
      <p id={hintId} className={styles.hint}>
        {hint}
      </p>
    </div>
  );
}
