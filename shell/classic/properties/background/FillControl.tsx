/*
 * Lets one side of the picture be filled with a colour or an image, and sets its opacity. It holds
 * no state: values come in as props and each change goes straight out through a callback, so the
 * parent has to pass the new value back for the control to move.
 */
import type { SegmentationFill } from '../../../../shader/colour/segmentationShader';
import { ColourField } from '../../../../ui/controls/ColourField';
import { SegmentedControl } from '../../../../ui/controls/SegmentedControl';
import { TextInput } from '../../../../ui/controls/TextInput';
import styles from '../section.module.css';
import { StrengthSlider } from './StrengthSlider';

interface FillControlProps {
  /**
   * Also starts the accessible names of the inputs, so two of these controls on one screen need
   * different captions.
   */
  readonly caption: string;
  readonly fill: SegmentationFill;
  readonly colour: string;
  readonly opacity: number;
  readonly hint: string;
  readonly onFill: (fill: SegmentationFill) => void;
  readonly onColour: (colour: string) => void;
  readonly onOpacity: (opacity: number) => void;
}

/**
 * The values must be members of SegmentationFill, because the change handler casts the chosen one
 * without checking it.
 */
const fills = [
  { value: 'color', label: 'Colour' },
  { value: 'image', label: 'Image' },
];

/** Paints one side of the picture with a colour or an image. */
export function FillControl(props: FillControlProps) {
  const { caption, fill, colour, opacity, hint, onFill, onColour, onOpacity } = props;
  // The colour picker and the code field edit the same string; the code field reports each
  // keystroke as typed, half-finished codes included. Opacity stays available for both fills.
  return (
    <div className={styles.stack}>
      <div className={styles.row}>
        <span className={styles.caption}>{caption}</span>
        <SegmentedControl
          aria-label={`${caption} fill`}
          value={fill}
          items={fills}
          onChange={(next) => onFill(next as SegmentationFill)}
        />
      </div>
      {fill === 'color' && (
        <div className={styles.pair}>
          <ColourField label={`${caption} colour`} value={colour} onChange={onColour} />
          <TextInput
            mono
            aria-label={`${caption} colour code`}
            spellCheck={false}
            value={colour}
            onChange={(event) => onColour(event.target.value)}
          />
        </div>
      )}
      <StrengthSlider caption="Opacity" subject={caption} value={opacity} onChange={onOpacity} />
      <p className={styles.hint}>{hint}</p>
    </div>
  );
}
