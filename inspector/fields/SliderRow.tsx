import { clampFinite } from '../../base/json';
import type { SliderProps } from '../../ui/controls/Slider';
import { FieldRow } from '../pieces/FieldRow';
import { InspectorSlider } from './InspectorSlider';

interface SliderRowProps
  extends Pick<SliderProps, 'value' | 'onChange' | 'step' | 'disabled' | 'format'> {
  readonly label: string;
  readonly name?: string;
  readonly hint?: string;
  readonly min?: number;
  readonly max: number;
}

const twoDecimals = (value: number) => value.toFixed(2);

/** A slider with its label; a stored value outside its range shows at the nearer end. */
export function SliderRow({ label, name, hint, value, min = 0, max, ...slider }: SliderRowProps) {
  return (
    <FieldRow label={label} name={name} hint={hint}>
      <InspectorSlider
        format={twoDecimals}
        {...slider}
        min={min}
        max={max}
        value={clampFinite(value, min, max)}
      />
    </FieldRow>
  );
}
