/*
 * Moves, turns, scales and mirrors the active artwork layer through sliders and buttons. The
 * values shown come from the mask document and each change is sent back with `patchLayer`, so
 * there is no local state to keep in step. With any other kind of layer active, or none, it shows
 * a hint instead of the controls.
 */
import { Button } from '../../../ui/controls/Button';
import { centredPlacement, findMaskLayer } from '../../mask/maskDocument';
import { useMaskEditor } from '../../mask/maskEditor';
import { MaskInfoIcon } from '../maskIcons';
import { formatDegrees } from './brushFormats';
import styles from './MaskInspector.module.css';
import { MaskToolSection } from './MaskToolSection';
import { ValueSlider } from './ValueSlider';

/**
 * Adds a plus sign to positive shifts; the minus comes from the number itself. So 0.25 reads
 * "+0.25", -0.1 reads "-0.10" and 0 reads "0.00".
 */
const formatShift = (shift: number) => `${shift > 0 ? '+' : ''}${shift.toFixed(2)}`;

/** Where the chosen artwork lies on the mask. */
export function PlacedArtworkSection() {
  const layer = useMaskEditor(({ doc, activeLayerId }) => findMaskLayer(doc, activeLayerId));
  const { patchLayer } = useMaskEditor.getState();
  // This covers a missing layer as well, and narrows the type so that the transform fields below
  // can be read.
  if (layer?.kind !== 'image') {
    return (
      <MaskToolSection title="Placed artwork">
        <p className={styles.info}>
          <MaskInfoIcon />
          <span>
            Pick an artwork layer in Mask contents to move it. Paint layers and the locked base
            can’t be transformed.
          </span>
        </p>
      </MaskToolSection>
    );
  }
  const { id, name, x, y, rotation, scale, flipX } = layer;
  // Shared by X and Y. The layer stores its position with 0.5 as the middle, while the sliders
  // show the distance from it: a stored 0.75 appears as +0.25, and a shift of -0.5 is stored as 0.
  // Both directions of the conversion must use the same 0.5.
  const place = { min: -0.5, max: 0.5, step: 0.005, zeroCentred: true, format: formatShift };
  return (
    <MaskToolSection title="Placed artwork">
      <p className={styles.note}>
        Moving {name} inside the mask texture. The whole mask has its own position on the face, over
        in the layer’s settings.
      </p>
      <ValueSlider
        {...place}
        label="X"
        name="Horizontal position inside the mask texture"
        value={x - 0.5}
        onChange={(shift) => patchLayer(id, { x: shift + 0.5 }, 'x')}
      />
      <ValueSlider
        {...place}
        label="Y"
        name="Vertical position inside the mask texture"
        value={y - 0.5}
        onChange={(shift) => patchLayer(id, { y: shift + 0.5 }, 'y')}
      />
      <ValueSlider
        label="Rotate"
        name="Rotation"
        min={-180}
        max={180}
        step={1}
        zeroCentred
        format={formatDegrees}
        value={rotation}
        onChange={(next) => patchLayer(id, { rotation: next }, 'rotation')}
      />
      <ValueSlider
        label="Scale"
        min={0.05}
        max={3}
        value={scale}
        onChange={(next) => patchLayer(id, { scale: next }, 'scale')}
      />
      <div className={styles.buttons}>
        <Button onClick={() => patchLayer(id, { flipX: !flipX })}>Mirror across</Button>
        <Button onClick={() => patchLayer(id, { x: 0.5, y: 0.5 })}>Centre on the face</Button>
        <Button variant="quiet" onClick={() => patchLayer(id, centredPlacement)}>
          Reset
        </Button>
      </div>
    </MaskToolSection>
  );
}
