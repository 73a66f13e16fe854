import { Button, type ButtonProps } from './Button';
import { Tooltip } from './Tooltip';

/**
 * A button beside controls that switch it on and off: a reason that came and went under it would move
 * them under the author's hand, so this one shows it on hover and focus.
 */
export function SteadyButton({ disabled, disabledReason = '', ...rest }: ButtonProps) {
  return (
    <Tooltip text={disabled ? disabledReason : ''}>
      <Button {...rest} disabled={disabled} />
    </Tooltip>
  );
}
