import { Select, type SelectProps } from '../../ui/controls/Select';

/** The kit's select, which here reports a new choice only. */
export function InspectorSelect({ value, onChange, ...rest }: SelectProps) {
  return (
    <Select {...rest} value={value} onChange={(choice) => choice !== value && onChange(choice)} />
  );
}
