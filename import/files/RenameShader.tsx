/*
 * A small form that gives a shader file a new name. The typed text goes to the project store,
 * which decides whether it will do. A refusal keeps the form open with its text and the reason,
 * while success tells the parent first and then shows a toast with the name the store settled on.
 */
import { type FormEvent, type KeyboardEvent, useState } from 'react';
import type { ProjectAsset } from '../../document/projectRecord';
import { useProjectStore } from '../../document/store/projectStore';
import { Button } from '../../ui/controls/Button';
import { Field } from '../../ui/controls/Field';
import { TextInput } from '../../ui/controls/TextInput';
import { toast } from '../../ui/notices/toast';
import { reveal } from '../../ui/reveal';
import styles from './FilesPanel.module.css';

interface RenameShaderProps {
  readonly asset: ProjectAsset;
  readonly onClose: () => void;
  readonly onRenamed: () => void;
}

/**
 * Kept outside the component so that the ref stays the same function. An inline one would run
 * after every keystroke and select the text again.
 */
const selectAll = (input: HTMLInputElement | null) => input?.select();

export function RenameShader({ asset, onClose, onRenamed }: RenameShaderProps) {
  const [name, setName] = useState(asset.name);
  const [error, setError] = useState('');

  const submit = (event: FormEvent) => {
    // Without this the browser would submit the form itself and load the page anew.
    event.preventDefault();
    const renamed = useProjectStore.getState().renameShaderFile(asset.id, name);
    if (!renamed.ok) {
      setError(renamed.error || 'The shader could not be renamed.');
      return;
    }
    onRenamed();
    toast.success('Shader file renamed', renamed.fileName);
  };
  const closeOnEscape = (event: KeyboardEvent) => {
    // While an input method is composing, Escape belongs to it and must not close the form.
    if (event.key !== 'Escape' || event.nativeEvent.isComposing) return;
    event.preventDefault();
    onClose();
  };

  return (
    <form ref={reveal} className={styles.card} onSubmit={submit} onKeyDown={closeOnEscape}>
      <Field
        label="Shader filename"
        layout="stacked"
        error={error}
        hint="Studio keeps the file in its current package folder and updates every shader reference."
      >
        <TextInput
          ref={selectAll}
          spellCheck={false}
          value={name}
          onChange={(event) => {
            setName(event.target.value);
            // The reason was about the earlier text, so it goes with the first edit.
            setError('');
          }}
        />
      </Field>
      <div className={styles.buttons}>
        <Button variant="quiet" onClick={onClose}>
          Cancel
        </Button>
        <Button variant="primary" type="submit">
          Rename file
        </Button>
      </div>
    </form>
  );
}
