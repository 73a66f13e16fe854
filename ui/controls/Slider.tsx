import type { ComponentProps, KeyboardEvent, PointerEvent } from 'react';
import { classNames } from './classNames';
import { useFieldControl } from './fieldContext';
import styles from './Slider.module.css';
import { snapToStep } from './snapToStep';

export interface SliderProps extends Omit<ComponentProps<'div'>, 'onChange' | 'children'> {
  readonly value: number;
  readonly onChange: (value: number) => void;
  readonly min?: number;
  readonly max?: number;
  /** The grid of values starts at `min`. */
  readonly step?: number;
  /** The fill runs from `origin` to the value. */
  readonly zeroCentred?: boolean;
  readonly origin?: number;
  readonly disabled?: boolean;
  /** The value as assistive technology speaks it. */
  readonly format?: (value: number) => string;
}

/** Steps that a key moves the value by; Shift makes the arrow keys coarse. */
const keySteps: Readonly<Record<string, { readonly plain: number; readonly shift: number }>> = {
  ArrowRight: { plain: 1, shift: 10 },
  ArrowUp: { plain: 1, shift: 10 },
  ArrowLeft: { plain: -1, shift: -10 },
  ArrowDown: { plain: -1, shift: -10 },
  PageUp: { plain: 10, shift: 10 },
  PageDown: { plain: -10, shift: -10 },
};

/** A horizontal slider for the pointer and the keyboard. */
export function Slider({
  value,
  onChange,
  min = 0,
  max = 1,
  step = 0.01,
  zeroCentred = false,
  origin = 0,
  disabled = false,
  format,
  id,
  className,
  ...rest
}: SliderProps) {
  const field = useFieldControl(id);
  const percent = (at: number) => (max === min ? 0 : ((at - min) / (max - min)) * 100);
  const clamp = (at: number) => Math.min(Math.max(at, min), max);
  // Clamped first, so that a maximum off the grid is never reached by overshooting it.
  const propose = (next: number) => onChange(snapToStep(clamp(next), min, max, step));

  const setFromPointer = (event: PointerEvent<HTMLDivElement>) => {
    const { left, width } = event.currentTarget.getBoundingClientRect();
    if (width === 0) return;
    const along = Math.min(Math.max((event.clientX - left) / width, 0), 1);
    propose(min + along * (max - min));
  };

  const press = (event: PointerEvent<HTMLDivElement>) => {
    if (disabled) return;
    event.currentTarget.setPointerCapture(event.pointerId);
    event.currentTarget.focus();
    setFromPointer(event);
  };

  const drag = (event: PointerEvent<HTMLDivElement>) => {
    if (!disabled && event.currentTarget.hasPointerCapture(event.pointerId)) setFromPointer(event);
  };

  const valueForKey = (event: KeyboardEvent): number | undefined => {
    if (event.key === 'Home') return min;
    if (event.key === 'End') return max;
    const steps = keySteps[event.key];
    return steps && value + step * (event.shiftKey ? steps.shift : steps.plain);
  };

  const handleKey = (event: KeyboardEvent) => {
    const next = disabled ? undefined : valueForKey(event);
    if (next === undefined) return;
    event.preventDefault();
    propose(next);
  };

  // A stored value may lie outside the range; the knob stays on its track.
  const at = percent(clamp(value));
  const start = zeroCentred ? percent(clamp(origin)) : 0;

  return (
    <div
      aria-labelledby={field.labelId}
      aria-describedby={field.describedBy}
      {...rest}
      id={field.id}
      role="slider"
      tabIndex={0}
      aria-orientation="horizontal"
      aria-valuemin={min}
      aria-valuemax={max}
      aria-valuenow={value}
      aria-valuetext={format?.(value)}
      aria-disabled={disabled || undefined}
      className={classNames(styles.slider, className)}
      onPointerDown={press}
      onPointerMove={drag}
      onKeyDown={handleKey}
    >
      <span className={styles.track} />
      <span
        className={classNames(styles.fill, zeroCentred && styles.centred)}
        style={{ left: `${Math.min(start, at)}%`, width: `${Math.abs(at - start)}%` }}
      />
      {zeroCentred && <span className={styles.tick} style={{ left: `${start}%` }} />}
      <span className={styles.knob} style={{ left: `${at}%` }} />
    </div>
  );
}
