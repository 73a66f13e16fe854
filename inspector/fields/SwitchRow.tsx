/*
 * Puts a switch into a field row: checked, disabled, onChange and ref go to the switch, the
 * remaining props to the row, and onChange is passed on unfiltered.
 */
import { Switch, type SwitchProps } from '../../ui/controls/Switch';
import { FieldRow, type FieldRowProps } from '../pieces/FieldRow';

interface SwitchRowProps
  extends Omit<FieldRowProps, 'children'>,
    Pick<SwitchProps, 'checked' | 'disabled' | 'onChange' | 'ref'> {}

/** A switch beside its label. */
export function SwitchRow({ checked, disabled, onChange, ref, ...field }: SwitchRowProps) {
  return (
    <FieldRow {...field}>
      <Switch ref={ref} checked={checked} disabled={disabled} onChange={onChange} />
    </FieldRow>
  );
}
