import { SegmentedControl, type SegmentedControlProps } from '../../ui/controls/SegmentedControl';
import { onlyChanges } from './onlyChanges';

/** The kit's segmented control, which here reports a new choice only. */
export function InspectorSegments({ value, onChange, ...rest }: SegmentedControlProps) {
  return <SegmentedControl {...rest} value={value} onChange={onlyChanges(value, onChange)} />;
}
