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
  readonly onBlur?: () => void;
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
  const { value, onChange, onBlur, mono, multiline } = props;
  const { id, labelId } = useFieldControl();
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
        onChange={(event) => onChange(event.target.value)}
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
