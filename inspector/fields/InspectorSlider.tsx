import { Slider, type SliderProps } from '../../ui/controls/Slider';
import { onlyChanges } from './onlyChanges';

/** The kit's slider, which here reports new values only. */
export function InspectorSlider({ value, onChange, ...rest }: SliderProps) {
  return <Slider {...rest} value={value} onChange={onlyChanges(value, onChange)} />;
}
