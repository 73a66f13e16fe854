/*
 * Converts between colours stored as three fractions and the hex text a colour picker works with,
 * and draws a field that shows both. The stored triple stays the source: the code and the printed
 * channels are derived from it on each render.
 */
import { parseHexColour, unitRgbToHex } from '../../../base/colour';
import type { Vec3 } from '../../../base/json';
import { ColourField } from '../../../ui/controls/ColourField';
import { useExactColour } from '../../../ui/controls/exactColour';
import { Field } from '../../../ui/controls/Field';
import { roundToDecimals } from '../../../ui/controls/snapToStep';
import styles from './MaterialFxPanel.module.css';

/**
 * A missing colour is shown as black, through the default for undefined.
 */
export const rgbArrayToHex = ([r, g, b]: Vec3 = [0, 0, 0]): string => unitRgbToHex(r, g, b);

export function hexToRgbArray(text: string): Vec3 {
  // Takes exactly six hex digits, with or without # and outer spaces. Anything else, the short
  // form "#fff" included, ends as [0, 0, 0].
  const colour = /^\s*#?[\da-f]{6}\s*$/i.test(text) ? parseHexColour(text) : null;
  // Goes from 0–255 to 0–1 with three decimals: "#ff8000" becomes [1, 0.502, 0], as 128 / 255 is
  // 0.50196. A missing channel counts as 0.
  const channel = (value = 0) => roundToDecimals(value / 255, 3);
  return [channel(colour?.r), channel(colour?.g), channel(colour?.b)];
}

interface FloatColorFieldProps {
  readonly label: string;
  readonly value: Vec3 | undefined;
  readonly onChange: (value: Vec3) => void;
}

/** A colour that is stored as three numbers from 0 to 1. */
export function FloatColorField({ label, value, onChange }: FloatColorFieldProps) {
  const code = rgbArrayToHex(value).toUpperCase();
  // Gets the stored triple along with its hex code, because the code is coarser: several triples
  // can share one.
  const change = useExactColour({ stored: value, code, parse: hexToRgbArray, onChange });
  const channels = (value ?? [0, 0, 0]).map((channel) => channel.toFixed(2));
  return (
    <Field label={label}>
      <div className={styles.colour}>
        <ColourField label={label} value={code} onChange={change} />
        <span className={styles.channels}>[{channels.join(', ')}]</span>
      </div>
    </Field>
  );
}
