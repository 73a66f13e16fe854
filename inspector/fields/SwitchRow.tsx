import { Switch, type SwitchProps } from '../../ui/controls/Switch';
import { FieldRow, type FieldRowProps } from '../pieces/FieldRow';

interface SwitchRowProps
  extends Omit<FieldRowProps, 'children'>,
    Pick<SwitchProps, 'checked' | 'disabled' | 'onChange'> {}

/** A switch beside its label. */
export function SwitchRow({ checked, disabled, onChange, ...field }: SwitchRowProps) {
  return (
    <FieldRow {...field}>
      <Switch checked={checked} disabled={disabled} onChange={onChange} />
    </FieldRow>
  );
}
