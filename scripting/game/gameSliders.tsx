/*
 * Describes number settings of a game as rows and draws each one as a slider. Rows give their
 * bounds in shown units, while the manifest holds stored ones; GameSlider divides by the row's
 * scale on the way in and multiplies on the way out. It keeps no state of its own: the caller
 * passes the stored value and receives the new one.
 */
import { finiteOr } from '../../base/json';
import type { GameBlock } from '../../document/filterManifest';
import { ControlSlider } from '../../ui/controls/ControlSlider';

export interface GameSliderRow {
  readonly field: keyof GameBlock & string;
  readonly label: string;
  /** Shown while nothing is stored. */
  readonly fallback: number;
  /**
   * Bounds and step are in shown units, unlike the fallback, which is in stored ones: 100,000
   * instructions appear as 100, between 10 and 500.
   */
  readonly min: number;
  readonly max: number;
  readonly step: number;
  readonly unit?: string;
  readonly isWhole?: boolean;
  /** How much of the stored value one step of the shown one is. */
  readonly scale?: number;
}

/**
 * Spread first in a row, so that the row's own values win: Fixed step replaces the minimum of 1
 * with 30.
 */
const count = { min: 1, step: 1, isWhole: true } as const;

export const simulationRows: readonly GameSliderRow[] = [
  { ...count, field: 'fixedHz', label: 'Fixed step', fallback: 60, min: 30, max: 120, unit: ' Hz' },
  { ...count, field: 'physicsSubsteps', label: 'Physics substeps', fallback: 4, max: 8 },
  { ...count, field: 'maxFrameSteps', label: 'Max catch-up steps', fallback: 5, max: 10 },
];

export const sandboxRows: readonly GameSliderRow[] = [
  { ...count, field: 'maxBodies', label: 'Max bodies', fallback: 256, max: 512 },
  { ...count, field: 'maxSprites', label: 'Max sprites', fallback: 128, max: 512 },
  { ...count, field: 'maxParticles', label: 'Max particles', fallback: 256, max: 1024 },
  {
    field: 'instructionLimit',
    label: 'Instruction limit',
    fallback: 100_000,
    min: 10,
    max: 500,
    step: 10,
    unit: 'k',
    isWhole: true,
    scale: 1000,
  },
  {
    field: 'memoryLimitBytes',
    label: 'Lua memory',
    fallback: 2 * 1024 * 1024,
    min: 0.5,
    max: 16,
    step: 0.5,
    unit: ' MB',
    scale: 1024 * 1024,
  },
];

interface GameSliderProps {
  readonly row: GameSliderRow;
  readonly stored: unknown;
  readonly onChange: (value: number) => void;
}

export function GameSlider({ row, stored, onChange }: GameSliderProps) {
  const { label, fallback, min, max, step, unit, isWhole, scale = 1 } = row;
  const shown = finiteOr(stored, fallback) / scale;
  const change = (value: number) => {
    // Rounded before the comparison, so that 4.2 typed over a stored 4 is no edit.
    const next = isWhole ? Math.round(value) : value;
    // Leaving the box reports its value, too, and must not become an edit.
    if (next !== shown) onChange(scale === 1 ? next : Math.round(next * scale));
  };
  return (
    <ControlSlider
      label={label}
      value={shown}
      min={min}
      max={max}
      step={step}
      unit={unit}
      onChange={change}
    />
  );
}
