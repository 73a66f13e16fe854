/*
 * Turns a pointer position or an arrow key into a new saturation and brightness, and reports them
 * with the hue unchanged. It holds no colour of its own: the marker and the background come from
 * the given colour, so the marker moves only when the caller passes the new one back.
 */
import type { KeyboardEvent, PointerEvent } from 'react';
import { clampUnit, formatHexColour, type HsvColour, hsvToRgb } from '../../base/colour';
import styles from './SaturationValueArea.module.css';

interface SaturationValueAreaProps {
  readonly hsv: HsvColour;
  readonly onChange: (hsv: HsvColour) => void;
  readonly labelledBy?: string;
}

/** What each arrow key adds to saturation and brightness, in steps. */
const arrowSteps: Readonly<Record<string, readonly [s: number, v: number]>> = {
  ArrowRight: [1, 0],
  ArrowLeft: [-1, 0],
  ArrowUp: [0, 1],
  ArrowDown: [0, -1],
};

const percent = (fraction: number) => Math.round(fraction * 100);

/** The square that sets saturation from left to right and brightness from bottom to top. */
export function SaturationValueArea({ hsv, onChange, labelledBy }: SaturationValueAreaProps) {
  const { h, s, v } = hsv;
  // Both kinds of input end here, so a drag past an edge or a step beyond the range stops at the
  // limit.
  const set = (saturation: number, brightness: number) =>
    onChange({ h, s: clampUnit(saturation), v: clampUnit(brightness) });

  const setFromPoint = ({ currentTarget, clientX, clientY }: PointerEvent<HTMLElement>) => {
    const { left, top, width, height } = currentTarget.getBoundingClientRect();
    // An area without size would mean dividing by zero. Screen y grows downwards, hence the
    // subtraction: in a 200 by 100 area, a point 50 across and 25 down gives saturation 0.25 and
    // brightness 0.75.
    if (width && height) set((clientX - left) / width, 1 - (clientY - top) / height);
  };

  const handleKey = (event: KeyboardEvent) => {
    const steps = arrowSteps[event.key];
    if (!steps) return;
    // Keeps the page from scrolling with the arrow keys.
    event.preventDefault();
    const step = event.shiftKey ? 0.1 : 0.01;
    set(s + steps[0] * step, v + steps[1] * step);
  };

  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset can't take the focus
    <div
      role="group"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: arrow keys work in here
      tabIndex={0}
      aria-labelledby={labelledBy}
      aria-label={labelledBy ? undefined : 'Saturation and brightness'}
      className={styles.area}
      style={{ backgroundColor: formatHexColour(hsvToRgb({ h, s: 1, v: 1 })) }}
      onPointerDown={(event) => {
        // Capture keeps the moves coming when the pointer leaves the square.
        event.currentTarget.setPointerCapture(event.pointerId);
        event.currentTarget.focus();
        setFromPoint(event);
      }}
      onPointerMove={(event) => {
        // Holding the capture is the sign of a drag, so merely hovering changes nothing. The
        // browser releases it when the pointer goes up.
        if (event.currentTarget.hasPointerCapture(event.pointerId)) setFromPoint(event);
      }}
      onKeyDown={handleKey}
    >
      <span
        aria-hidden="true"
        className={styles.marker}
        style={{ left: `${s * 100}%`, top: `${(1 - v) * 100}%` }}
      />
      <span className={styles.description}>
        {`Saturation ${percent(s)} per cent, brightness ${percent(v)} per cent. Arrow keys adjust, Shift for larger steps.`}
      </span>
    </div>
  );
}
