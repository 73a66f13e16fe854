import { type FocusEventHandler, useRef } from 'react';
import { classNames } from '../../../ui/controls/classNames';
import { Field } from '../../../ui/controls/Field';
import { useFieldControl } from '../../../ui/controls/fieldContext';
import { TextInput } from '../../../ui/controls/TextInput';
import styles from './ExportDialog.module.css';

interface MetadataFieldProps {
  readonly label: string;
  readonly value: string;
  /** Without it the field can only be read. */
  readonly onChange?: (value: string) => void;
  readonly onBlur?: FocusEventHandler;
  /** What becomes of the text as it is typed. */
  readonly clean?: (text: string) => string;
  readonly mono?: boolean;
  /** Three lines over the full width. */
  readonly multiline?: boolean;
}

/** One labelled text of the export's metadata. */
export function MetadataField({ label, multiline = false, ...control }: MetadataFieldProps) {
  return (
    <div className={classNames(multiline && styles.wide)}>
      <Field label={label} layout="stacked">
        <Control {...control} multiline={multiline} />
      </Field>
    </div>
  );
}

function Control(props: Omit<MetadataFieldProps, 'label'>) {
  const { value, onChange, onBlur, clean, mono, multiline } = props;
  const { id, labelId } = useFieldControl();
  const typed = useRef('');
  if (!onChange) {
    return (
      <output id={id} aria-labelledby={labelId} title={value} className={styles.readOnly}>
        {value}
      </output>
    );
  }
  if (!multiline) {
    return (
      <TextInput
        mono={mono}
        value={value}
        onChange={({ target }) => {
          if (clean) {
            // A separator at the end is cleaned away at once, and counts when a letter follows it.
            const goesOn = clean(typed.current) === value && target.value.startsWith(value);
            if (goesOn) target.value = typed.current + target.value.slice(value.length);
            typed.current = target.value;
            cleanInPlace(target, clean);
          }
          onChange(target.value);
        }}
        onBlur={onBlur}
      />
    );
  }
  return (
    <textarea
      id={id}
      aria-labelledby={labelId}
      rows={3}
      value={value}
      className={styles.textArea}
      onChange={(event) => onChange(event.target.value)}
    />
  );
}

/** Left to React, another text than the typed one would send the caret to the end. */
function cleanInPlace(field: HTMLInputElement, clean: (text: string) => string): void {
  const before = field.value.slice(0, field.selectionStart ?? undefined);
  // With a letter after it, a separator at the caret is not taken for the text's end.
  const caret = clean(`${before}x`).length - 1;
  field.value = clean(field.value);
  field.setSelectionRange(caret, caret);
}
