import { Button, type ButtonProps } from '../../ui/controls/Button';
import { useFieldControl } from '../../ui/controls/fieldContext';

/** A button in a field, which reads out the field's hint or error, too. */
export function InspectorButton(props: ButtonProps) {
  // Without the field's id: its label would replace what the button itself says.
  const { describedBy } = useFieldControl(props.id);
  return <Button aria-describedby={describedBy} {...props} />;
}
