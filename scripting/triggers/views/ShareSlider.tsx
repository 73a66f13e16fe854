/*
 * Wraps the common slider for values that run from 0 to 1, and reports a move only when it changes
 * the value at two decimals.
 */
import { ControlSlider } from '../../../ui/controls/ControlSlider';
import { roundToDecimals } from '../../../ui/controls/snapToStep';

interface ShareSliderProps {
  readonly label: string;
  readonly unit?: string;
  readonly value: number;
  readonly onChange: (value: number) => void;
}

/** A value from 0 to 1 that is kept to two decimals. */
export function ShareSlider({ value, onChange, ...rest }: ShareSliderProps) {
  const change = (next: number) => {
    const rounded = roundToDecimals(next, 2);
    // A stored 0.304 and a reported 0.3 both round to 0.3, so the finer stored value is left
    // alone.
    if (rounded !== roundToDecimals(value, 2)) onChange(rounded);
  };
  return <ControlSlider {...rest} min={0} max={1} step={0.01} value={value} onChange={change} />;
}
