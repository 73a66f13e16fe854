/*
 * Lists the values declared on a shader draft, with a way to remove one and a button that asks for
 * another. No state is kept here: the draft arrives as a prop, a removal goes out through onEdit
 * as a function from the current draft to the next, and adding is left to the parent. Clashes are
 * worked out again on each render and shown in two places, as a pill on the row concerned and as a
 * message below the list.
 */
import { Plus, X } from 'lucide-react';
import { Button } from '../../ui/controls/Button';
import { IconButton } from '../../ui/controls/IconButton';
import { StatusPill } from '../../ui/controls/StatusPill';
import { icon } from '../../ui/icons/icon';
import { SectionLabel } from '../../ui/modal/SectionLabel';
import { ToneBadge } from '../../ui/modal/ToneBadge';
import type { EditDraft } from '../draft/draftEdits';
import { shaderFilePath } from '../draft/draftNames';
import type { ShaderDraft } from '../draft/shaderDraft';
import { runtimeBoundValueClashes } from '../draft/valueClashes';
import { glslTypeOfKind, kindLabel } from '../draft/valueKinds';
import { valueSummary } from '../draft/valueText';
import styles from './DraftValues.module.css';

interface DraftValuesProps {
  readonly draft: ShaderDraft;
  readonly onEdit: EditDraft;
  /**
   * Carries no value, as it is just a request; the new value comes back later as part of a changed
   * draft.
   */
  readonly onAddValue: () => void;
}

const PlusIcon = icon(Plus, 14);
const RemoveIcon = icon(X, 14);

export function DraftValues({ draft, onEdit, onAddValue }: DraftValuesProps) {
  const { values, attach } = draft;
  // The attach point is part of the question, so the same list of values may clash at one place
  // and not at another. Each clash carries the valueId that ties it to its row.
  const clashes = runtimeBoundValueClashes(values, attach);
  // Filters the values of the draft handed to the callback, not those of this render, so two quick
  // removals both take effect. Matching is by id; an id that is already gone leaves the list with
  // the same entries.
  const remove = (id: string) =>
    onEdit((current) => ({
      ...current,
      values: current.values.filter((value) => value.id !== id),
    }));
  return (
    <section className={styles.values}>
      <SectionLabel aside={attach === 'mask' && <ToneBadge tone="gate">Contract v2</ToneBadge>}>
        Tweakable values
      </SectionLabel>
      {values.length === 0 ? (
        <p className={styles.text}>
          This starter declares none. Add one if you want a slider on the layer.
        </p>
      ) : (
        <ul className={styles.list}>
          {values.map((value) => (
            <li key={value.id} className={styles.value}>
              <span className={styles.name}>{value.name}</span>
              <code className={styles.type}>{glslTypeOfKind(value.kind)}</code>
              <span className={styles.summary}>{valueSummary(value)}</span>
              {clashes.some(({ valueId }) => valueId === value.id) && (
                <StatusPill tone="error">name taken by the runtime</StatusPill>
              )}
              {value.appPublic && <StatusPill shape="tag">app</StatusPill>}
              {value.reactionDrivable && <StatusPill shape="tag">reaction</StatusPill>}
              <IconButton label={`Remove ${value.name}`} onClick={() => remove(value.id)}>
                <RemoveIcon />
              </IconButton>
            </li>
          ))}
        </ul>
      )}
      {clashes.map(({ valueId, message }) => (
        <p key={valueId} className={styles.clash}>
          {message}
        </p>
      ))}
      <Button icon={<PlusIcon />} onClick={onAddValue}>
        Add a value
      </Button>
      {values.length > 0 && (
        <p className={styles.text}>
          {values.map(({ kind, name }) => `${kindLabel(kind)} ${name}`).join(' · ')} — written into{' '}
          {shaderFilePath(draft)}’s header when it compiles.
        </p>
      )}
    </section>
  );
}
