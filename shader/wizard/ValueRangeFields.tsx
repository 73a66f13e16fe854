/*
 * Edits the lower bound, upper bound and step of a numeric value, and shows a refusal that
 * concerns them. Edits leave as partial changes for the parent to merge, while the judgement comes
 * in from outside as refusal.
 */
import { NumberField } from '../../ui/controls/NumberField';
import { AlertIcon } from '../../ui/modal/dialogIcons';
import styles from './AddValueDialog.module.css';
import type { NewValueForm } from './newValue';

interface ValueRangeFieldsProps {
  readonly form: NewValueForm;
  /**
   * Gets just the field that changed, so the parent must merge it into the form rather than
   * replace the form.
   */
  readonly onChange: (change: Partial<NewValueForm>) => void;
  /** What is wrong with the form, if it is time to say so. */
  readonly refusal: { readonly field: string; readonly message: string } | undefined;
}

export function ValueRangeFields({ form, onChange, refusal }: ValueRangeFieldsProps) {
  // The step plays two parts: it is the value of the third field and the increment of the two
  // bounds.
  const { kind, step } = form;
  // A refusal for the name or the value matches neither flag and shows nothing here. A range
  // refusal marks both bounds, as either one can mend it. A true flag also proves that refusal is
  // defined, which the message below relies on.
  const isRangeWrong = refusal?.field === 'range';
  const isStepWrong = refusal?.field === 'step';
  return (
    <>
      <div className={styles.numbers}>
        {(['from', 'to'] as const).map((label) => {
          // Maps the visible label to the form's key, which then serves both for reading the value
          // and as the computed key of the change.
          const bound = label === 'from' ? 'min' : 'max';
          return (
            <NumberField
              key={label}
              className={styles.number}
              aria-label={label}
              prefix={label}
              step={step}
              invalid={isRangeWrong}
              value={form[bound]}
              onChange={(next) => onChange({ [bound]: next })}
            />
          );
        })}
        <NumberField
          className={styles.number}
          aria-label="step"
          prefix="step"
          min={0}
          step={kind === 'int' ? 1 : 0.01}
          invalid={isStepWrong}
          value={step}
          onChange={(next) => onChange({ step: next })}
        />
      </div>
      {(isRangeWrong || isStepWrong) && (
        <p role="alert" className={styles.error}>
          <AlertIcon size={12} /> {refusal.message}
        </p>
      )}
    </>
  );
}
