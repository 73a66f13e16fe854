/*
 * Edits one bone chain: its name, its bones and its three numbers. Each edit builds a new group
 * from the current one and hands it to onChange, so the group itself is never changed in place.
 * Bones come in as typed text, which is parsed here, or as a dropped card, which goes to
 * onDropBone because the parent does the appending. The card keeps only passing state: whether
 * something is dragged over it, and the text being typed.
 */
import { type DragEvent, useRef, useState } from 'react';
import { Button } from '../../../ui/controls/Button';
import { Field } from '../../../ui/controls/Field';
import { NumberInput } from '../../../ui/controls/NumberInput';
import { TextInput } from '../../../ui/controls/TextInput';
import { useFocusHandover } from '../../../ui/focusHandover';
import { isLeft } from '../../../ui/typedText';
import styles from './PhysicsPanel.module.css';
import { type PhysicsBoneGroup, parseBoneList } from './physicsConfig';

interface PhysicsChainCardProps {
  readonly group: PhysicsBoneGroup;
  /**
   * Set while physics is off for the model; it locks the inputs and also makes the card refuse
   * drops.
   */
  readonly disabled: boolean;
  readonly onChange: (group: PhysicsBoneGroup) => void;
  readonly onRemove: () => void;
  /**
   * Called when the name field gets focus, which makes this chain the target for clicks on bone
   * cards.
   */
  readonly onSelect: () => void;
  readonly onDropBone: (bone: string) => void;
}

/** Shown for a missing value, but written only once the author changes it. */
const numbers = [
  { member: 'stiffness', label: 'Stiffness', fallback: 1 },
  { member: 'damping', label: 'Damping', fallback: 1 },
  { member: 'limit', label: 'Limit°', fallback: 20 },
] as const;

/** One chain of bones, and how it swings. */
export function PhysicsChainCard(props: PhysicsChainCardProps) {
  const { group, disabled, onChange, onRemove, onSelect, onDropBone } = props;
  const { name, bones } = group;
  // Dragleave bubbles up from the children too, so only one from the fieldset itself clears this.
  // Moving from the fieldset onto a child does clear it, but the next dragover sets it again.
  const [isOver, setOver] = useState(false);
  const card = useRef<HTMLFieldSetElement>(null);
  useFocusHandover(card);

  const dragOver = (event: DragEvent) => {
    // Leaving the event alone is what refuses the drop, as an element takes no drop unless its
    // dragover is cancelled.
    if (disabled) return;
    event.preventDefault();
    event.dataTransfer.dropEffect = 'copy';
    setOver(true);
  };
  const drop = (event: DragEvent) => {
    // Keeps the browser from handling the drop itself, such as inserting the text into the input
    // under the pointer.
    event.preventDefault();
    // The bone is dealt with here, so handlers further up must not see the same drop.
    event.stopPropagation();
    setOver(false);
    // Dragged data can be read in the drop event but not during dragover, so the name is first
    // known here. It is empty when the drag carries no text, and the panel's addBone ignores that.
    if (!disabled) onDropBone(event.dataTransfer.getData('text/plain'));
  };
  return (
    <fieldset
      ref={card}
      aria-label={name || 'Chain'}
      data-over={isOver}
      className={styles.chain}
      onDragOver={dragOver}
      onDragLeave={(event) => event.target === event.currentTarget && setOver(false)}
      onDrop={drop}
    >
      <div className={styles.heading}>
        <TextInput
          aria-label="Chain name"
          placeholder="Chain name"
          disabled={disabled}
          value={name}
          onFocus={onSelect}
          onChange={(event) => onChange({ ...group, name: event.target.value })}
        />
        <Button variant="quiet" disabled={disabled} onClick={onRemove}>
          Remove
        </Button>
      </div>
      <BoneListField
        bones={bones}
        disabled={disabled}
        onChange={(next) => onChange({ ...group, bones: next })}
      />
      {bones.length === 0 && <span className={styles.note}>Drop bone cards here</span>}
      <ul className={styles.bones}>
        {bones.map((bone, index) => (
          <BoneChip
            key={index}
            bone={bone}
            disabled={disabled}
            onRemove={() => onChange({ ...group, bones: bones.toSpliced(index, 1) })}
          />
        ))}
      </ul>
      <div className={styles.numbers}>
        {numbers.map(({ member, label, fallback }) => (
          <Field key={member} layout="stacked" label={label}>
            <NumberInput
              placeholder={label}
              disabled={disabled}
              value={group[member] ?? fallback}
              onChange={(value) => onChange({ ...group, [member]: value })}
            />
          </Field>
        ))}
      </div>
    </fieldset>
  );
}

interface BoneChipProps {
  readonly bone: string;
  readonly disabled: boolean;
  /**
   * The parent removes by position, so when a bone is listed twice only the clicked entry goes.
   */
  readonly onRemove: () => void;
}

function BoneChip({ bone, disabled, onRemove }: BoneChipProps) {
  const chip = useRef<HTMLLIElement>(null);
  // Each chip registers itself, so that focus can pass to another one when it is removed while its
  // button is focused.
  useFocusHandover(chip);
  return (
    <li ref={chip} className={styles.chip}>
      {bone}
      <button type="button" aria-label={`Remove ${bone}`} disabled={disabled} onClick={onRemove}>
        ×
      </button>
    </li>
  );
}

interface BoneListFieldProps {
  readonly bones: readonly string[];
  readonly disabled: boolean;
  readonly onChange: (bones: readonly string[]) => void;
}

/** Keeps what is being typed: a comma at the end names no bone yet, but must not vanish. */
function BoneListField({ bones, disabled, onChange }: BoneListFieldProps) {
  // Null means nobody is typing and the field shows the bones. Otherwise it holds the raw text,
  // which wins over the bones until the field is left.
  const [draft, setDraft] = useState<string | null>(null);
  // The tidy form: after typing "Ear.L, " the list is just Ear.L, and showing this text at once
  // would swallow the comma.
  const text = bones.join(', ');
  return (
    <Field layout="stacked" label="Affected bones (comma separated)">
      <TextInput
        placeholder="Ear.L, EarTip.L"
        disabled={disabled}
        value={draft ?? text}
        onFocus={() => setDraft(draft ?? text)}
        onBlur={(event) => isLeft(event) && setDraft(null)}
        onChange={(event) => {
          // Both are needed on each keystroke: the draft keeps the text exactly as typed, while
          // the parsed list updates the chips below at once.
          setDraft(event.target.value);
          onChange(parseBoneList(event.target.value));
        }}
      />
    </Field>
  );
}
