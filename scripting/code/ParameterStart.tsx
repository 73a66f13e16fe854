/*
 * Picks the control for a parameter's start value by its kind: a switch, a text box, a hex colour
 * or a number field. Each of them writes `default` through the same patch. The colour control also
 * keeps a draft of the typed text, since the text and the stored channels are two forms of one
 * value.
 */
import { useState } from 'react';
import { asList, finiteOr, stringOr } from '../../base/json';
import { hexToRgb, rgbToHex } from '../../document/parameters/rgbHex';
import { ExactNumberField } from '../../ui/controls/ExactNumberField';
import { Field } from '../../ui/controls/Field';
import { Switch } from '../../ui/controls/Switch';
import { TextInput } from '../../ui/controls/TextInput';
import { isLeft } from '../../ui/typedText';
import styles from './CodePanel.module.css';
import { numberStep, type ParameterFieldProps } from './ParameterRange';

/** What the value is until an app sets it. */
export function ParameterStart(props: ParameterFieldProps) {
  return (
    <Field label="Starts at">
      <StartControl {...props} />
    </Field>
  );
}

function StartControl({ decl, patch }: ParameterFieldProps) {
  const { type, default: start, min, max } = decl;
  switch (type) {
    case 'bool':
      return (
        <Switch
          aria-label="Starts on"
          aria-labelledby={undefined}
          checked={Boolean(start)}
          onChange={(isOn) => patch({ default: isOn })}
        />
      );
    case 'string':
      return (
        <TextInput
          value={stringOr(start)}
          placeholder="empty"
          onChange={({ target }) => patch({ default: target.value })}
          className={styles.wide}
        />
      );
    // Vectors are edited as colours, whatever the filter uses them for.
    case 'vec2':
    case 'vec3':
    case 'vec4':
      return <ColourStart decl={decl} patch={patch} />;
  }
  // Reached by float, int and any kind without a case above. A start that is not a finite number
  // is shown as 0, and stays as it is until edited.
  const value = finiteOr(start, 0);
  // Half a range sets no limits: with a min of 0 and no max, both props are undefined.
  const isBounded = typeof min === 'number' && typeof max === 'number';
  return (
    <ExactNumberField
      value={value}
      step={finiteOr(decl.step, numberStep(type))}
      min={isBounded ? min : undefined}
      max={isBounded ? max : undefined}
      onChange={(next) => patch({ default: next })}
      className={styles.number}
    />
  );
}

function ColourStart({ decl, patch }: ParameterFieldProps) {
  const { type, default: start } = decl;
  // With no start value the box shows white as a proposal, while the swatch gets no background, so
  // an unset colour can be told from a white one.
  const code = Array.isArray(start) ? rgbToHex(start) : '#FFFFFF';
  // Half a code is a colour, too: shown back, it would fill up under the author's hands.
  const [typed, setTyped] = useState<string | null>(null);
  // Stores the colour on each keystroke. The draft keeps the text as it was typed until the box is
  // left; after that the stored colour is shown again.
  const write = (text: string) => {
    setTyped(text);
    const [red, green, blue] = hexToRgb(text);
    // The hex text carries no alpha, so a vec4 keeps the fourth value it has: 0.5 survives a new
    // colour, and with none stored it becomes 1. A vec2 drops blue.
    const channels = {
      vec2: [red, green],
      vec3: [red, green, blue],
      vec4: [red, green, blue, finiteOr(asList(start)[3], 1)],
    };
    // The cast relies on StartControl, which mounts this control only for the three vector kinds.
    patch({ default: channels[type as keyof typeof channels] });
  };
  return (
    <>
      <span
        aria-hidden
        className={styles.swatch}
        style={{ background: Array.isArray(start) ? code : undefined }}
      />
      <TextInput
        mono
        aria-label="Colour"
        aria-labelledby={undefined}
        spellCheck={false}
        value={typed ?? code}
        onChange={({ target }) => write(target.value)}
        onBlur={(event) => isLeft(event) && setTyped(null)}
        className={styles.hex}
      />
    </>
  );
}
