import { Segments, type SegmentsProps } from './Segments';

export interface TabsProps extends SegmentsProps {
  /** From an item's value to the id of the panel it shows; the caller draws the panels. */
  readonly panelIds?: Readonly<Record<string, string>>;
}

/** A row of tabs; moving to a tab selects it. */
export function Tabs({ panelIds, ...rest }: TabsProps) {
  return (
    <Segments
      {...rest}
      role="tablist"
      describe={({ value }, chosen) => ({
        role: 'tab',
        'aria-selected': chosen,
        'aria-controls': panelIds?.[value],
      })}
    />
  );
}
