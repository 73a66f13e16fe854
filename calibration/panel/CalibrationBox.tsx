/*
 * Shows the position, rotation and scale of a calibration beside a button that hands the export to
 * the caller. It displays what it is given and keeps no state.
 */
import type { Vec3 } from '../../base/json';
import { type CalibrationJson, roundedTo } from '../record/calibrationJson';
import styles from './FittingPanel.module.css';
import { PushButton } from './PushButton';

interface CalibrationBoxProps {
  readonly calibration: CalibrationJson;
  readonly frame: 'foot' | 'wrist';
  readonly onExport: () => void;
}

export function CalibrationBox({ calibration, frame, onExport }: CalibrationBoxProps) {
  const { translationMetres, rotationEulerDegrees, scale } = calibration.trs;
  return (
    <div className={styles.box}>
      <h2 className={styles.heading}>Calibration ({frame} frame, metres)</h2>
      <div className={styles.numbers}>
        <div>pos&nbsp;&nbsp;{listOf(translationMetres, 3)}</div>
        <div>rot°&nbsp;&nbsp;{listOf(rotationEulerDegrees, 1)}</div>
        <div>scale&nbsp;{listOf(scale, 3)}</div>
      </div>
      <PushButton variant="primary" onClick={onExport}>
        Export calibration JSON
      </PushButton>
    </div>
  );
}

/**
 * Rounds before formatting, since toFixed alone turns -0.0004 into "-0.000"; here it becomes
 * "0.000". toFixed then pads, so 2 shows as "2.000".
 */
const listOf = (values: Vec3, decimals: number) =>
  `[${values.map((value) => roundedTo(decimals)(value).toFixed(decimals)).join(', ')}]`;
