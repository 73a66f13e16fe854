/*
 * Offers size, strength and softness for either the brush or the eraser. It keeps no state: the
 * caller supplies the current values and applies each change, while `tool` only prefixes the
 * accessible names so that the two sets can be told apart.
 */
import type { MaskEraserSettings } from '../../mask/maskBrush';
import { sizeRange, useSizeFormat } from './brushFormats';
import { ValueSlider } from './ValueSlider';

type Stroke = Pick<MaskEraserSettings, 'size' | 'strength' | 'softness'>;

interface StrokeSlidersProps {
  /** The tool, as its sliders are named. */
  readonly tool: 'Brush' | 'Eraser';
  readonly value: Stroke;
  /**
   * Receives only the field that moved, such as `{ size: 0.1 }`, so the caller must merge it into
   * the settings and not replace them.
   */
  readonly onChange: (changes: Partial<Stroke>) => void;
}

/** What painting and erasing have in common. */
export function StrokeSliders({ tool, value, onChange }: StrokeSlidersProps) {
  return (
    <>
      <ValueSlider
        {...sizeRange}
        label="Size"
        name={`${tool} size`}
        format={useSizeFormat()}
        value={value.size}
        onChange={(size) => onChange({ size })}
      />
      <ValueSlider
        label="Strength"
        name={`${tool} strength`}
        value={value.strength}
        onChange={(strength) => onChange({ strength })}
      />
      <ValueSlider
        label="Softness"
        name={`${tool} softness`}
        value={value.softness}
        onChange={(softness) => onChange({ softness })}
      />
    </>
  );
}
