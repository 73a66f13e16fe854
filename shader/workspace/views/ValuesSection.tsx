/*
 * Shows the values stored for the open shader as cards, with any clash warnings under the value
 * they concern, and lets the author add one through a dialog. The section keeps only whether the
 * dialog is open. A new value goes through editWiring into the project store, and the card appears
 * when the shader prop comes back with it.
 */
import { useState } from 'react';
import { Button } from '../../../ui/controls/Button';
import { StatusPill } from '../../../ui/controls/StatusPill';
import { SectionLabel } from '../../../ui/modal/SectionLabel';
import { toast } from '../../../ui/notices/toast';
import type { ShaderValue } from '../../draft/shaderDraft';
import { runtimeBoundValueClashes } from '../../draft/valueClashes';
import { valueSummary } from '../../draft/valueText';
import { AddValueDialog } from '../../wizard/AddValueDialog';
import type { EditedShader } from '../editedShader';
import { storedValues } from '../shaderValues';
import { addValue } from '../wiring';
import { editWiring } from './editWiring';
import styles from './ShaderSidePanel.module.css';

export function ValuesSection({ shader }: { readonly shader: EditedShader }) {
  const { asset, attach, orphan } = shader.entry;
  // The dialog is mounted only while this is true, so each opening starts with a fresh form.
  const [isAdding, setAdding] = useState(false);
  // The mask placement alone gets the 'Contract v2' label, and the dialog is told the same through
  // contractV2.
  const isMask = attach === 'mask';
  const values = storedValues(shader);
  // Checked over all values together, then matched to the cards by value id. One value can carry
  // several messages, and their texts serve as keys, so two equal ones on a card would collide.
  const clashes = runtimeBoundValueClashes(values, attach);

  const add = (value: ShaderValue) => {
    // Closes the dialog for both outcomes, so after the texture notice the author is back at the
    // panel, where the inputs are.
    setAdding(false);
    // A texture is turned away with a notice and nothing is written; other kinds are stored at
    // once.
    if (value.kind === 'texture') {
      toast.info(
        'Add the image under “Inputs”',
        'A shader reads images there, not among its values.',
      );
    } else editWiring(asset.id, addValue(value));
  };

  return (
    <section className={styles.section}>
      <SectionLabel aside={isMask && 'Contract v2'}>Tweakable values</SectionLabel>
      {values.length === 0 && (
        <p className={styles.text}>
          This starter declares none. Add one and it becomes a slider on the layer.
        </p>
      )}
      {values.map((value, place) => (
        <div key={place} className={styles.card}>
          <div className={styles.head}>
            <span className={styles.name}>{value.name}</span>
            <span className={styles.symbol}>{value.glslType}</span>
            {value.appPublic && <StatusPill shape="tag">app</StatusPill>}
          </div>
          <span className={styles.text}>{valueSummary(value)}</span>
          {clashes
            .filter(({ valueId }) => valueId === value.id)
            .map(({ message }) => (
              <p key={message} className={styles.clash}>
                {message}
              </p>
            ))}
        </div>
      ))}
      <Button
        disabled={orphan}
        disabledReason={
          orphan
            ? 'This file is not referenced by a pass, so there is nowhere to write a value.'
            : undefined
        }
        onClick={() => setAdding(true)}
      >
        Add a value
      </Button>
      {isAdding && (
        <AddValueDialog
          existing={values}
          attach={attach}
          contractV2={isMask}
          onAdd={add}
          onClose={() => setAdding(false)}
        />
      )}
    </section>
  );
}
