/*
 * Edits the eraser's stroke settings, which the store keeps apart from the brush's. It shares the
 * stroke sliders and the spacing range with the brush section but has no colour or tip settings.
 */
import { useMaskEditor } from '../../mask/maskEditor';
import { spacingRange } from './brushFormats';
import styles from './MaskInspector.module.css';
import { MaskToolSection } from './MaskToolSection';
import { PaintedLayer } from './PaintedLayer';
import { StrokeSliders } from './StrokeSliders';
import { ValueSlider } from './ValueSlider';

export function EraserSection() {
  const eraser = useMaskEditor((editor) => editor.eraser);
  // The flow and spacing sliders each pass a single field to this action, so it has to accept a
  // partial change.
  const { setEraser } = useMaskEditor.getState();
  return (
    <MaskToolSection title="Eraser">
      <PaintedLayer doing="Erasing" />
      <StrokeSliders tool="Eraser" value={eraser} onChange={setEraser} />
      <ValueSlider
        label="Flow"
        name="Eraser flow"
        value={eraser.flow}
        onChange={(flow) => setEraser({ flow })}
      />
      <ValueSlider
        {...spacingRange}
        label="Spacing"
        name="Eraser spacing"
        value={eraser.spacing}
        onChange={(spacing) => setEraser({ spacing })}
      />
      <p className={styles.note}>
        Erasing only touches the selected paint layer — placed artwork is untouched.
      </p>
    </MaskToolSection>
  );
}
