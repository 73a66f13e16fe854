/*
 * Draws a slider with a text box, both of which report numbers to the caller, who holds the value.
 * The track follows the mouse in whole steps, while the box reports what was typed on Enter or
 * when it loses the focus. A press on the track stores the box's text, and that stored text also
 * marks the drag as active until the button is released.
 */
import { type KeyboardEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import { isLeft, reportsLate } from '../typedText';
import styles from './ControlSlider.module.css';
import { readLeadingNumber } from './numberEntry';
import { roundToDecimals } from './snapToStep';
import { useTypedDraft } from './typedDraft';

interface ControlSliderProps {
  readonly label: string;
  readonly value: number;
  readonly onChange: (value: number) => void;
  readonly min?: number;
  readonly max?: number;
  /** The grid of values starts at 0, not at `min`. */
  readonly step?: number;
  readonly unit?: string;
  readonly disabled?: boolean;
}

/** The classic editor's slider, whose box takes values between its steps. */
export function ControlSlider(props: ControlSliderProps) {
  const { label, value, onChange, unit, disabled = false } = props;
  const { min = -100, max = 100, step = 0.1 } = props;
  const trackRef = useRef<HTMLDivElement>(null);
  /** The box keeps its text while the knob is dragged. */
  const [textAtPress, setTextAtPress] = useState<string | null>(null);

  const clamp = (number: number) => Math.min(Math.max(number, min), max);
  const draft = useTypedDraft(value);
  const shown = boxText(value, step);
  // Text held during a drag comes first, then what is being typed, then the rounded value.
  const text = textAtPress ?? draft.text ?? shown;

  // A quarter of the way along a track from -100 to 100 gives -50.
  const setFromX = (x: number) => {
    const { left, width } = trackRef.current?.getBoundingClientRect() ?? { left: 0, width: 0 };
    // A track without width has no positions, and dividing by it would give no usable number.
    if (width === 0) return;
    const along = Math.min(Math.max((x - left) / width, 0), 1);
    // Clamped after rounding, as the nearest step can lie outside: with a maximum of 10 and steps
    // of 4, the right end rounds to 12 and is cut to 10.
    onChange(clamp(Math.round((min + along * (max - min)) / step) * step));
  };
  useMouseDrag(textAtPress !== null, setFromX, () => setTextAtPress(null));

  const commit = (isDone: boolean) => {
    // Leaving the box must not store the few decimals that it shows.
    const typed = draft.isNew && text !== shown ? readLeadingNumber(text) : undefined;
    // Another way to write the same value stays as it is.
    if (isDone && (typed === undefined || clamp(typed) !== value)) draft.clear();
    else draft.tell(text);
    // Typed numbers are clamped but not rounded to a step: 250 becomes 100 by default, while 0.123
    // stays.
    if (typed !== undefined) onChange(clamp(typed));
  };

  // With the default range, a value of 25 puts the knob at 62.5%.
  const at = `${((value - min) / (max - min)) * 100}%`;
  return (
    <div className={styles.control}>
      <div className={styles.top}>
        <span className={styles.label}>{label}</span>
        <input
          {...reportsLate}
          type="text"
          inputMode="decimal"
          aria-label={label}
          value={text}
          disabled={disabled}
          className={styles.box}
          onChange={(event) => draft.type(event.target.value)}
          onBlur={(event) => commit(isLeft(event))}
          onKeyDown={(event: KeyboardEvent) => {
            if (event.key === 'Enter') commit(true);
          }}
        />
        {unit && <span className={styles.unit}>{unit}</span>}
      </div>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: for the pointer only; keys go to the box */}
      <div
        ref={trackRef}
        data-disabled={disabled}
        className={styles.track}
        onMouseDown={(event) => {
          if (disabled) return;
          // Must be read before the draft is cleared, or the typed text would vanish from the box.
          setTextAtPress(text);
          // The press takes the place of what was typed.
          draft.clear();
          // The press already moves the knob, without waiting for the mouse to move.
          setFromX(event.clientX);
        }}
      >
        <div className={styles.fill} style={{ width: at }} />
        <div className={styles.knob} style={{ left: at }} />
      </div>
    </div>
  );
}

/**
 * A step of 0.1 shows one decimal, 0.05 shows two, and steps of 1 or more show none.
 */
function boxText(value: number, step: number): string {
  const decimals = step < 1 ? Math.ceil(-Math.log10(step)) : 0;
  return roundToDecimals(value, decimals).toFixed(decimals);
}

/**
 * Listens on the window, so a drag goes on when the pointer leaves the track. The effect events
 * call the handlers of the latest drawing, so the listeners change only with `active`.
 */
function useMouseDrag(active: boolean, onMove: (x: number) => void, onEnd: () => void): void {
  const move = useEffectEvent(onMove);
  const end = useEffectEvent(onEnd);
  useEffect(() => {
    if (!active) return;
    const follow = (event: MouseEvent) => move(event.clientX);
    const release = () => end();
    window.addEventListener('mousemove', follow);
    window.addEventListener('mouseup', release);
    // Runs when the drag ends, and also if the slider is removed in the middle of one.
    return () => {
      window.removeEventListener('mousemove', follow);
      window.removeEventListener('mouseup', release);
    };
  }, [active]);
}
