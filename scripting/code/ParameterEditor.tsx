/*
 * Edits one declared parameter in place. Most fields go through a single `patch` that rewrites the
 * declaration in the manifest, while the name takes its own path, because a rename can also change
 * the text of files. The parent owns which row is open, so it hears of renames and removals by
 * callback. Apart from drafts inside the controls, the fields show what the declaration says, and
 * an edit comes back through the props.
 */
import { Trash2 } from 'lucide-react';
import { removeParameter, updateParameter } from '../../document/parameters/editParameters';
import { describeParameterUses } from '../../document/parameters/indexParameterUses';
import type { DeclaredParameter } from '../../document/parameters/parameterDeclaration';
import {
  legacyBindingOptions,
  parameterTypeOptions,
} from '../../document/parameters/parameterTypes';
import {
  applyRenameCommit,
  connectParameter,
  planParameterRename,
} from '../../document/parameters/renameParameter';
import { editManifest } from '../../document/store/editManifest';
import { useProjectStore } from '../../document/store/projectStore';
import { Button } from '../../ui/controls/Button';
import { Field } from '../../ui/controls/Field';
import { useNameDraft } from '../../ui/controls/nameDraft';
import { Select } from '../../ui/controls/Select';
import { StatusPill } from '../../ui/controls/StatusPill';
import { TextInput } from '../../ui/controls/TextInput';
import { icon } from '../../ui/icons/icon';
import styles from './CodePanel.module.css';
import { layerIdsOf } from './newValue';
import { type ParameterFieldProps, ParameterRange } from './ParameterRange';
import { ParameterStart } from './ParameterStart';
import type { ProjectCode } from './useProjectCode';

const BinIcon = icon(Trash2, 13);

interface ParameterEditorProps {
  readonly declared: DeclaredParameter;
  readonly code: ProjectCode;
  /** Its name gets the focus, ready to be typed over. */
  readonly isNew: boolean;
  /**
   * Called with the new name after the manifest edit, so that the parent can keep the row open
   * under it.
   */
  readonly onRenamed: (name: string) => void;
  readonly onRemoved: () => void;
}

/** Edits the one declaration that is shown, though another may have its name. */
export function ParameterEditor(props: ParameterEditorProps) {
  const { declared, code, onRemoved } = props;
  const { decl, home } = declared;
  const { name, type } = decl;
  // The home decides a good deal below: which kinds are offered, and whether the editor shows a
  // layer, a step or a start value.
  const isLegacy = home === 'legacy';
  // The name alone could be ambiguous, so `declared` goes along to pick the entry. The change is
  // applied to the manifest that editManifest hands in, not to the one from this render.
  const patch: ParameterFieldProps['patch'] = (changes) =>
    editManifest((manifest) => updateParameter(manifest, name, changes, declared));
  // The declaration is removed first; onRemoved then lets the parent close the row.
  const remove = () => {
    editManifest((manifest) => removeParameter(manifest, name, declared));
    onRemoved();
  };
  // Only these two kinds get a range; a bool, a string or a vector has no limits to edit.
  const isNumber = type === 'float' || type === 'int';

  return (
    <div className={styles.editor}>
      <NameField {...props} />
      <Field label="Shown as" hint="The label a host app puts on the control.">
        <TextInput
          value={typeof decl.displayName === 'string' ? decl.displayName : ''}
          placeholder={name}
          onChange={({ target }) => patch({ displayName: target.value })}
          className={styles.wide}
        />
      </Field>
      <Field label="Kind">
        <Select
          value={type}
          placeholder={type}
          onChange={(value) => value !== type && patch({ type: value })}
          options={
            isLegacy
              ? legacyBindingOptions.map(({ value, label, property }) => ({
                  value,
                  label,
                  note: property,
                }))
              : parameterTypeOptions.map(({ value, label, hint }) => ({ value, label, note: hint }))
          }
          className={styles.wide}
        />
      </Field>
      {isLegacy && (
        <Field
          label="Drives"
          hint="A beauty parameter names the layer it changes; nothing binds by name here."
        >
          <Select
            placeholder="Choose a layer"
            value={decl.layerId}
            onChange={(layerId) => layerId !== decl.layerId && patch({ layerId })}
            options={layerIdsOf(code.manifest).map((id) => ({ value: id, label: id }))}
            className={styles.wide}
          />
        </Field>
      )}
      {isNumber && <ParameterRange decl={decl} patch={patch} hasStep={!isLegacy} />}
      {isLegacy ? (
        <p className={styles.note}>
          A beauty parameter carries no start value. That parser reads every default as a decimal,
          so writing one for a colour would fail inside the engine's own load.
        </p>
      ) : (
        <ParameterStart decl={decl} patch={patch} />
      )}
      <UsageLines declared={declared} code={code} />
      <footer className={styles.editorFooter}>
        <StatusPill shape="tag" className={styles.home}>
          {isLegacy ? 'parameters' : 'metadata.parameters'}
        </StatusPill>
        <Button variant="destructive" icon={<BinIcon />} onClick={remove}>
          Remove
        </Button>
      </footer>
    </div>
  );
}

