/*
 * Draws one rail button inside a tooltip and reads the open state of the rail from the shell store
 * itself, so callers don't pass it down. The label always goes to aria-label, because the visible
 * name is rendered only while the rail is open.
 */
import type { ReactNode } from 'react';
import { Button } from '../../../ui/controls/Button';
import { classNames } from '../../../ui/controls/classNames';
import { Tooltip } from '../../../ui/controls/Tooltip';
import { useShellUi } from '../../../workbench/shellUi';
import styles from './ToolRail.module.css';

interface ToolButtonProps {
  readonly label: string;
  readonly hint: string;
  readonly icon: ReactNode;
  readonly active?: boolean;
  readonly primary?: boolean;
  readonly filled?: boolean;
  /** "dim" steps back behind the tools. */
  readonly tone?: 'dim';
  readonly onClick: () => void;
}

/** A button of the tool rail: an icon, and its name while the rail is open. */
export function ToolButton(props: ToolButtonProps) {
  // When several flags are set, primary wins the variant; active and filled both give the
  // secondary look, but active alone adds its own style and aria-pressed. An inactive button
  // leaves aria-pressed out rather than saying false.
  const { label, hint, icon, active = false, primary = false, filled = false, tone } = props;
  const isOpen = useShellUi((shell) => shell.railOpen);
  return (
    <Tooltip text={hint} side="bottom">
      <Button
        variant={primary ? 'primary' : active || filled ? 'secondary' : 'quiet'}
        icon={icon}
        aria-label={label}
        aria-pressed={active || undefined}
        className={classNames(
          styles.tool,
          active && styles.active,
          tone === 'dim' && styles.dim,
          isOpen && styles.named,
        )}
        onClick={props.onClick}
      >
        {isOpen && <span className={styles.name}>{label}</span>}
      </Button>
    </Tooltip>
  );
}
