/*
 * Shows one control for the starting value of a new shader value and picks it by the kind in the
 * form. Nothing is stored here: the value shown is worked out from the form on each render, and an
 * edit goes up through onChange, so the parent has to put it back into the form for the control to
 * follow. A texture gets a hint with nothing to edit.
 */
import type { Vec2 } from '../../document/filterManifest';
import { NumberField } from '../../ui/controls/NumberField';
import { SegmentedControl } from '../../ui/controls/SegmentedControl';
import { TextInput } from '../../ui/controls/TextInput';
import { formatValueNumber } from '../draft/valueText';
import styles from './AddValueDialog.module.css';
import { hexColourHint, isHexColour, type NewValueForm, startOf } from './newValue';

interface StartingValueEditorProps {
  readonly form: NewValueForm;
  /**
   * Takes the bare value, not a form. Its shape has to fit the current kind: a boolean, a hex
   * text, a pair or a number.
   */
  readonly onChange: (value: NewValueForm['value']) => void;
}

/**
 * The segmented control works with string items, so the boolean is turned into 'on' or 'off' for
 * display and back again on change.
 */
const offAndOn = [
  { value: 'off', label: 'Off' },
  { value: 'on', label: 'On' },
];

/** What a new value starts at, in the control of its kind. */
export function StartingValueEditor({ form, onChange }: StartingValueEditorProps) {
  const { kind, min, max, step } = form;
  // Shows the number as startOf limits it, not as the form holds it. With a stored 0.5 and a range
  // of 2 to 8 the field shows 2, while the form keeps 0.5 until the user edits.
  const value = startOf(form);
  switch (kind) {
    case 'bool':
      return (
        <SegmentedControl
          aria-label="Starts on or off"
          items={offAndOn}
          value={value ? 'on' : 'off'}
          onChange={(next) => onChange(next === 'on')}
        />
      );
    case 'colour':
      return <ColourStart text={String(value)} onChange={onChange} />;
    case 'vec2': {
      // The cast relies on kind and value changing together, as withKind does; nothing is checked
      // at runtime. An edit of one axis sends a new pair with the other axis carried over.
      const [x, y] = value as Vec2;
      return (
        <div className={styles.numbers}>
          <NumberField
            className={styles.number}
            aria-label="x"
            prefix="x"
            step={0.01}
            value={x}
            onChange={(next) => onChange([next, y])}
          />
          <NumberField
            className={styles.number}
            aria-label="y"
            prefix="y"
            step={0.01}
            value={y}
            onChange={(next) => onChange([x, next])}
          />
        </div>
      );
    }
    // Offers no way to call onChange, in keeping with validateNewValue, which refuses this kind.
    case 'texture':
      return (
        <div className={styles.image}>
          <span className={styles.none}>none yet — the app can set it at runtime</span>
          <p className={styles.text}>
            Point it at a file in the inputs list; it is added there so the sampler order stays in
            one place.
          </p>
        </div>
      );
    default: {
      // Kinds without a case of their own end up here and are read as numbers. For an int the edit
      // is rounded before it is reported, so 2.6 arrives as 3.
      const number = Number(value);
      return (
        <div className={styles.numbers}>
          <NumberField
            className={styles.number}
            aria-label="Starting value"
            min={min}
            max={max}
            step={step}
            value={number}
            onChange={(next) => onChange(kind === 'int' ? Math.round(next) : next)}
          />
          <span className={styles.text}>{formatValueNumber(number, kind)}</span>
        </div>
      );
    }
  }
}

/**
 * Passes on whatever is typed, even when it is no colour yet. Holding back incomplete text would
 * make it impossible to type a colour digit by digit, since the field shows what the form holds.
 */
function ColourStart({ text, onChange }: { text: string; onChange: (text: string) => void }) {
  // Decides the swatch, the invalid mark and the hint together. '#4CC2F' has five digits, so the
  // swatch stays unpainted and the hint appears until the sixth is typed.
  const isColour = isHexColour(text);
  return (
    <div className={styles.numbers}>
      <span
        aria-hidden
        className={styles.swatch}
        style={{ background: isColour ? text : undefined }}
      />
      <TextInput
        mono
        aria-label="Colour, as hex"
        spellCheck={false}
        className={styles.hex}
        invalid={!isColour}
        value={text}
        onChange={(event) => onChange(event.target.value)}
      />
      {!isColour && <span className={styles.error}>{hexColourHint}</span>}
    </div>
  );
}