/**
 * Serves as a callback ref. Being declared at module level it keeps one identity, so React calls
 * it on mount and not on each render; an inline function would select the text again after every
 * keystroke. React may pass null on unmount, hence the optional calls.
 */
const selectText = (input: HTMLInputElement | null) => {
  input?.focus();
  input?.select();
};

function NameField({ declared, code, isNew, onRenamed }: ParameterEditorProps) {
  const { name } = declared.decl;
  const { refusals, inputProps } = useNameDraft(name, (typed) => {
    // An emptied box makes no edit and raises no refusal, so the name can be cleared on the way to
    // typing another.
    if (typed === '') return [];
    // Connecting gets the first chance. If it yields a manifest, that one is stored as it is and
    // no rename is planned; otherwise the steps below run.
    const connected = connectParameter(code.manifest, code.uses, declared, typed);
    if (connected) {
      editManifest(() => connected);
      onRenamed(typed);
      return [];
    }
    // The plan takes the files as well as the manifest, because sources can mention the name too.
    // `declared` tells it which declaration is meant.
    const plan = planParameterRename(code.manifest, code.files, name, typed, declared);
    // All writes sit in this callback, so nothing is stored unless applyRenameCommit runs it. The
    // manifest goes first, then the text of each changed file, and the parent learns the new name
    // last, when both are in place. The plan's refusals are returned in either case and end up
    // under the field.
    applyRenameCommit(plan, ({ manifest, files }) => {
      const { setAssetText } = useProjectStore.getState();
      editManifest(() => manifest);
      for (const { id, text } of files) setAssetText(id, text);
      onRenamed(typed);
    });
    return plan.refusals;
  });
  // The first refusal becomes the field's own error and the others follow as paragraphs. With
  // none, `first` is undefined and the field shows no error.
  const [first, ...others] = refusals;
  return (
    <>
      <Field label="Name" hint="What your developer calls to set it." error={first}>
        <TextInput
          mono
          {...inputProps}
          ref={isNew ? selectText : undefined}
          className={styles.wide}
        />
      </Field>
      {others.map((refusal) => (
        <p key={refusal} className={styles.refusal}>
          {refusal}
        </p>
      ))}
    </>
  );
}

function UsageLines({ declared, code }: Pick<ParameterEditorProps, 'declared' | 'code'>) {
  const { name } = declared.decl;
  const { uses } = code;
  const usedBy = describeParameterUses(uses, name);
  // Uses and collisions are found by name, so declarations that share a name show the same ones.
  const collision = uses.collisions.find((one) => one.name === name);
  // Compared by pointer and not by name, so the warning belongs to this declaration and not to
  // another with the same name.
  const isUnbound = uses.unbound.some(({ pointer }) => pointer === declared.pointer);
  return (
    <div className={styles.usage}>
      <p>{usedBy ? `Used by ${usedBy}.` : 'Nothing in this filter uses it.'}</p>
      {isUnbound && (
        <p className={styles.warning}>
          No shader pass declares a uniform called “{name}”, so the SDK never registers it — the app
          cannot see or set it. Add a uniform of that name to a pass, or rename this to match one.
        </p>
      )}
      {collision && (
        <p className={styles.warning}>
          A reaction on pass “{collision.passId}” rewrites this uniform every frame, so anything the
          app sets is overwritten before the next draw.
        </p>
      )}
    </div>
  );
}
