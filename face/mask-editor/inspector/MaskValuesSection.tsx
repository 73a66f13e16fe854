import { useState } from 'react';
import {
  describeMaskContractSupport,
  isMaskContractUnconfirmed,
  maskStartersAwaitingSupport,
} from '../../../shader/contract/maskContractSupport';
import {
  checkMaskValueName,
  formatMaskValueDefault,
  type MaskValue,
  type MaskValueType,
  maskValueDeclaration,
  maskValueSymbol,
  maskValueTypeLabels,
  maskValueTypes,
  newMaskValue,
} from '../../../shader/contract/maskValues';
import { Button } from '../../../ui/controls/Button';
import { Field } from '../../../ui/controls/Field';
import { Select } from '../../../ui/controls/Select';
import { StatusPill } from '../../../ui/controls/StatusPill';
import { TextInput } from '../../../ui/controls/TextInput';
import { useMaskEditor } from '../../mask/maskEditor';
import { MaskInfoIcon } from '../maskIcons';
import { useSuccessorFocus } from '../useSuccessorFocus';
import styles from './MaskInspector.module.css';

const noValues: readonly MaskValue[] = [];

/** What the face-mask shader declares for its layer. */
export function MaskValuesSection() {
  const values = useMaskEditor(({ doc }) => doc.values ?? noValues);
  const support = useMaskEditor((editor) => editor.contractSupport);
  const detail = useMaskEditor((editor) => editor.contractDetail);
  const [isAdding, setAdding] = useState(false);
  const isUnconfirmed = isMaskContractUnconfirmed(support);
  const adding = useSuccessorFocus(`${values.length} ${isAdding}`);
  return (
    <section aria-label="Its values" className={styles.section}>
      <header className={styles.sectionHead}>
        <h3 className={styles.strong}>Its values</h3>
        {isUnconfirmed && <StatusPill shape="tag">Contract v2</StatusPill>}
      </header>
      {values.length === 0 && !isAdding && (
        <p className={styles.note}>
          This mask shader declares none. Add one and it becomes a slider on the layer.
        </p>
      )}
      {values.map((value) => (
        <div key={value.id} className={styles.declared}>
          <span className={styles.pictureName}>{value.displayName}</span>
          <Button
            variant="quiet"
            aria-label={`Remove ${value.displayName}`}
            onClick={() => useMaskEditor.getState().removeValue(value.id)}
          >
            Remove
          </Button>
          <code className={styles.declaration}>{maskValueDeclaration(value)}</code>
          <span className={styles.note}>{formatMaskValueDefault(value)}</span>
        </div>
      ))}
      <div ref={adding}>
        {isAdding ? (
          <NewValue values={values} onClose={() => setAdding(false)} />
        ) : (
          <Button onClick={() => setAdding(true)}>Add a value</Button>
        )}
      </div>
      <p className={styles.note}>{describeMaskContractSupport(support)}</p>
      {isUnconfirmed && (
        <p className={styles.info}>
          <MaskInfoIcon />
          <span>
            {detail || 'The selected runtime has not reported its Face Mask shader contract yet.'}{' '}
            Four mask starters wait on it: {maskStartersAwaitingSupport.join(', ')}.
          </span>
        </p>
      )}
    </section>
  );
}

const typeOptions = maskValueTypes.map((value) => ({ value, label: maskValueTypeLabels[value] }));

interface NewValueProps {
  readonly values: readonly MaskValue[];
  readonly onClose: () => void;
}

function NewValue({ values, onClose }: NewValueProps) {
  const [name, setName] = useState('');
  const [type, setType] = useState<MaskValueType>('float');
  const isBlank = name.trim() === '';
  const check = checkMaskValueName(name, values);
  const add = () => {
    useMaskEditor.getState().addValue(newMaskValue(name, type));
    onClose();
  };
  return (
    <form
      className={styles.section}
      onSubmit={(event) => {
        event.preventDefault();
        if (check.ok) add();
      }}
    >
      <Field
        label="Name"
        hint={check.ok ? `Your shader reads it as ${maskValueSymbol(name)}.` : undefined}
        error={isBlank || check.ok ? undefined : check.message}
      >
        <TextInput
          autoFocus
          aria-label="What the value is called"
          aria-labelledby={undefined}
          placeholder="Speed"
          value={name}
          onChange={(event) => setName(event.target.value)}
        />
      </Field>
      <Field label="Type">
        <Select
          aria-label="What kind of value"
          aria-labelledby={undefined}
          value={type}
          options={typeOptions}
          onChange={(next) => setType(next as MaskValueType)}
        />
      </Field>
      <div className={styles.buttons}>
        <Button
          type="submit"
          variant="primary"
          disabled={!check.ok}
          disabledReason={isBlank ? 'Give it a name first.' : undefined}
        >
          Add it
        </Button>
        <Button variant="quiet" onClick={onClose}>
          Cancel
        </Button>
      </div>
    </form>
  );
}
