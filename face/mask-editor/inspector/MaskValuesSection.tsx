/*
 * Lists the values a mask shader declares, lets the user change, remove or add them, and reports
 * how far the runtime supports them. The list comes from the project manifest and each edit goes
 * back through the mask editor's `editValues`, which takes a label and a function from manifest to
 * manifest, so nothing here holds its own copy of the values. The only local state is whether the
 * form for a new value is open and what has been typed into it. Support status is read from the
 * mask editor and decides whether the contract tag and the longer explanation appear.
 */
import { useState } from 'react';
import { changeMaskValues } from '../../../document/manifest/faceMask';
import { useProjectStore } from '../../../document/store/projectStore';
import { MaskValueControl, setMaskValue } from '../../../inspector/passes/MaskValueControl';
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
  readMaskValues,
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

/** What the face-mask shader declares for its layer. */
export function MaskValuesSection() {
  // Each link of this chain may be missing, from no open project to a mask block without values,
  // so `stored` can be undefined.
  const stored = useProjectStore(({ project }) => project?.manifest.metadata?.faceMask?.values);
  // A row's index in this list is the `place` that `setMaskValue` and `toSpliced` receive, so the
  // order here must match the list that `changeMaskValues` edits. Sorting or filtering for display
  // would make a row change or remove the wrong value.
  const values = readMaskValues(stored);
  // The action is taken from a snapshot, without subscribing; only the two selectors below make
  // the section render again on editor changes.
  const { editValues } = useMaskEditor.getState();
  const support = useMaskEditor((editor) => editor.contractSupport);
  const detail = useMaskEditor((editor) => editor.contractDetail);
  const [isAdding, setAdding] = useState(false);
  const isUnconfirmed = isMaskContractUnconfirmed(support);
  // The key changes when the number of values changes or the form opens or closes, for example
  // from "0 false" to "0 true" and then to "1 false". Those are the moments when the focused
  // control can vanish, such as a removed row's button or the submitted form.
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
      {values.map((value, place) => (
        <div key={place} className={styles.declared}>
          <div className={styles.control}>
            <MaskValueControl
              value={value}
              onChange={(next) =>
                editValues(
                  `Change ${value.displayName}`,
                  (manifest) => setMaskValue(manifest, place, next),
                  `value:${place}`,
                )
              }
            />
          </div>
          <span className={styles.declaration}>
            <code>{maskValueDeclaration(value)}</code> {formatMaskValueDefault(value)}
          </span>
          <Button
            variant="quiet"
            aria-label={`Remove ${value.displayName}`}
            onClick={() =>
              editValues(`Remove ${value.displayName}`, (manifest) =>
                changeMaskValues(manifest, (all) => all.toSpliced(place, 1)),
              )
            }
          >
            Remove
          </Button>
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

/**
 * Drafts a value in local state and writes it to the manifest only on submit. Closing unmounts the
 * form, so cancelling leaves no trace and the next opening starts again with an empty name and
 * `float`.
 */
function NewValue({ values, onClose }: NewValueProps) {
  const [name, setName] = useState('');
  const [type, setType] = useState<MaskValueType>('float');
  // A blank name shows no error, since the user may not have typed yet; the disabled button gives
  // the reason instead.
  const isBlank = name.trim() === '';
  // The existing values are passed along so that the new name is judged against them. The result
  // drives the hint, the error, the button and the submit guard alike.
  const check = checkMaskValueName(name, values);
  const add = () => {
    const value = newMaskValue(name, type);
    // The value is built once, outside the updater, so the label and the stored entry come from
    // the same object. The updater appends to the list it is given rather than to the `values`
    // prop, which may be older.
    useMaskEditor
      .getState()
      .editValues(`Add ${value.displayName}`, (manifest) =>
        changeMaskValues(manifest, (all) => [...all, { ...value }]),
      );
    onClose();
  };
  return (
    <form
      className={styles.section}
      onSubmit={(event) => {
        // Without this the browser would submit the form itself and reload the page.
        event.preventDefault();
        // Enter in the name field submits too, so the check is repeated here and doesn't rest on
        // the button being disabled.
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
