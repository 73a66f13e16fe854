import { Tooltip } from '../../../ui/controls/Tooltip';
import styles from './TargetsSummary.module.css';
import { describeTargets, type TargetsVerdict } from './targetsVerdict';

/** Whether the project runs on phones as authored; the tooltip says why. */
export function TargetsSummary({ targets }: { readonly targets: TargetsVerdict }) {
  return (
    <Tooltip text={describeTargets(targets)}>
      <span className={styles[targets.verdict]}>{targets.summary}</span>
    </Tooltip>
  );
}
