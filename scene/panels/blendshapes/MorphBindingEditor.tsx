/*
 * Edits which blendshapes drive each morph and with what weight, without keeping a copy of the
 * bindings. A row hands its changed binding to its card, the card builds a new list for the morph,
 * and the editor puts that list into a new map for onChange. The result is seen only once the
 * parent passes the new map back as a prop. The filter text is the one piece of local state, and
 * it narrows the cards but not auto-binding.
 */
import { useMemo, useRef, useState } from 'react';
import { blendshapeNames } from '../../../scripting/triggers/blendshapeNames';
import { Button } from '../../../ui/controls/Button';
import { NumberInput } from '../../../ui/controls/NumberInput';
import { SearchField } from '../../../ui/controls/SearchField';
import { Select } from '../../../ui/controls/Select';
import { useFocusHandover } from '../../../ui/focusHandover';
import { matchArkitBlendshape } from '../../models/morphNames';
import {
  type MorphBinding,
  type MorphBindings,
  makeMorphBinding,
  morphBindingSource,
  morphBindingWeight,
  withMorphBindings,
} from '../../rig/morphBindings';
import styles from './MorphBindingEditor.module.css';

interface MorphBindingEditorProps {
  readonly morphNames: readonly string[];
  readonly bindings: MorphBindings;
  /** Gets the whole new map. */
  readonly onChange: (bindings: MorphBindings) => void;
}

/** Which face blendshapes drive each of a model's morph targets, and how strongly. */
export function MorphBindingEditor({ morphNames, bindings, onChange }: MorphBindingEditorProps) {
  const [filter, setFilter] = useState('');
  // Collects the morphs that have no entry of their own but whose name matches a blendshape, as
  // pairs ready for Object.fromEntries. A morph with an entry is skipped, so auto-binding never
  // overwrites existing choices. Object.hasOwn matters because a model may name a morph
  // "constructor", which a plain lookup would find on the prototype.
  const unbound = useMemo(
    () =>
      morphNames.flatMap((morph) => {
        const match = Object.hasOwn(bindings, morph) ? undefined : matchArkitBlendshape(morph);
        return match ? [[morph, [match]] as const] : [];
      }),
    [morphNames, bindings],
  );
  // Has to stay below the hooks, which must run in the same order on every render.
  if (morphNames.length === 0) {
    return (
      <p className={styles.note}>
        This model has no morph targets (blendshapes). Export it with shape keys to drive
        expressions.
      </p>
    );
  }
  // An empty filter is part of every name, so it shows all the morphs.
  const wanted = filter.trim().toLowerCase();
  return (
    <div className={styles.editor}>
      <div className={styles.header}>
        <span>
          {morphNames.length} morphs · {Object.keys(bindings).length} bound
        </span>
        {unbound.length > 0 && (
          <Button
            title="Bind every morph whose name matches an ARKit blendshape"
            onClick={() => onChange({ ...bindings, ...Object.fromEntries(unbound) })}
          >
            Auto-bind {unbound.length}
          </Button>
        )}
      </div>
      <SearchField
        label="Filter morphs"
        placeholder="Filter morphs…"
        value={filter}
        onChange={setFilter}
      />
      {morphNames
        .filter((morph) => morph.toLowerCase().includes(wanted))
        .map((morph) => (
          <MorphCard
            key={morph}
            morph={morph}
            bound={(Object.hasOwn(bindings, morph) && bindings[morph]) || []}
            onChange={(bound) => onChange(withMorphBindings(bindings, morph, bound))}
          />
        ))}
    </div>
  );
}

/**
 * Built once for the module, since every card offers the same options.
 */
const sources = blendshapeNames.map((name) => ({ value: name, label: name }));

interface MorphCardProps {
  readonly morph: string;
  readonly bound: readonly MorphBinding[];
  readonly onChange: (bound: readonly MorphBinding[]) => void;
}

/**
 * Treats the bound list as read-only: with, toSpliced and the spread each make a copy, so the map
 * held by the parent is never changed in place.
 */
function MorphCard({ morph, bound, onChange }: MorphCardProps) {
  const match = matchArkitBlendshape(morph);
  // Serves both the suggestion button and the select. A source already in the list is ignored, so
  // neither can add it twice; a new one is stored as its bare name, with no weight written.
  const add = (source: string) => {
    if (!bound.some((binding) => morphBindingSource(binding) === source)) {
      onChange([...bound, source]);
    }
  };
  return (
    <section aria-label={morph} className={styles.card}>
      <div className={styles.header}>
        <strong>{morph}</strong>
        {bound.length === 0 && match && (
          <Button title={`Auto: ${match}`} onClick={() => add(match)}>
            + {match}
          </Button>
        )}
      </div>
      <ul>
        {bound.map((binding, index) => (
          <BindingRow
            key={index}
            binding={binding}
            onChange={(next) => onChange(bound.with(index, next))}
            onRemove={() => onChange(bound.toSpliced(index, 1))}
          />
        ))}
      </ul>
      <Select
        aria-label={`Add a source to ${morph}`}
        placeholder="+ add source…"
        value={undefined}
        options={sources}
        onChange={add}
      />
    </section>
  );
}

interface BindingRowProps {
  readonly binding: MorphBinding;
  readonly onChange: (binding: MorphBinding) => void;
  readonly onRemove: () => void;
}

/**
 * Shows one source with its weight. A new weight yields a whole new binding made from the same
 * source, and the card puts it at the same index, so the order of the list holds.
 */
function BindingRow({ binding, onChange, onRemove }: BindingRowProps) {
  const row = useRef<HTMLLIElement>(null);
  useFocusHandover(row);
  const source = morphBindingSource(binding);
  return (
    <li ref={row} className={styles.binding}>
      <span className={styles.source}>{source}</span>
      <NumberInput
        aria-label={`Weight of ${source}`}
        title="Weight multiplier"
        className={styles.weight}
        min={0}
        value={morphBindingWeight(binding)}
        onChange={(weight) => onChange(makeMorphBinding(source, weight))}
      />
      <button
        type="button"
        title="Remove source"
        aria-label={`Remove ${source}`}
        className={styles.remove}
        onClick={onRemove}
      >
        ✕
      </button>
    </li>
  );
}
