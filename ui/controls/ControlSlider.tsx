import {
  type KeyboardEvent,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { isLeft, reportsLate } from '../typedText';
import styles from './ControlSlider.module.css';
import { readLeadingNumber } from './numberEntry';
import { roundToDecimals } from './snapToStep';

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
  const [dragging, setDragging] = useState(false);

  const clamp = (number: number) => Math.min(Math.max(number, min), max);
  const [text, setText] = useState(() => boxText(value, step));
  const isTyping = useRef(false);
  useLayoutEffect(() => {
    if (!dragging && !isTyping.current) setText(boxText(value, step));
  }, [value, step, dragging]);

  const setFromX = (x: number) => {
    const { left, width } = trackRef.current?.getBoundingClientRect() ?? { left: 0, width: 0 };
    if (width === 0) return;
    const along = Math.min(Math.max((x - left) / width, 0), 1);
    onChange(clamp(Math.round((min + along * (max - min)) / step) * step));
  };
  useMouseDrag(dragging, setFromX, () => setDragging(false));

  const commit = (isDone: boolean) => {
    const wasTyping = isTyping.current;
    isTyping.current = !isDone;
    // Leaving the box must not store the few decimals that it shows.
    if (text === boxText(value, step)) return;
    const typed = readLeadingNumber(text);
    if (typed !== undefined) onChange(clamp(typed));
    if (isDone && (wasTyping || typed === undefined)) setText(boxText(value, step));
  };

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
          onChange={(event) => setText(event.target.value)}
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
          setDragging(true);
          setFromX(event.clientX);
        }}
      >
        <div className={styles.fill} style={{ width: at }} />
        <div className={styles.knob} style={{ left: at }} />
      </div>
    </div>
  );
}

function boxText(value: number, step: number): string {
  const decimals = step < 1 ? Math.ceil(-Math.log10(step)) : 0;
  return roundToDecimals(value, decimals).toFixed(decimals);
}

function useMouseDrag(active: boolean, onMove: (x: number) => void, onEnd: () => void): void {
  const move = useEffectEvent(onMove);
  const end = useEffectEvent(onEnd);
  useEffect(() => {
    if (!active) return;
    const follow = (event: MouseEvent) => move(event.clientX);
    const release = () => end();
    window.addEventListener('mousemove', follow);
    window.addEventListener('mouseup', release);
    return () => {
      window.removeEventListener('mousemove', follow);
      window.removeEventListener('mouseup', release);
    };
  }, [active]);
}
