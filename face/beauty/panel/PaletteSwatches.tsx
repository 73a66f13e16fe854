/*
 * Draws a palette as a row of toggle buttons and reports the index of the one clicked; the choice
 * itself stays with the caller.
 */
import { Tooltip } from '../../../ui/controls/Tooltip';
import type { PaletteColour } from '../makeupPalettes';
import styles from './MakeupTab.module.css';

interface PaletteSwatchesProps {
  /**
   * The index stored in an entry counts, not its place in the array: a first entry with index 3
   * calls onChoose(3).
   */
  readonly palette: readonly PaletteColour[];
  /** None while a tint has the colour's place. */
  readonly chosen: number | undefined;
  readonly onChoose: (index: number) => void;
  readonly disabled: boolean;
}

/**
 * Uses aria-disabled instead of disabled, so the buttons can still be focused; the click handler
 * must therefore check the flag itself.
 */
export function PaletteSwatches({ palette, chosen, onChoose, disabled }: PaletteSwatchesProps) {
  return (
    <div className={styles.palette}>
      {palette.map(({ index, name, hex }) => (
        <Tooltip key={index} text={`${name} · index ${index}`}>
          <button
            type="button"
            aria-label={name}
            aria-pressed={index === chosen}
            aria-disabled={disabled || undefined}
            className={styles.colour}
            style={{ background: hex }}
            onClick={() => !disabled && onChoose(index)}
          />
        </Tooltip>
      ))}
    </div>
  );
}
