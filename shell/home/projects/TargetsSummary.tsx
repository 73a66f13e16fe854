import { Tooltip } from '../../../ui/controls/Tooltip';
import styles from './TargetsSummary.module.css';
import { describeTargets, type TargetsVerdict } from './targetsVerdict';

/** Whether the project runs on phones as authored; the tooltip says why. */
export function TargetsSummary({ targets }: { readonly targets: TargetsVerdict }) {
  const { verdict, summary, detail } = targets;
  return (
    <Tooltip text={describeTargets(targets)}>
      {/* What is wrong must be open to the keyboard, too. */}
      <span tabIndex={detail.length > 0 ? 0 : undefined} className={styles[verdict]}>
        {summary}
      </span>
    </Tooltip>
  );
}
