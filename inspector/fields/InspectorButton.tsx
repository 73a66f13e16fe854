import { Button, type ButtonProps } from '../../ui/controls/Button';
import { useFieldControl } from '../../ui/controls/fieldContext';

/** A button in a field, which reads out the field's hint or error, too. */
export function InspectorButton(props: ButtonProps) {
  const { id, describedBy } = useFieldControl(props.id);
  return <Button {...props} id={id} aria-describedby={describedBy} />;
}
