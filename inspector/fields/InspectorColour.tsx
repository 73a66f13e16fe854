import type { ComponentProps } from 'react';
import { ColourField } from '../../ui/controls/ColourField';
import { onlyChanges } from './onlyChanges';

/** The kit's colour field, which here reports new colours only. */
export function InspectorColour({ value, onChange, ...rest }: ComponentProps<typeof ColourField>) {
  return <ColourField {...rest} value={value} onChange={onlyChanges(value, onChange)} />;
}
