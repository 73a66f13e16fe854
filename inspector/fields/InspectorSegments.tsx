/*
 * Ties the segmented control to the label and description of the field around it and drops reports
 * that equal the value shown.
 */
import { useFieldControl } from '../../ui/controls/fieldContext';
import { SegmentedControl, type SegmentedControlProps } from '../../ui/controls/SegmentedControl';
import { onlyChanges } from './onlyChanges';

/** The kit's segmented control, which here reports a new choice only. */
export function InspectorSegments({ value, onChange, ...rest }: SegmentedControlProps) {
  // An aria-label from the caller switches the field's label off. Because rest is spread after
  // both attributes, a caller's own aria-labelledby or aria-describedby wins over the field's.
  const field = useFieldControl(rest.id);
  return (
    <SegmentedControl
      aria-labelledby={rest['aria-label'] ? undefined : field.labelId}
      aria-describedby={field.describedBy}
      {...rest}
      value={value}
      onChange={onlyChanges(value, onChange)}
    />
  );
}
