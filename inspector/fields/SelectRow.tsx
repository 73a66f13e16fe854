/*
 * Joins a field row and a select by picking out the select's props by name and leaving the
 * remainder to the row.
 */
import { Select, type SelectProps } from '../../ui/controls/Select';
import { FieldRow, type FieldRowProps } from '../pieces/FieldRow';

interface SelectRowProps
  extends Omit<FieldRowProps, 'children'>,
    Pick<SelectProps, 'value' | 'options' | 'placeholder' | 'disabled' | 'onChange' | 'ref'> {}

/** A choice beside its label, which reports a new choice only. */
export function SelectRow(props: SelectRowProps) {
  // A prop added to the Pick above has to be listed here too, or it stays in field and goes to
  // FieldRow instead of Select.
  const { value, options, placeholder, disabled, onChange, ref, ...field } = props;
  return (
    <FieldRow {...field}>
      <Select
        ref={ref}
        value={value}
        options={options}
        placeholder={placeholder}
        disabled={disabled}
        onChange={(choice) => choice !== value && onChange(choice)}
      />
    </FieldRow>
  );
}
