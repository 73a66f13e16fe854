/*
 * Holds the typed text in local state and hands it to the view: Enter and a blur that isLeft
 * accepts save it, while Escape passes null, which ends renaming with the old title kept.
 */
import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import type { LayerStackRow } from '../../document/stack/layerStackRow';
import { TextInput } from '../../ui/controls/TextInput';
import { isLeft, reportsLate } from '../../ui/typedText';
import styles from './LayerRow.module.css';
import { useLayersView } from './layersView';

/** The box in which a layer is renamed. Its keys are its own. */
export function LayerNameInput({ row }: { readonly row: LayerStackRow }) {
  const view = useLayersView();
  const input = useRef<HTMLInputElement>(null);
  const [name, setName] = useState(row.title);
  useEffect(() => {
    input.current?.focus();
    input.current?.select();
  }, []);

  const handleKey = (event: KeyboardEvent) => {
    event.stopPropagation();
    if (event.key !== 'Enter' && event.key !== 'Escape') return;
    // Renaming has to end before the focus moves: when view.focus makes the box lose the focus,
    // finishRenaming finds renamingId already cleared and returns at once, so Escape does not save
    // the text after all.
    view.finishRenaming(row, event.key === 'Enter' ? name : null);
    view.focus(row.id);
  };

  return (
    <TextInput
      {...reportsLate}
      ref={input}
      aria-label={`Rename ${row.title}`}
      maxLength={80}
      value={name}
      className={styles.name}
      onChange={({ target }) => setName(target.value)}
      onBlur={(event) => (isLeft(event) ? view.finishRenaming(row, name) : view.rename(row, name))}
      onKeyDown={handleKey}
    />
  );
}
