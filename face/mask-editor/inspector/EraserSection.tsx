import { useMaskEditor } from '../../mask/maskEditor';
import { sizeRange, spacingRange, useSizeFormat } from './brushFormats';
import { InspectorSection } from './InspectorSection';
import styles from './MaskInspector.module.css';
import { PaintedLayer } from './PaintedLayer';
import { ValueSlider } from './ValueSlider';

export function EraserSection() {
  const eraser = useMaskEditor((editor) => editor.eraser);
  const { setEraser } = useMaskEditor.getState();
  return (
    <InspectorSection title="Eraser">
      <PaintedLayer doing="Erasing" />
      <ValueSlider
        {...sizeRange}
        label="Size"
        name="Eraser size"
        format={useSizeFormat()}
        value={eraser.size}
        onChange={(size) => setEraser({ size })}
      />
      <ValueSlider
        label="Strength"
        name="Eraser strength"
        value={eraser.strength}
        onChange={(strength) => setEraser({ strength })}
      />
      <ValueSlider
        label="Softness"
        name="Eraser softness"
        value={eraser.softness}
        onChange={(softness) => setEraser({ softness })}
      />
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
    </InspectorSection>
  );
}
