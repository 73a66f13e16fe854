/*
 * Draws a slider for each reflection value, with the current number in its label. The caller owns
 * the values: a change passes on a new object in which one member is replaced and the others are
 * copied.
 */
import { Field } from '../../ui/controls/Field';
import { Slider } from '../../ui/controls/Slider';
import type { ReflectionValues } from '../record/calibrationJson';
import styles from './FittingPanel.module.css';

interface ReflectionBoxProps {
  readonly values: ReflectionValues;
  readonly onChange: (values: ReflectionValues) => void;
}

/**
 * The const assertion keeps the member names as literals, so that they can index ReflectionValues.
 * Steps of 0.05 and 0.01 both fit the two decimals shown.
 */
const controls = [
  { member: 'iblIntensity', label: 'IBL intensity', max: 3, step: 0.05 },
  { member: 'matcapStrength', label: 'Metallic shine', max: 3, step: 0.05 },
  { member: 'envReflect', label: 'Live reflection', max: 1, step: 0.01 },
] as const;

/** Values that go with the export; the view doesn't use them. */
export const ReflectionBox = ({ values, onChange }: ReflectionBoxProps) => (
  <div className={styles.box}>
    <h2 className={styles.heading}>Reflection &amp; lighting</h2>
    {controls.map(({ member, label, max, step }) => (
      <Field key={member} layout="stacked" label={`${label}: ${values[member].toFixed(2)}`}>
        <Slider
          value={values[member]}
          max={max}
          step={step}
          className={styles.slider}
          onChange={(value) => onChange({ ...values, [member]: value })}
        />
      </Field>
    ))}
  </div>
);
