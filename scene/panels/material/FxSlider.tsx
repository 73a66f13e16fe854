/*
 * Wraps the shared slider and rounds each new value to as many decimals as the step has, which
 * keeps floating-point tails such as 0.30000000000000004 out of the rule. The value passed in is
 * shown without that rounding.
 */
import { ControlSlider } from '../../../ui/controls/ControlSlider';
import { decimalsOf, roundToDecimals } from '../../../ui/controls/snapToStep';

interface FxSliderProps {
  readonly label: string;
  readonly value: number;
  readonly min: number;
  readonly max: number;
  readonly step: number;
  readonly disabled?: boolean;
  readonly onChange: (value: number) => void;
}

/** A slider whose values are stored with the decimals of its step. */
export function FxSlider({ onChange, ...slider }: FxSliderProps) {
  const decimals = decimalsOf(slider.step);
  return (
    <ControlSlider {...slider} onChange={(value) => onChange(roundToDecimals(value, decimals))} />
  );
}
