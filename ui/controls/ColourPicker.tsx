/*
 * Shows the dialog in which a colour is chosen by area, hue slider, typed code, screen picker or
 * recent colours. The caller holds the colour: a control reports a code through `onChange`, and
 * the new `value` comes back to redraw the others. The area and the slider work in HSV and go
 * through `report`, which also remembers the unrounded colour behind its code. Escape and the
 * Cancel button both call `onCancel`.
 */
import { Pipette } from 'lucide-react';
import { useId, useState } from 'react';
import {
  formatHexColour,
  type HsvColour,
  hsvToRgb,
  parseHexColour,
  rgbToHsv,
} from '../../base/colour';
import { useEscapeDismissal } from '../dismissal';
import { icon } from '../icons/icon';
import { isLeft } from '../typedText';
import { Button } from './Button';
import styles from './ColourPicker.module.css';
import { getEyeDropper } from './eyeDropper';
import { IconButton } from './IconButton';
import { SaturationValueArea } from './SaturationValueArea';
import { Slider } from './Slider';
import { TextInput } from './TextInput';
import { Tooltip } from './Tooltip';

const EyedropperIcon = icon(Pipette, 15);
const maxRecents = 8;
const black: HsvColour = { h: 0, s: 0, v: 0 };

interface ColourPickerProps {
  /** As the filter has it, which may be no colour: as a mere `background` it could name a picture. */
  readonly value: string;
  /**
   * The controls report formatted codes, but a recent colour is passed on just as the list has it.
   */
  readonly onChange: (colour: string) => void;
  readonly onCommit: () => void;
  readonly onCancel: () => void;
  readonly recents: readonly string[];
}

/** Changes the colour live, and always shows what the caller has. */
export function ColourPicker(props: ColourPickerProps) {
  const { value, onChange, onCommit, onCancel, recents } = props;
  const titleId = useId();
  useEscapeDismissal('colourPicker', true, onCancel);

  // A step of a pale or dark colour can be too small for its code, and must still add up.
  const [reported, setReported] = useState({ code: '', hsv: black });
  // A value that can't be read as a colour puts the controls at black.
  const read = rgbToHsv(parseHexColour(value) ?? { r: 0, g: 0, b: 0 });
  // The remembered colour counts only while `value` is still the code made from it. A code typed
  // in the box or set by the caller differs, and is read afresh.
  const hsv = reported.code === value && read.s > 0 ? reported.hsv : read;
  const report = (next: HsvColour) => {
    const code = formatHexColour(hsvToRgb(next));
    // Kept with its code so that the next drawing can tell whether `value` still stands for this
    // colour.
    setReported({ code, hsv: next });
    onChange(code);
  };

  return (
    <div role="dialog" aria-labelledby={titleId} data-kelvra-overlay className={styles.picker}>
      <h2 id={titleId} className={styles.heading}>
        Choose a colour
      </h2>
      <SaturationValueArea hsv={hsv} onChange={report} />
      <div className={styles.controls}>
        <Slider
          aria-label="Hue"
          min={0}
          max={359}
          step={1}
          value={Math.min(Math.round(hsv.h), 359)}
          format={(degrees) => `${degrees} degrees`}
          onChange={(h) => report({ ...hsv, h })}
          className={styles.hue}
        />
        <div className={styles.entry}>
          <span className={styles.current} style={{ backgroundColor: value }} aria-hidden="true" />
          <HexBox value={value} onChange={onChange} />
          <ScreenPickerButton onPick={onChange} />
        </div>
        {recents.length > 0 && <RecentColours recents={recents} onChoose={onChange} />}
      </div>
      <footer className={styles.footer}>
        <Button variant="quiet" onClick={onCancel}>
          Cancel
        </Button>
        <Button variant="primary" onClick={onCommit}>
          Use this colour
        </Button>
      </footer>
    </div>
  );
}

interface HexBoxProps {
  readonly value: string;
  readonly onChange: (colour: string) => void;
}

/**
 * What is typed wins over `value` until the box is left. "#336" is reported as "#333366" while the
 * box goes on showing "#336".
 */
function HexBox({ value, onChange }: HexBoxProps) {
  // While typing, "#336" is on its way to a longer code: the box keeps it though the value is set.
  const [draft, setDraft] = useState<string | null>(null);
  return (
    <TextInput
      mono
      aria-label="Colour as a hex code"
      spellCheck={false}
      value={draft ?? value}
      className={styles.hex}
      onChange={({ target }) => {
        // Kept even when it is no colour yet, or half-typed codes would be undone at each key.
        setDraft(target.value);
        const colour = parseHexColour(target.value);
        // Unreadable text reports nothing, so the last good colour stands.
        if (colour) onChange(formatHexColour(colour));
      }}
      onBlur={(event) => isLeft(event) && setDraft(null)}
    />
  );
}

/**
 * Without an eyedropper the button stays in place, disabled, and its tooltip says why.
 */
function ScreenPickerButton({ onPick }: { readonly onPick: (colour: string) => void }) {
  // The function itself is passed, so React calls it for the first state and keeps the result over
  // later drawings.
  const [eyeDropper] = useState(getEyeDropper);

  const pick = async () => {
    // The author may think better of it, which the platform reports as a failure.
    const picked = await eyeDropper?.open().catch(() => null);
    // A cancelled pick arrives as null and ends here with nothing reported.
    const colour = picked && parseHexColour(picked.sRGBHex);
    if (colour) onPick(formatHexColour(colour));
  };

  return (
    <Tooltip
      text={eyeDropper ? 'Pick a colour off the picture' : 'This build has no screen picker'}
    >
      <IconButton label="Pick a colour off the picture" disabled={!eyeDropper} onClick={pick}>
        <EyedropperIcon />
      </IconButton>
    </Tooltip>
  );
}

interface RecentColoursProps {
  readonly recents: readonly string[];
  readonly onChoose: (colour: string) => void;
}

function RecentColours({ recents, onChoose }: RecentColoursProps) {
  // Recents come newest first, so the cut drops the oldest. Keys are positions, as the same colour
  // could be listed twice. Only `backgroundColor` is set, which can't load a picture.
  return (
    <div>
      <p className={styles.caption}>Used before</p>
      <div className={styles.recents}>
        {recents.slice(0, maxRecents).map((colour, index) => (
          <button
            key={index}
            type="button"
            aria-label={`Use ${colour}`}
            className={styles.recent}
            style={{ backgroundColor: colour }}
            onClick={() => onChoose(colour)}
          />
        ))}
      </div>
    </div>
  );
}
