/*
 * Draws the icon of a starting point in its colour, which is set on the span so that a drawing in
 * currentColor picks it up; screen readers skip it.
 */
import { classNames } from '../../ui/controls/classNames';
import styles from './StartingPointIcon.module.css';
import { type StartingPointId, startingPointLooks } from './startingPoints';

interface StartingPointIconProps {
  readonly id: StartingPointId;
  readonly className?: string;
}

export function StartingPointIcon({ id, className }: StartingPointIconProps) {
  const { Icon, colour } = startingPointLooks[id];
  return (
    <span aria-hidden className={classNames(styles.square, className)} style={{ color: colour }}>
      <Icon size={17} />
    </span>
  );
}
