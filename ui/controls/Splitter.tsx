import { type KeyboardEvent, type PointerEvent, useLayoutEffect, useRef, useState } from 'react';
import styles from './Splitter.module.css';
import { SplitterGripIcon } from './SplitterGripIcon';

/** In px. */
export const splitterKeyStep = 8;
export const splitterCoarseKeyStep = 80;

/** Limits of a resizable region, in px. */
export interface RegionBounds {
  readonly min: number;
  readonly max: number;
  readonly initial: number;
}

interface SplitterProps {
  /** "x" stands between columns and resizes a width; "y" lies between rows. */
  readonly axis: 'x' | 'y';
  /** 1 when moving right or down makes the region larger, -1 when it makes it smaller. */
  readonly direction: 1 | -1;
  readonly value: number;
  readonly bounds: RegionBounds;
  /** Receives sizes beyond the bounds too: the owner clamps, so a drag never drifts. */
  readonly onChange: (size: number) => void;
  readonly label: string;
  readonly forRegion: string;
  readonly collapsed?: boolean;
}

const arrowSigns = {
  x: { ArrowRight: 1, ArrowLeft: -1 },
  y: { ArrowDown: 1, ArrowUp: -1 },
} as const;

/** The handle between two regions that resizes one of them. */
export function Splitter(props: SplitterProps) {
  const { axis, direction, value, bounds, onChange, label, forRegion, collapsed = false } = props;
  const [dragging, setDragging] = useState(false);
  const start = useRef({ pointer: 0, value: 0 });
  useWithoutTextSelection(dragging);

  const along = (event: PointerEvent) => (axis === 'x' ? event.clientX : event.clientY);

  const beginDrag = (event: PointerEvent<HTMLElement>) => {
    if (event.button !== 0) return;
    event.preventDefault();
    event.currentTarget.setPointerCapture(event.pointerId);
    start.current = { pointer: along(event), value };
    setDragging(true);
  };

  const drag = (event: PointerEvent) => {
    if (!dragging) return;
    onChange(start.current.value + (along(event) - start.current.pointer) * direction);
  };

  const sizeForKey = ({ key, shiftKey }: KeyboardEvent): number | undefined => {
    if (key === 'Home') return bounds.min;
    if (key === 'End') return bounds.max;
    const sign = (arrowSigns[axis] as Readonly<Record<string, number>>)[key];
    const step = shiftKey ? splitterCoarseKeyStep : splitterKeyStep;
    return sign && value + sign * step * direction;
  };

  return (
    // biome-ignore lint/a11y/useSemanticElements: a rule that takes the focus and holds a grip
    <div
      role="separator"
      tabIndex={0}
      aria-label={label}
      aria-orientation={axis === 'x' ? 'vertical' : 'horizontal'}
      aria-valuenow={Math.round(value)}
      aria-valuemin={bounds.min}
      aria-valuemax={bounds.max}
      title={`${label} — drag, or use the arrow keys`}
      data-axis={axis}
      data-region={forRegion}
      data-dragging={dragging}
      data-collapsed={collapsed}
      className={styles.splitter}
      onPointerDown={beginDrag}
      onPointerMove={drag}
      onLostPointerCapture={() => setDragging(false)}
      onDoubleClick={() => onChange(bounds.initial)}
      onKeyDown={(event) => {
        const size = sizeForKey(event);
        if (size === undefined) return;
        event.preventDefault();
        onChange(size);
      }}
    >
      <span className={styles.grip}>
        <SplitterGripIcon axis={axis} />
      </span>
    </div>
  );
}

function useWithoutTextSelection(active: boolean): void {
  useLayoutEffect(() => {
    if (!active) return;
    const { style } = document.documentElement;
    const before = style.userSelect;
    style.userSelect = 'none';
    return () => {
      style.userSelect = before;
    };
  }, [active]);
}
