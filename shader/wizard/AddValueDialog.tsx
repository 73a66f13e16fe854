/*
 * Shows the dialog in which a user declares a new value for a shader. All fields edit one form
 * object, which is validated again on every render against the existing values and the names that
 * the runtime binds at this placement. The result steers the "Add it" button at once, but messages
 * stay hidden until the user has left the name field or tried to add. An accepted form is
 * converted to a value and passed to the caller.
 */
import { type FocusEvent, type KeyboardEvent, useMemo, useState } from 'react';
import { Button } from '../../ui/controls/Button';
import { Field } from '../../ui/controls/Field';
import { SegmentedControl } from '../../ui/controls/SegmentedControl';
import { TextInput } from '../../ui/controls/TextInput';
import { DialogCard } from '../../ui/modal/DialogCard';
import { ModalOverlay } from '../../ui/modal/ModalOverlay';
import { SectionLabel } from '../../ui/modal/SectionLabel';
import { useFieldId } from '../../ui/modal/useFieldId';
import { headerSymbolFromName } from '../contract/symbolFromName';
import type { ShaderPlacement, ShaderValue, ShaderValueKind } from '../draft/shaderDraft';
import { runtimeBoundNames } from '../draft/valueClashes';
import { glslTypeOfKind, VALUE_KINDS } from '../draft/valueKinds';
import styles from './AddValueDialog.module.css';
import {
  emptyValueForm,
  hasRange,
  type NewValueForm,
  validateNewValue,
  valueFromForm,
  withKind,
} from './newValue';
import { PermissionCheckRow } from './PermissionCheckRow';
import { StartingValueEditor } from './StartingValueEditor';
import { ValueRangeFields } from './ValueRangeFields';

interface AddValueDialogProps {
  /** The values that the shader has. */
  readonly existing: readonly ShaderValue[];
  /**
   * Decides which names are reserved, since they depend on where the shader is attached.
   */
  readonly attach: ShaderPlacement;
  /** Tells that values on a mask ask for a newer contract. */
  readonly contractV2?: boolean;
  /**
   * Called with a validated value. The dialog doesn't close itself afterwards, so that is left to
   * the caller.
   */
  readonly onAdd: (value: ShaderValue) => void;
  readonly onClose: () => void;
}

/**
 * The control wants `value` where the kinds have `kind`. The list is built once, outside the
 * component, because it doesn't depend on props.
 */
const kindItems = VALUE_KINDS.map(({ kind, label }) => ({ value: kind, label }));

/** Declares one value of a shader. It only hands it over: the caller stores it. */
export function AddValueDialog(props: AddValueDialogProps) {
  const { existing, attach, contractV2 = false, onAdd, onClose } = props;
  const titleId = useFieldId();
  const [form, setForm] = useState(emptyValueForm);
  // Keeps a freshly opened dialog from greeting the user with an error about the empty name. It is
  // never set back while the dialog is open.
  const [isTouched, setTouched] = useState(false);
  const reserved = useMemo(() => runtimeBoundNames(attach), [attach]);
  // Merges into the current form rather than the rendered one, so two edits before the next render
  // don't overwrite each other.
  const edit = (change: Partial<NewValueForm>) => setForm((current) => ({ ...current, ...change }));

  const check = validateNewValue(form, existing, reserved);
  // What the user may see of a refusal. The button uses `check` directly, so it can be disabled
  // while no message is shown yet.
  const shown = isTouched && !check.ok ? check : undefined;
  // Derived from the name on each render for the preview line, which shows "…" while there is no
  // symbol.
  const symbol = headerSymbolFromName(form.name);

  // Leaving the name field reveals errors, except when focus moves to an element marked
  // `data-leaves`. A click on something that can't take focus has no related target and counts as
  // leaving.
  const leaveName = ({ relatedTarget }: FocusEvent) => {
    // Whoever leaves for "Cancel" needs no error, which could push the button from under the pointer.
    if (!(relatedTarget instanceof HTMLElement && relatedTarget.dataset.leaves)) setTouched(true);
  };
  const add = () => {
    // Set even when the form is refused, so that pressing Enter on a bad name explains itself.
    setTouched(true);
    // Checked here because Enter reaches this function without passing through the disabled
    // button.
    if (check.ok) onAdd(valueFromForm(form));
  };
  const addOnEnter = (event: KeyboardEvent) => {
    // During text composition, as with Japanese input, Enter confirms the characters and must not
    // submit the form.
    if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
    // The key would go on to press the button that opened the dialog.
    event.preventDefault();
    add();
  };

  // Most controls go through `edit`, but a new kind goes through `withKind`, which gets the whole
  // form because other fields can depend on the kind. The range section is shown just for kinds
  // that have one. A refusal puts its note in the footer and its message at the name field if that
  // is the field concerned.
  return (
    <ModalOverlay onClose={onClose} labelledBy={titleId}>
      <DialogCard
        width={520}
        title="Add a value"
        titleId={titleId}
        subtitle="A slider on the layer, and something your app can set."
        onClose={onClose}
        scrollBody
        footer={
          <>
            <p className={shown ? styles.footError : styles.footNote}>
              {shown?.note ??
                'Studio adds it to the generated header, the layer inspector and the reference.'}
            </p>
            <Button variant="quiet" data-leaves onClick={onClose}>
              Cancel
            </Button>
            <Button
              variant="primary"
              disabled={!check.ok}
              disabledReason={check.ok ? undefined : check.message}
              reasonOnHover
              onClick={add}
            >
              Add it
            </Button>
          </>
        }
      >
        <div className={styles.body}>
          <div className={styles.name}>
            <Field
              layout="stacked"
              label="Called"
              error={shown?.field === 'name' ? shown.message : undefined}
            >
              <TextInput
                autoFocus
                placeholder="Sparkle"
                value={form.name}
                onChange={(event) => edit({ name: event.target.value })}
                onBlur={leaveName}
                onKeyDown={addOnEnter}
              />
            </Field>
          </div>
          <p className={styles.text}>
            In the shader it is{' '}
            <code>
              {glslTypeOfKind(form.kind)} {symbol || '…'}
            </code>
          </p>
          <p className={styles.text}>
            Rename it later and the display name changes; the symbol and its ID stay, so nothing you
            wrote breaks.
          </p>
          {contractV2 && (
            <p className={styles.text}>
              Declared values on a mask shader need Face Mask shader contract v2. Studio marks them
              until the selected runtime reports it.
            </p>
          )}
          <section>
            <SectionLabel>Kind</SectionLabel>
            <SegmentedControl
              aria-label="What kind of value"
              items={kindItems}
              value={form.kind}
              onChange={(kind) => setForm(withKind(form, kind as ShaderValueKind))}
            />
          </section>
          {hasRange(form.kind) && (
            <section>
              <SectionLabel>Range</SectionLabel>
              <ValueRangeFields form={form} onChange={edit} refusal={shown} />
            </section>
          )}
          <section>
            <SectionLabel>Starts at</SectionLabel>
            <StartingValueEditor form={form} onChange={(value) => edit({ value })} />
          </section>
          <section>
            <SectionLabel>Who can change it</SectionLabel>
            <PermissionCheckRow
              label="Your app can set it"
              checked={form.appPublic}
              onChange={(appPublic) => edit({ appPublic })}
            />
            <PermissionCheckRow
              label="A reaction can drive it"
              checked={form.reactionDrivable}
              onChange={(reactionDrivable) => edit({ reactionDrivable })}
            />
          </section>
        </div>
      </DialogCard>
    </ModalOverlay>
  );
}
