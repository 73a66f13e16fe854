/*
 * Sets up the stamp: its picture, taken from the project's assets or imported from disk, and how
 * it is laid down. The sliders read and write the shared `brush` object in the mask editor, so a
 * change here also shows wherever else those brush fields are used. The picture is known by
 * `brush.stampId`, which leads both to its image for the preview and to its name. Choosing from
 * assets is left to the parent through a callback; an import is loaded first and selected only on
 * success.
 */
import { useState } from 'react';
import { useProjectStore } from '../../../document/store/projectStore';
import { Button } from '../../../ui/controls/Button';
import { Field } from '../../../ui/controls/Field';
import { Switch } from '../../../ui/controls/Switch';
import { getBrushStamp, loadBrushStamp } from '../../mask/brushTips';
import { useMaskEditor } from '../../mask/maskEditor';
import { angleRange, formatDegrees, sizeRange, spacingRange, useSizeFormat } from './brushFormats';
import styles from './MaskInspector.module.css';
import { MaskToolSection } from './MaskToolSection';
import { PictureImport } from './PictureImport';
import { ValueSlider } from './ValueSlider';

interface StampSectionProps {
  readonly onPickFromAssets: () => void;
}

/** The stamp works with the brush's own settings. */
export function StampSection({ onPickFromAssets }: StampSectionProps) {
  // The Opacity slider edits `strength`, and Spacing is disabled while `stampRepeat` is off
  // because it concerns only the repeated stamps.
  const brush = useMaskEditor((editor) => editor.brush);
  const { setBrush } = useMaskEditor.getState();
  return (
    <MaskToolSection title="Stamp">
      <StampPicture onPickFromAssets={onPickFromAssets} />
      <ValueSlider
        {...sizeRange}
        label="Size"
        name="Stamp size"
        format={useSizeFormat()}
        value={brush.size}
        onChange={(size) => setBrush({ size })}
      />
      <ValueSlider
        {...angleRange}
        label="Angle"
        name="Stamp angle"
        format={formatDegrees}
        value={brush.angle}
        onChange={(angle) => setBrush({ angle })}
      />
      <ValueSlider
        label="Opacity"
        name="Stamp opacity"
        value={brush.strength}
        onChange={(strength) => setBrush({ strength })}
      />
      <Field label="Repeat" hint="stamps along the drag">
        <Switch
          aria-label="Repeat the stamp along the drag"
          aria-labelledby={undefined}
          checked={brush.stampRepeat}
          onChange={(stampRepeat) => setBrush({ stampRepeat })}
        />
      </Field>
      <ValueSlider
        {...spacingRange}
        label="Spacing"
        name="Stamp spacing"
        disabled={!brush.stampRepeat}
        value={brush.spacing}
        onChange={(spacing) => setBrush({ spacing })}
      />
      <ValueSlider
        label="Jitter"
        name="Stamp jitter"
        value={brush.jitter}
        onChange={(jitter) => setBrush({ jitter })}
      />
    </MaskToolSection>
  );
}

/**
 * Shows the chosen stamp with the two ways to replace it. The canvas is keyed by `stampId`, so a
 * new choice mounts a blank canvas and the former picture can't linger when the new one has no
 * image to draw.
 */
function StampPicture({ onPickFromAssets }: StampSectionProps) {
  const stampId = useMaskEditor(({ brush }) => brush.stampId);
  // One from the project's files goes by its id.
  const fileName = useProjectStore(
    ({ project }) => project?.assets.find(({ id }) => id === stampId)?.name,
  );
  const [error, setError] = useState<string>();
  // The returned flag tells `PictureImport` whether to report an error through `setError`.
  const load = async (name: string, bytes: Uint8Array, mime: string) => {
    const isStamp = await loadBrushStamp(name, bytes, mime);
    // An imported stamp is identified by its file name. It is selected after loading, so the
    // render that follows can look up its image; a failed import keeps the earlier stamp.
    if (isStamp) useMaskEditor.getState().setBrush({ stampId: name });
    return isStamp;
  };
  return (
    <>
      <div className={styles.picture}>
        <canvas
          key={stampId}
          ref={(canvas) => drawStamp(canvas, getBrushStamp(stampId))}
          aria-hidden
          width={112}
          height={112}
          className={styles.stamp}
        />
        <span className={styles.pictureName}>{fileName ?? stampId ?? 'nothing chosen yet'}</span>
      </div>
      <div className={styles.buttons}>
        <Button onClick={onPickFromAssets}>From assets</Button>
        <PictureImport label="Import PNG" accept=".png,image/png" load={load} onError={setError} />
      </div>
      {error && (
        <p role="alert" className={styles.error}>
          {error}
        </p>
      )}
    </>
  );
}

/**
 * Fits the whole stamp into the canvas, centred and undistorted. The inline ref is a new function
 * on every render, so React calls this each time, with null for the old ref and the canvas for the
 * new one.
 */
function drawStamp(canvas: HTMLCanvasElement | null, stamp: HTMLImageElement | null): void {
  const context = canvas?.getContext('2d');
  if (!context || !stamp) return;
  const { width, height } = context.canvas;
  const { naturalWidth, naturalHeight } = stamp;
  // The smaller ratio wins so that neither side overflows: a 224 by 112 picture on the 112 by 112
  // canvas gives min(0.5, 1) = 0.5 and is drawn 112 by 56.
  const zoom = Math.min(width / naturalWidth, height / naturalHeight);
  // The same canvas is drawn again on later renders, and transparent parts would otherwise pile up
  // over the earlier drawing.
  context.clearRect(0, 0, width, height);
  context.translate(width / 2, height / 2);
  context.scale(zoom, zoom);
  context.drawImage(stamp, -naturalWidth / 2, -naturalHeight / 2);
  // The context keeps its transform between calls, so without this the next draw would be shifted
  // and scaled a second time.
  context.resetTransform();
}
