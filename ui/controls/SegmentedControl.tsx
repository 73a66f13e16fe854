import type { ChoiceItem } from './rovingChoice';
import { Segments, type SegmentsProps } from './Segments';

export type SegmentedControlItem = ChoiceItem;
export type SegmentedControlProps = SegmentsProps;

/** A row of segments of which one is chosen. */
export function SegmentedControl(props: SegmentedControlProps) {
  return (
    <Segments
      {...props}
      role="radiogroup"
      describe={(_, chosen) => ({ role: 'radio', 'aria-checked': chosen })}
    />
  );
}
